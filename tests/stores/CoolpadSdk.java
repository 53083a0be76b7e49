package com.tarbello.sdk.coolpad;

import com.tarbello.sdk.Sdk;

public final class CoolpadSdk extends Sdk {
    public void login(CoolpadLoginCallback callback) {
        asked("login", callback);
    }

    public void pay(CoolpadPayCallback callback, String openid, String refreshToken, String accessToken,
            Object expiresIn, Object point, String goodsId, String num, String amount, String cpOrderId,
            String goodsName) {
        asked("pay", callback, openid, refreshToken, accessToken, expiresIn, point, goodsId, num, amount,
                cpOrderId, goodsName);
    }
}

interface CoolpadLoginCallback {
    void onLoginSuccess(String flag, String authCode, String code);

    void onLoginFailed(String flag);

    void onLoginExit(String flag);
}

interface CoolpadPayCallback {
    void onPaySuccess(String flag, String orderData);

    void onPayFailed(String flag, String orderData);

    void onLoginExit(String flag, String orderData);
}
