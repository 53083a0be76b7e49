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
    ~Build() { config() = Config(); }

    // Every call on the service, as "method first second ...".
    std::string told() {
        std::string all;
        for (const auto& call : std::exchange(host.calls, {})) {
            all += (all.empty() ? "" : "; ") + call.method;
            for (const HostValue& value : call.arguments) all += " " + text(value.value());
        }
        return all;
    }
    static std::string text(const Value& value) {
        return value.isNumber() ? std::to_string(value.whole()) : value.text().empty() ? "-" : value.text();
    }

    App app;
    RecordingHost host;
};
} // namespace

TEST_CASE("events reach the service by their kind, with what the game adds") {
    Build build("Android");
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
    analysismanager::setConfiguration(analysismanager::Configuration{{"iOS", {listener, listener}}});
    analysismanager::logEvent("famous_lvBossPass");
    analysismanager::logEvent("login_loginSuc");
    analysismanager::setConfiguration();
    analysismanager::logEvent("famous_lvBossPass");
    CHECK(heard == "1504_名人对决结束1504_名人对决结束");
}
