package com.tarbello.sdk.tolvanisdk;

import com.tarbello.sdk.Sdk;

public final class TolvaniSdk extends Sdk {
    public void init(String appId, String appSecret, String subChannelId, ITolvaniSDKInitCallback callback) {
        asked("init", callback, appId, appSecret, subChannelId);
    }

    public void login(ITolvaniSDKLoginCallback callback) {
        asked("login", callback);
    }

    public void logout(ITolvaniSDKLoginCallback callback) {
        asked("logout", callback);
    }

    public void pay(String orderId, String productId, String productName, String price, String serverId,
            String roleId, String roleName, String balance, String extra, ITolvaniSDKPayCallback callback) {
        asked("pay", callback, orderId, productId, productName, price, serverId, roleId, roleName, balance, extra);
    }

    public void uploadPlayerinfo(String serverId, String level, String roleId, String roleName) {
        asked("uploadPlayerinfo", null, serverId, level, roleId, roleName);
    }
}

interface ITolvaniSDKInitCallback {
    void onInitSuccess();

    void onInitFailed(String errMsg);
}

interface ITolvaniSDKLoginCallback {
    void onLoginSuccess(String uid, String nickname, String session);

    void onLoginFailed(String errMsg);
}

interface ITolvaniSDKPayCallback {
    void onPaySuccess(String sdkOrderId);

    void onPayFailed(String errMsg);
}
