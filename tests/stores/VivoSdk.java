package com.tarbello.sdk.vivo;

import com.tarbello.sdk.Sdk;

public final class VivoSdk extends Sdk {
    public void login(VivoLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(VivoPayCallback callback, String name, String description, String cents, String accessKey,
            String orderNo, String balance, String vip, String level, String party, String roleId, String roleName,
            String serverName, String extra) {
        asked("pay", callback, name, description, cents, accessKey, orderNo, balance, vip, level, party, roleId,
                roleName, serverName, extra);
    }

    public void gameExit(VivoLoginOutCallback callback) {
        asked("gameExit", callback);
    }

    public void setUserInfo(String roleId, String level, String serverId, String roleName, String serverName) {
        asked("setUserInfo", null, roleId, level, serverId, roleName, serverName);
    }
}

interface VivoLoginCallback {
    void onLoginSuccess(String flag, String uid, String token, String userName);

    void onLoginFailed(String flag, String msg);

    void onLoginExit(String flag);
}

interface VivoPayCallback {
    void onPaySuccess(String flag, String transNo, String resultCode, String payMsg);

    void onPayFailed(String flag, String transNo, String resultCode, String payMsg);
}

interface VivoLoginOutCallback {
    void onCancelExit(String flag);

    void onConfirmExit(String flag);
}
