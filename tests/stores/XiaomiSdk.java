package com.tarbello.sdk.xiaomi;

import com.tarbello.sdk.Sdk;

public final class XiaomiSdk extends Sdk {
    public void login(XiaomiLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(XiaomiPayCallback callback, String orderId, int amount, String level, String roleName,
            String roleId, String serverId) {
        asked("pay", callback, orderId, amount, level, roleName, roleId, serverId);
    }

    public void exit(XiaomiExitCallback callback) {
        asked("exit", callback);
    }
}

interface XiaomiLoginCallback {
    void onLoginSuccess(String uid, String session, String nickName);

    void onLoginFailed(int errCode);
}

interface XiaomiPayCallback {
    void onPaySuccess(int errCode);

    void onPayCancel(int errCode);

    void onPayExecuted(int errCode);

    void onPayFail(int errCode);
}

interface XiaomiExitCallback {
    void onExitSuccess(int errCode);

    void onExitFail(int errCode);
}
