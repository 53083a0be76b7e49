package com.tarbello.sdk.googleplay;

import com.tarbello.sdk.Sdk;

public final class GoogleplaySdk extends Sdk {
    public void login(ILoginCallback callback) {
        asked("login", callback);
    }

    public void showAchievement() {
        asked("showAchievement", null);
    }

    public void submitScore(String leaderboard, String score) {
        asked("submitScore", null, leaderboard, score);
    }

    public void showLeaderboard(String leaderboard) {
        asked("showLeaderboard", null, leaderboard);
    }
}

interface ILoginCallback {
    void onLoginSuccess(String uid, String token);

    void onLoginFailed(String errMsg);
}
