/*
 * Logs the player in through WeChat and offers pictures to it, by one helper on an iPhone and by
 * others elsewhere. Both paths first make the application known, then send the real request
 * through askStore. Off the iPhone, hostBridge().startedSdks remembers which helpers have been
 * started, so that the registration is sent once for each tag. The three public share functions
 * differ only in the call's name and the areas they describe; share does the rest.
 */
#include "game/base/wechat.h"

#include "engine/host/native.h"
#include "engine/view/textkeys.h"
#include "game/base/config.h"
#include "game/base/sdk.h"

static bool isIphone() {
    return config().platform == "iOS";
}

bool wxloginHelper::isThere() {
    if (!isIphone()) return true;
    const HostObjectPtr wechat = sdkHelper("wxsdk");
    if (!wechat) return false;
    // The registration comes before the two questions, and again with each call of isThere. That
    // is why login needs no registration of its own on an iPhone.
    wechat->call("registerApp", {keyOfBuild("wxAppId")});
    return wechat->call("isInstall").value().truth() && wechat->call("isSupport").value().truth();
}

// WeChat wants to know the application before anything else: on an iPhone each time, elsewhere once.
void wxloginHelper::login(StoreDone done) {
    if (!isThere())
        return native::confirm(textkeys::replace("${WECHAT_MISSING}"), textkeys::replace("${NATIVE_WARNING}"),
                               {textkeys::replace("${NATIVE_CONFIRM}")}, nullptr);
    const Value appId = keyOfBuild("wxAppId");
    const char* const tag = isIphone() ? "wxsdk" : "WXLOGIN";
    // insert gives true only for a tag that was not there yet. The helper is looked up first, so a
    // missing one is not marked as started.
    if (!isIphone() && sdkHelper(tag) && hostBridge().startedSdks.insert(tag).second)
        askStore(tag, "registerApp", Value::of({{"wxAppId", appId}}));
    askStore(tag, "login", {}, [appId, done = std::move(done)](const StoreReply& reply) {
        // Only a successful reply gets the id added; the others are handed on as they came.
        if (reply.told == StoreTold::done) reply.record.set("wxAppId", appId);
        done(reply);
    });
}

static Value within(const Box& box) {
    return Value::of({{"x", box.left}, {"y", box.top}, {"w", box.width()}, {"h", box.height()}});
}

static void share(const char* call, const std::string& file, wxshareHelper::Scene scene, const Value& picture,
                  wxshareHelper::Failed failed) {
    // Calling an empty std::function throws, so one that does nothing takes its place.
    if (!failed) failed = [] {};
    // `picture` is written to through a reference, so each caller passes a Value made for this one
    // call.
    picture.set("path", file);
    picture.set("scene", scene == wxshareHelper::Scene::session ? "session" : "timeline");
    // Any reply that comes back counts as a failure; its contents are not looked at.
    const auto refused = [failed](const StoreReply&) { failed(); };
    // An iPhone's takes no more than the file.
    if (isIphone() && wxloginHelper::isThere()) return askStore("wxsdk", "sendImage", picture, refused);
    // An iPhone whose WeChat isn't there gets here too, and shares only if WXSHARE is in use.
    if (!isUseSDK("WXSHARE")) return failed();
    if (hostBridge().startedSdks.insert("WXSHARE").second) {
        // Each package of the game has an application of its own there.
        const Value appId = keyOfBuild("wxShareIds")[packageName()];
        // A package without an id of its own skips this step but still sends its picture below.
        if (!appId.isNothing()) askStore("WXSHARE", "initSDK", Value::of({{"wxAppId", appId}}));
    }
    askStore("WXSHARE", call, picture, refused);
}

void wxshareHelper::sendSimpleImage(const std::string& file, Scene scene, Failed failed) {
    share("sendSimpleImage", file, scene, Value::of(), std::move(failed));
}

void wxshareHelper::sendImageWithScissor(const std::string& file, const Box& part, Scene scene,
                                         Failed failed) {
    share("sendImageWithScissor", file, scene, Value::of({{"picture", within(part)}}), std::move(failed));
}

void wxshareHelper::sendImage(const std::string& file, const Box& thumbnail, Scene scene, Failed failed) {
    const Value whole = Value::of({{"x", 0}, {"y", 0}, {"w", -1}, {"h", -1}});
    share("sendImage", file, scene, Value::of({{"picture", whole}, {"thumbnail", within(thumbnail)}}),
          std::move(failed));
}
