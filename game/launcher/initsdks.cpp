#include "game/launcher/initsdks.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"
#include "game/base/app_manager.h"
#include "game/base/config.h"
#include "game/base/sdk.h"

namespace {
using Done = std::function<void(const Value& error)>;

constexpr double patience = 20; // seconds

// The keys of a store build lie beside it, and in no package of ours.
std::string keyOfBuild(const char* name) {
    std::string missing;
    return dataModule("launcher.storeKeys", missing)[name].text();
}

// Whoever answers first, the SDK or the clock.
Done once(const Done& done) {
    const auto waiting = std::make_shared<Done>(done);
    const Done tell = [waiting](const Value& error) {
        if (const Done first = std::exchange(*waiting, nullptr)) first(error);
    };
    app().root()->after(patience, [tell] { tell("no answer"); });
    return tell;
}

Value reasonOf(const HostValues& values) {
    const Value reason = values.empty() ? Value() : values[0].value();
    return reason.truth() ? reason : Value("refused");
}

// The start never waits for it.
void initHuawei() {
    const HostObjectPtr helper = sdkHelper("HUAWEI");
    if (!helper) return;
    const auto failed = [](const HostValues& values) {
        print(Category::LAUNCHER, Level::ERROR, "init huawei err =", reasonOf(values));
    };
    helper->call("initSDK",
                 {keyOfBuild("buoySecret"),
                  hostBridge().implement("com.tarbello.sdk.huawei.HuaWeiInitCallback", {{"onInitFailed", failed}})});
}

void initTolvani(const Done& done) {
    const HostObjectPtr helper = sdkHelper("TOLVANISDK");
    if (!helper) return done("no such SDK");
    const std::string part = appManager::getSubChannel();
    const bool isKnown = part.size() == 1 && part[0] >= '0' && part[0] <= '3';
    const HostCallback answers = {{"onInitSuccess", [done](const HostValues&) { done({}); }},
                                  {"onInitFailed", [done](const HostValues& values) { done(reasonOf(values)); }}};
    helper->call("init", {keyOfBuild("appId"), keyOfBuild("appSecret"),
                          isKnown ? HostValue("10029100" + part) : HostValue(),
                          hostBridge().implement("com.tarbello.sdk.tolvanisdk.ITolvaniSDKInitCallback", answers)});
}
} // namespace

void initSDKs(Done done) {
    if (config().CHANNAL == "HUAWEI") initHuawei();
    if (config().isDesktop() || config().CHANNAL != "TOLVANI") return done({});
    initTolvani(once([done = std::move(done)](const Value& error) {
        if (error.truth()) print(Category::LAUNCHER, Level::ERROR, "init tolvanisdkHelper err", error);
        done(error);
    }));
}
