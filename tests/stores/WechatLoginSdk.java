package com.tarbello.sdk.wechat;

import com.tarbello.sdk.Sdk;

public final class WechatLoginSdk extends Sdk {
    public void registerApp(String appId) {
        asked("registerApp", null, appId);
    }

    public void requestLogin(String scope, String state, WechatLoginCallback callback) {
        asked("requestLogin", callback, scope, state);
    }
}

interface WechatLoginCallback {
    void onLoginSuc(int errCode, String code, String state, String lang, String country);

    void onLoginFail(int errCode);
}
