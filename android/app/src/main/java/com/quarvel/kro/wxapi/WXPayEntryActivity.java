package com.quarvel.kro.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** The payment app finds this class by its name. */
public class WXPayEntryActivity extends WechatResponseActivity {}
