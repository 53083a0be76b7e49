package com.tarbello.sdk.qihu;

import com.tarbello.sdk.Sdk;

public final class QihuSdk extends Sdk {
    public void login(QihuLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(QihuPayCallback callback, String userId, String amount, String productName, String productId,
            String notifyUri, String appName, String appUserName, String appUserId, String orderId, Object count,
            String serverId, String serverName, Object rate, String money, String roleId, String roleName,
            int level, Object balance, String vip) {
        asked("pay", callback, userId, amount, productName, productId, notifyUri, appName, appUserName, appUserId,
                orderId, count, serverId, serverName, rate, money, roleId, roleName, level, balance, vip);
    }

    public void exit(QihuExitCallback callback) {
        asked("exit", callback);
    }

    public void updateUserInfo(String type, int serverId, String serverName, String roleId, String roleName,
            int level, int vip) {
        asked("updateUserInfo", null, type, serverId, serverName, roleId, roleName, level, vip);
    }
}

interface QihuLoginCallback {
    void onLoginSuccess(String token);

    void onLoginFail(int errCode);
}

interface QihuPayCallback {
    void onPaySuccess(int errCode, String errMsg);

    void onPayCancel(int errCode, String errMsg);

    void onPayExecuted(int errCode, String errMsg);

    void onPayFail(int errCode, String errMsg);

    void onPayTokenInvalid(int errCode, String errMsg);

    void onPayQTInvalid(int errCode, String errMsg);
}

interface QihuExitCallback {
    void onExitSuceess(int errCode, String errMsg);

    void onBackGame(int errCode, String errMsg);

    void onEnterBBS(int errCode, String errMsg);

    void onExitFail(int errCode, String errMsg);
}
