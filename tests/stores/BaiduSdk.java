package com.tarbello.sdk.baidu;

import com.tarbello.sdk.Sdk;

public final class BaiduSdk extends Sdk {
    public void initSDK(BaiduInitCallback callback) {
        asked("initSDK", callback);
    }

    public void login(BaiduLoginCallback callback) {
        asked("login", callback);
    }

    public void initLogin(BaiduLoginCallback callback) {
        asked("initLogin", callback);
    }

    public void changeAccount(BaiduLoginCallback callback) {
        asked("changeAccount", callback);
    }

    public void pay(BaiduPayCallback callback, String propsId, String price, String title, String thirdpay,
            String penParam) {
        asked("pay", callback, propsId, price, title, thirdpay, penParam);
    }

    public void exitGame(BaiduExitCallback callback) {
        asked("exitGame", callback);
    }
}

interface BaiduInitCallback {
    void onInitSuccess(String flag);

    void onInitFailed(String flag);
}

interface BaiduLoginCallback {
    void onLoginSuccess(String flag, String uid);

    void onLoginFailed(String flag);
}

interface BaiduPayCallback {
    void onPaySuccess(String flag, String orderId, String orderStatus, String orderPayChannel);

    void onPayFailed(String flag, String orderData);

    void onPayExit(String flag, String orderData);
}

interface BaiduExitCallback {
    void onExit(String flag);
}
