package com.tarbello.sdk.uc;

import com.tarbello.sdk.Sdk;

public final class UcSdk extends Sdk {
    public void login(UcLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(UcPayCallback callback, String info, Object amount, String notifyUrl, String orderId,
            String accountId, String signType, String sign) {
        asked("pay", callback, info, amount, notifyUrl, orderId, accountId, signType, sign);
    }

    public void exitGame(UcExitCallback callback) {
        asked("exitGame", callback);
    }

    public void updateUserInfo(String roleId, String roleName, int level, long seconds, String serverId,
            String serverName) {
        asked("updateUserInfo", null, roleId, roleName, level, seconds, serverId, serverName);
    }
}

interface UcLoginCallback {
    void loginSuccess(String sid);

    void loginFailed(String msg);

    void loginExit(String msg);
}

interface UcPayCallback {
    void onPaySuccess(String resultMsg);

    void onPayExit(String resultMsg);
}

interface UcExitCallback {
    void exitExit(String msg);

    void exitContinue(String msg);

    void exitNoInit(String msg);
}
