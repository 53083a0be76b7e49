package com.tarbello.sdk.wechat;

import com.tarbello.sdk.Sdk;

public final class WechatPaymentSdk extends Sdk {
    public void registerApp() {
        asked("registerApp", null);
    }

    public void requestPayment(WechatPaymentCallback callback, String prepayId, String nonce, String time,
            String sign) {
        asked("requestPayment", callback, prepayId, nonce, time, sign);
    }
}

interface WechatPaymentCallback {
    void onResp(String code, String data);
}
