package com.tarbello.sdk.wechat;

import com.tarbello.sdk.Sdk;

public final class WechatShareSdk extends Sdk {
    public void initSDK(String appId) {
        asked("initSDK", null, appId);
    }

    public boolean sendImage(String path, String scene) {
        asked("sendImage", null, path, scene);
        return true;
    }

    public boolean sendImage(String path, String scene, int x, int y, int w, int h) {
        asked("sendImage", null, path, scene, x, y, w, h);
        return true;
    }

    public boolean sendImage(String path, String scene, int x, int y, int w, int h, int thumbX, int thumbY, int thumbW,
            int thumbH) {
        asked("sendImage", null, path, scene, x, y, w, h, thumbX, thumbY, thumbW, thumbH);
        return true;
    }
}
