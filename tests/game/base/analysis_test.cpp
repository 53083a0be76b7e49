/*
 * Calls into the analytics code end at a recording host, and the tests compare what it recorded
 * with one line of text. Build sets the platform in config() and names the service the host has;
 * told() then hands over the calls made since it was last asked. One Build can therefore serve a
 * whole table of cases. config() and whatever setConfiguration() has set outlive a Build, so they
 * have to be put back before the next test.
 */
#include "engine/core/app.h"
#include "engine/host/recordinghost.h"
#include "game/base/analysismanager.h"
#include "game/base/config.h"

#include <doctest/doctest.h>

namespace {
struct Build {
    explicit Build(const char* platform) : host(app) {
        config().platform = platform;
        host.sdks = {"GOOGLE_ANALYTICS"};
    }
    // A platform left standing in config() would decide what later tests see.
    ~Build() { config() = Config(); }

    // Every call on the service, as "method first second ...".
    std::string told() {
        std::string all;
        // The exchange leaves an empty list behind, so no call is reported twice; the list taken
        // out lives until the loop ends.
        for (const auto& call : std::exchange(host.calls, {})) {
            all += (all.empty() ? "" : "; ") + call.method;
            for (const HostValue& value : call.arguments) all += " " + text(value.value());
        }
        return all;
    }
    static std::string text(const Value& value) {
        // An empty text becomes "-", so that an empty argument still holds its place in the line.
        return value.isNumber() ? std::to_string(value.whole()) : value.text().empty() ? "-" : value.text();
    }

    App app;
    RecordingHost host;
};
} // namespace

TEST_CASE("events reach the service by their kind, with what the game adds") {
    Build build("Android");
    // Of pairs with free names, a number goes into the last place and a text into the one before
    // it: {"a", 1} gives "a - 1", {"b", "c"} gives "b c 0", one event for each pair. An unknown
    // key makes no call.
    const struct {
        const char* key;
        Value data;
        const char* told;
    } cases[] = {
        {"login_loginSuc", Value::of(), "logEvent 10_登录 1006_登录成功 - 0"},
        {"club_taskRefresh", Value::of({{"value", 0}, {"param", "11501"}}),
         "logEvent 16_俱乐部 1604_刷新任务 11501 0"},
        {"club_taskRefresh", Value::of({{"value", 3}, {"param", ""}}),
         "logEvent 16_俱乐部 1604_刷新任务 - 3"},
        {"famous_lvBossPass", Value::of(), "logEvent 1504_名人对决结束 - - 0"},
        {"famous_lvBossPass", Value::of({{"关卡ID", "10601001"}}),
         "logEvent 1504_名人对决结束 关卡ID 10601001 0"},
        {"famous_lvBossPass", Value::of({{"a", 1}, {"b", "c"}}),
         "logEvent 1504_名人对决结束 a - 1; logEvent 1504_名人对决结束 b c 0"},
        {"nobody_knows", Value::of(), ""},
    };
    for (const auto& one : cases) {
        CAPTURE(one.key);
        analysismanager::logEvent(one.key, one.data);
        CHECK(build.told() == one.told);
    }
    analysismanager::setAccount("7", "LOGIN", "1", "Otto");
    CHECK(build.told() == "setUserID 7 User Login");
}

TEST_CASE("a build without the service tells nobody") {
    for (const char* platform : {"Android", "win32"}) {
        Build build(platform);
        build.host.sdks.clear();
        analysismanager::logEvent("login_loginSuc");
        CHECK(build.told() == "");
    }
}

TEST_CASE("services of a configuration hear what they have an answer for") {
    Build build("iOS");
    std::string heard;
    const analysismanager::Connector listener = {
        {"onCustomEvent", [&](const HostValues& arguments) { heard += arguments[0].value().text(); }}};
    // The same listener is entered twice, so one event adds its text twice. login_loginSuc adds
    // nothing, as the listener has no entry for that kind.
    analysismanager::setConfiguration(analysismanager::Configuration{{"iOS", {listener, listener}}});
    analysismanager::logEvent("famous_lvBossPass");
    analysismanager::logEvent("login_loginSuc");
    // The lambda refers to the local heard, so it has to be out of the configuration before the
    // test ends.
    analysismanager::setConfiguration();
    analysismanager::logEvent("famous_lvBossPass");
    CHECK(heard == "1504_名人对决结束1504_名人对决结束");
}

TEST_CASE("what is told by hand reaches each service in its own words") {
    using namespace analysismanager;
    const struct {
        std::function<void()> tell;
        // google and iphone are told under the default configuration on Android and iOS, android
        // once talkingData() alone is set; "" means no call at all.
        const char *google, *android, *iphone;
    } cases[] = {
        {[] { initWithAppKey("key", "UC"); }, "", "init key UC", ""},
        {[] { setAccountLevel(7); }, "", "setAccountLevel 7", "setAccountLevel 7"},
        {[] { onChargeRequest("o1", "p1", 6, "CNY", 60, "UC"); }, "", "onChargeRequest o1 p1 6 CNY 60 UC",
         "onChargeSuccess o1 p1 6 CNY 60 UC"},
        {[] { onReward(5, "daily"); }, "", "onReward 5 daily", "onReward 5 daily"},
        {[] { onItemPurchase("cue", 1, 99); }, "", "onItemPurchase cue 1 99", "onItemPurchase cue 1 99"},
        {[] { onItemUse("chalk", 2); }, "logEvent Item Use Item chalk 2", "onItemUse chalk 2",
         "onItemUse chalk 2"},
        {[] { onMissionCompleted("m1"); }, "logEvent Level Level Complated m1 0", "onMissionCompleted m1",
         "onMissionCompleted m1"},
        {[] { onMissionFailed("m1"); }, "logEvent Level Level Failed m1 0", "onMissionFailed m1 -",
         "onMissionFailed m1 -"},
        {[] {
             onCustomEvent("e", Value::of({{"a", 1}}));
         },
         "logEvent e a - 1", "createCustomEventData; addCustomEventDataKeyValue a 1; onCustomEvent e",
         "onCustomEvent e -"},
        {[] {
             onCustomEventTopicName(Value::of({{"topic", "t"}}));
         },
         "logEvent t - - 0", "", ""},
        {[] { onScreen("main"); }, "sendScreenInfo main", "", ""},
        {[] { googleAnalytics::setDryRun(false); }, "setDryRun 0", "setDryRun 0", ""},
        {[] { googleAnalytics::sendItem("c", "n", "t", "CNY", "s", 6, 1); }, "sendItem c n t CNY s 6 1",
         "sendItem c n t CNY s 6 1", ""},
    };
    int number = 0;
    for (const auto& one : cases) {
        CAPTURE(number++);
        {
            Build build("Android");
            one.tell();
            CHECK(build.told() == one.google);
            build.host.sdks.insert("TALKINGDATA");
            setConfiguration(Configuration{{"Android", {talkingData()}}});
            one.tell();
            CHECK(build.told() == one.android);
            // The next row needs the default again. The block also ends the Android Build, which
            // resets config(), before the iOS one writes its platform there.
            setConfiguration();
        }
        Build build("iOS");
        one.tell();
        CHECK(build.told() == one.iphone);
    }
}
