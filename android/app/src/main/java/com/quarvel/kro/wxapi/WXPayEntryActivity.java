package com.quarvel.kro.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** The payment app looks for this name. */
public class WXPayEntryActivity extends WechatResponseActivity {}
