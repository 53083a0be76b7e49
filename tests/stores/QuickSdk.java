package com.tarbello.sdk.quick;

import com.tarbello.sdk.Sdk;

public final class QuickSdk extends Sdk {
    public void init(QuickInitCallback callback) {
        asked("init", callback);
    }

    public void login(QuickLoginCallback callback) {
        asked("login", callback);
    }

    public void setChangeAccountCallback(QuickChangeAccount callback) {
        asked("setChangeAccountCallback", callback);
    }

    public void setLogoutCallback(QuickLogoutCallback callback) {
        asked("setLogoutCallback", callback);
    }

    public void logout(QuickLogoutCallback callback) {
        asked("logout", callback);
    }

    public void getChannelType(QuickChannelCallback callback) {
        asked("getChannelType", callback);
    }

    public void pay(QuickPayCallback callback, String serverId, String serverName, String roleName, String roleId,
            String level, String vip, String balance, String party, String orderId, String goodsName, String count,
            String amount, String goodsId, String extras) {
        asked("pay", callback, serverId, serverName, roleName, roleId, level, vip, balance, party, orderId,
                goodsName, count, amount, goodsId, extras);
    }

    public void exit(QuickExitCallback callback) {
        asked("exit", callback);
    }

    public void setUserInfo(String serverId, String serverName, String roleName, String roleId, String level,
            String vip, String balance, String party) {
        asked("setUserInfo", null, serverId, serverName, roleName, roleId, level, vip, balance, party);
    }
}

interface QuickInitCallback {
    void initSuccess(String flag);

    void initFailed(String flag, String msg);
}

interface QuickLoginCallback {
    void onLoginSuccess(String flag, String uid, String token, String userName);

    void onLoginFailed(String flag, String msg);

    void onLoginExit(String flag);
}

interface QuickChangeAccount {
    void onChangeAccountnSuccess(String flag, String uid, String token, String userName);

    void onChangeAccountFailed(String flag, String msg);

    void onChangeAccountExit(String flag);
}

interface QuickLogoutCallback {
    void logoutSuccess(String flag);

    void logoutFailed(String flag, String msg);
}

interface QuickChannelCallback {
    void onGetChannelType(String flag, int type);
}

interface QuickPayCallback {
    void onPaySuccess(String flag, String sdkOrderId, String cpOrderId, String extrasParams);

    void onPayFailed(String flag, String cpOrderId, String msg);

    void onPayExit(String flag, String cpOrderId);
}

interface QuickExitCallback {
    void exitFailed(String flag, String msg);
}
