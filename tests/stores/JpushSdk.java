package com.tarbello.sdk.jpush;

import com.tarbello.sdk.Sdk;

public final class JpushSdk extends Sdk {
    private boolean isStopped;

    public void stopPush() {
        isStopped = true;
        asked("stopPush", null);
    }

    public void resumePush() {
        isStopped = false;
        asked("resumePush", null);
    }

    public boolean isPushStopped() {
        return isStopped;
    }

    public String getRegistrationID() {
        return "phone-1";
    }

    public void clearTags() {
        asked("clearTags", null);
    }

    public void clearLocalNotification() {
        asked("clearLocalNotification", null);
    }

    public void setAlias(String alias) {
        asked("setAlias", null, alias);
    }

    public void addTag(String tag) {
        asked("addTag", null, tag);
    }

    public void removeAllTags() {
        asked("removeAllTags", null);
    }

    public void setTags() {
        asked("setTags", null);
    }

    public void addLocalNotification(String id, String content, String title, long seconds) {
        asked("addLocalNotification", null, id, content, title, seconds);
    }

    public void removeLocalNotification(String id) {
        asked("removeLocalNotification", null, id);
    }
}
