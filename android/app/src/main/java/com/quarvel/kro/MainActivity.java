package com.quarvel.kro;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
