package com.tarbello.sdk.mz;

import com.tarbello.sdk.Sdk;

public final class MzSdk extends Sdk {
    public void login(MZLoginCallback callback) {
        asked("login", callback);
    }

    public void requestPayment(MZPayCallback callback, String orderId, String uid, String productId,
            String totalPrice, String perPrice, String subject, String body, String userInfo, String createTime,
            String unit, String sign) {
        asked("requestPayment", callback, orderId, uid, productId, totalPrice, perPrice, subject, body, userInfo,
                createTime, unit, sign);
    }
}

interface MZLoginCallback {
    void onLoginSuccess(String flag, String uid, String session, String userName);

    void onLoginFailed(String flag, String msg);

    void onLoginExit(String flag);

    void onLogout(String flag);
}

interface MZPayCallback {
    void onSucc(String cpOrderId);

    void onCancel();

    void onFailed(int err, String errMsg);
}
