package com.tarbello.sdk.facebook;

import com.tarbello.sdk.Sdk;

public final class FacebookSdk extends Sdk {
    public void login(ILoginCallback callback) {
        asked("login", callback);
    }
}

interface ILoginCallback {
    void onLoginSuccess(String uid, String token);

    void onLoginFailed(String errMsg);
}
