package com.tarbello.sdk.oppo;

import com.tarbello.sdk.Sdk;

public final class OppoSdk extends Sdk {
    public void login(OppoLoginCallback callback) {
        asked("login", callback);
    }

    public void requestPayment(OppoPayCallback callback, String orderId, String amount, String productName,
            String notifyUri) {
        asked("requestPayment", callback, orderId, amount, productName, notifyUri);
    }

    public void exit(OppoExitCallback callback) {
        asked("exit", callback);
    }
}

interface OppoLoginCallback {
    void onLoginSuccess(String token, String ssoid);

    void onLoginFailure(int errCode);
}

interface OppoPayCallback {
    void onOppoPaySuccess(String resultMsg);

    void onOppoPayFailure(int errCode);
}

interface OppoExitCallback {
    void onExit(String flag);
}
