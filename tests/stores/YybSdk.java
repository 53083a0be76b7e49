package com.tarbello.sdk.yyb;

import com.tarbello.sdk.Sdk;

public final class YybSdk extends Sdk {
    public void login(YYBLoginCallback callback) {
        asked("login", callback);
    }

    public void requestPayment(YYBPayCallback callback, String orderId, String amount, String productName,
            String notifyUri) {
        asked("requestPayment", callback, orderId, amount, productName, notifyUri);
    }
}

interface YYBLoginCallback {
    void onLoginSucc(String token, String ssoid);

    void onLoginFailed(int errCode);
}

interface YYBPayCallback {
    void onPaySuccess(String resultMsg);

    void onPayFailure(int errCode);
}
