package com.tarbello.sdk.huawei;

import com.tarbello.sdk.Sdk;

public final class HuaweiSdk extends Sdk {
    public void initSDK(String buoySecret, HuaWeiInitCallback callback) {
        asked("initSDK", callback, buoySecret);
    }

    public void login(HuaWeiLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(String amount, String productName, String requestId, String productDesc, String userName,
            String sign, HuaWeiPaymentCallback callback) {
        asked("pay", callback, amount, productName, requestId, productDesc, userName, sign);
    }

    public void setPlayerInfo(String level, String roleName, String serverName, String nothing) {
        asked("setPlayerInfo", null, level, roleName, serverName, nothing);
    }
}

interface HuaWeiInitCallback {
    void onInitSuccess(String flag);

    void onInitFailed(String flag);
}

interface HuaWeiLoginCallback {
    void onLoginSuccess(String flag, String playerId, String ts, String gameAuthSign, int playerLevel);

    void onLoginFailed(String flag, String msg);
}

interface HuaWeiPaymentCallback {
    void onSucc(String returnCode, String errMsg, String userName, String orderId, String requestId, String amount,
            String time, String sign);

    void onFailed(int errCode, String errMsg);
}
