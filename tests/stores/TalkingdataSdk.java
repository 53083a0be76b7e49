package com.tarbello.sdk.talkingdata;

import com.tarbello.sdk.Sdk;

public final class TalkingdataSdk extends Sdk {
    public void initSDK(String appId, String channel) {
        asked("initSDK", null, appId, channel);
    }

    public void setUserBaseInfo(String uid, String nickname, String serverId, int level) {
        asked("setUserBaseInfo", null, uid, nickname, serverId, level);
    }

    public void onChargeRequest(String orderId, String iapId, double currencyAmount, String currencyType,
            double virtualCurrencyAmount, String paymentType) {
        asked("onChargeRequest", null, orderId, iapId, currencyAmount, currencyType, virtualCurrencyAmount, paymentType);
    }

    public void onChargeSuccess(String orderId) {
        asked("onChargeSuccess", null, orderId);
    }
}
