package com.tarbello.sdk.lenovo;

import com.tarbello.sdk.Sdk;

public final class LenovoSdk extends Sdk {
    public void login(LenovoLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(LenovoPayCallback callback, Object waresid, String notifyurl, String exorderno, String price) {
        asked("pay", callback, waresid, notifyurl, exorderno, price);
    }

    public void exitGame(LenovoExitCallback callback) {
        asked("exitGame", callback);
    }
}

interface LenovoLoginCallback {
    void onLoginSuccess(String token);

    void onLoginFailure(String result);
}

interface LenovoPayCallback {
    void onPaySuccess(String resultMsg);

    void onPayFailure(int errCode);

    void onPayCancel(String resultMsg);
}

interface LenovoExitCallback {
    void onExit(boolean result, String data);
}
