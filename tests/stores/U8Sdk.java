package com.tarbello.sdk.u8;

import com.tarbello.sdk.Sdk;

public final class U8Sdk extends Sdk {
    private String store = "";

    public void standFor(String id) {
        store = id;
    }

    public String getSDKID() {
        return store;
    }

    public void login(U8LoginCallback callback) {
        asked("login", callback);
    }

    public void addSwitchAccountEvent(U8SwitchAccountCallback callback) {
        asked("addSwitchAccountEvent", callback);
    }

    public void addLogoutEvent(U8LogoutCallback callback) {
        asked("addLogoutEvent", callback);
    }

    public void pay(String productId, String productName, String productDesc, Object price, Object balance,
            String serverId, String serverName, String roleId, String roleName, String level, String vip,
            String notifyUrl, String extension, Object buyNum, U8PayCallback callback) {
        asked("pay", callback, productId, productName, productDesc, price, balance, serverId, serverName, roleId,
                roleName, level, vip, notifyUrl, extension, buyNum);
    }

    public void exit(U8LogoutCallback callback) {
        asked("exit", callback);
    }

    public void commitUserInfo(String type, String serverId, String serverName, String roleId, String roleName,
            String level) {
        asked("commitUserInfo", null, type, serverId, serverName, roleId, roleName, level);
    }
}

interface U8LoginCallback {
    void onLoginSuccess(String flag, String userID, String sdkUserID, String username, String sdkUsername, String token,
            String extension);

    void onLoginFailed(String flag, String msg);
}

interface U8SwitchAccountCallback {
    void onSwitchAccountSuc(String userID, String sdkUserID, String username, String sdkUsername, String token,
            String extension);
}

interface U8LogoutCallback {
    void onLogoutSuc();

    void onExit();
}

interface U8PayCallback {
    void onSucc(String returnCode, String errMsg);

    void onFailed(int errCode, String errMsg);
}
