#include "game/base/wechat.h"

#include "game/base/sdk.h"

// WeChat wants to know the application once, before anything else.
void wxloginHelper::login(StoreDone done) {
    const Value appId = keyOfBuild("wxAppId");
    if (sdkHelper("WXLOGIN") && hostBridge().startedSdks.insert("WXLOGIN").second)
        askStore("WXLOGIN", "registerApp", Value::of({{"wxAppId", appId}}));
    askStore("WXLOGIN", "login", {}, [appId, done = std::move(done)](const StoreReply& reply) {
        if (reply.told == StoreTold::done) reply.record.set("wxAppId", appId);
        done(reply);
    });
}

bool wxshareHelper::sendImage(const std::string& file, const Box& thumbnail, Scene scene) {
    if (!isUseSDK("WXSHARE")) return false;
    if (hostBridge().startedSdks.insert("WXSHARE").second) {
        // Each package of the game has an application of its own there.
        const Value appId = keyOfBuild("wxShareIds")[packageName()];
        if (!appId.isNothing()) askStore("WXSHARE", "initSDK", Value::of({{"wxAppId", appId}}));
    }
    const Value whole = Value::of({{"x", 0}, {"y", 0}, {"w", -1}, {"h", -1}});
    const Value part = Value::of(
        {{"x", thumbnail.left}, {"y", thumbnail.top}, {"w", thumbnail.width()}, {"h", thumbnail.height()}});
    askStore("WXSHARE", "sendImage",
             Value::of({{"path", file},
                        {"scene", scene == Scene::session ? "session" : "timeline"},
                        {"picture", whole},
                        {"thumbnail", part}}));
    return true;
}
