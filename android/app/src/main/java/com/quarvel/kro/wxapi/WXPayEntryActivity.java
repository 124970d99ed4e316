package com.quarvel.kro.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** WeChat finds this class by its name. */
public class WXPayEntryActivity extends WechatResponseActivity {}
