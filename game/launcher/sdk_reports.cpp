/*
 * Tells the SDKs of the build about a player's way into the game: the server, the login, and a
 * crash if one comes. Where a report needs one certain SDK, its helper is looked up first, and a
 * missing one is passed over in silence. Later steps run on the connection manager's agent.
 */
#include "game/launcher/sdk_reports.h"

#include "framework/log/log_manager.h"
#include "game/base/app_manager.h"
#include "game/base/config.h"
#include "game/base/install_tracking.h"
#include "game/base/net_manager.h"
#include "game/base/sdk.h"
#include "game/base/stores.h"

#include <cstdlib>
#include <exception>
#include <iterator>

namespace {
// The SDK's helper when the build uses it.
HostObjectPtr used(const char* tag) {
    return isUseSDK(tag) ? sdkHelper(tag) : nullptr;
}

// Where the package came from, within its channel.
std::string sourceOfPackage() {
    // In the channel "X" the part "2" gives "X-天天" and an unknown one "X-未知"; an empty part or "0"
    // gives CHANNAL_SDK alone.
    const std::string part = appManager::getSubChannel();
    if (part.empty() || part == "0") return config().CHANNAL_SDK;
    const char* name = part == "1" ? "乐视" : part == "2" ? "天天" : part == "3" ? "易用汇" : "未知";
    return config().CHANNAL + "-" + name;
}
} // namespace

void probeSDKs() {
    if (config().platform != "Android") return;
    static constexpr const char* tags[] = {
        "TALKINGDATA", "GOOGLE_ANALYTICS", "JPUSH", "UC", "BUGLY", "XIAOMI", "QUICK", "MZ", "BAIDU", "QIHU",
        "AMIGO",       "LENOVO",           "OPPO"};
    // The answers are dropped, only the asking matters. The timer runs as often as the table has
    // tags, so next stays within it.
    netManager().rtAgent->onTimer(
        1, [next = 0]() mutable { isUseSDK(tags[next++]); }, static_cast<int>(std::size(tags)));
}

void reportCrashes() {
    if (!isUseSDK("BUGLY")) return;
    std::set_terminate([] {
        std::string why = "terminated";
        try {
            // Rethrowing is the way to get at the exception's text. The first text stays when
            // there is no exception, or one that isn't a std::exception.
            if (const std::exception_ptr uncaught = std::current_exception())
                std::rethrow_exception(uncaught);
        } catch (const std::exception& exception) {
            why = exception.what();
        } catch (...) {
        }
        print(Category::LAUNCHER, Level::ERROR, why);
        if (const HostObjectPtr crashes = sdkHelper("BUGLY")) crashes->call("setLogcat", {why});
        // A terminate handler must not return.
        std::abort();
    });
}

void reportServer() {
    const ServerEntry& server = netManager().base_pool.getCurServer();
    reportToStores(RoleMoment::connected,
                   Value::of({{"serverId", server.zone}, {"serverName", server.name}}));
}

void reportLogin(const std::string& uid) {
    installTracking::login(uid);
    if (const HostObjectPtr crashes = used("BUGLY")) {
        crashes->call("setUserId", {uid});
        // The uid is copied, since this runs after reportLogin has returned.
        netManager().rtAgent->after(1, [uid] {
            if (const HostObjectPtr push = used("JPUSH")) push->call("setAlias", {uid});
        });
    }
    if (const HostObjectPtr statistics = used("TALKINGDATA")) {
        // The insertion fails when the SDK was started before, so a second login in the same run
        // doesn't start it again. Code added below would be skipped then, too.
        if (!hostBridge().startedSdks.insert("TALKINGDATA").second) return;
        std::string error;
        const std::string source = sourceOfPackage();
        print(Category::SDK, Level::DEBUG, "talkingData init with channel info ", source);
        statistics->call("initSDK", {dataModule("launcher.addresses", error)["analytics"].text(), source});
    }
}
