package com.tarbello.sdk.amigo;

import com.tarbello.sdk.Sdk;

public final class AmigoSdk extends Sdk {
    public void login(AmigoLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(AmigoPayCallback callback, Object order) {
        asked("pay", callback, order);
    }

    public void exitGame(AmigoExitGameCallback callback) {
        asked("exitGame", callback);
    }
}

interface AmigoLoginCallback {
    void onLoginSuccess(String amigoToken, String playerId, String userId);

    void onLoginFailure(String msg);

    void onLoginOut(String msg);
}

interface AmigoPayCallback {
    void onAmigoPaySuccess(String errCode);

    void onAmigoPayFailure(String errCode);
}

interface AmigoExitGameCallback {
    void onExitSuccess(String msg);

    void onCancel(String msg);
}
