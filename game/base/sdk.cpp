/*
 * Reaches the vendors' SDKs through the host bridge. On Android the way leads from the game class
 * to its activity, and from there to an SDK's helper; on iOS modules are bound by name. Each step
 * may give null, which the functions turn into false, null, empty text or the caller's own
 * default.
 */
#include "game/base/sdk.h"

#include "framework/log/log_manager.h"
#include "game/base/config.h"

#include <iterator>

namespace {
HostObjectPtr activity() {
    const HostObjectPtr game = hostBridge().bind("com.tarbello.dravikgame.DravikGame");
    return game ? game->call("getActivity").object() : nullptr;
}
} // namespace

HostObjectPtr hostApplication() {
    return hostBridge().bind("com.tarbello.dravikgame.DravikGameApplication");
}

bool isUseSDK(const std::string& tag) {
    if (config().platform != "Android") return false;
    // The entry is made before the host is asked and stays whatever comes of it: without an
    // activity it remains false, and later calls for this tag return that.
    const auto [entry, isNew] = hostBridge().knownSdks.try_emplace(tag);
    if (isNew)
        if (const HostObjectPtr host = activity())
            entry->second = host->call("isUseSdk", {tag}).value().truth();
    print(Category::RES, Level::DEBUG, "isUseSDK>>>>>>>>", tag, " ", entry->second);
    return entry->second;
}

HostObjectPtr sdkHelper(const std::string& tag) {
    if (config().platform == "iOS") return hostBridge().bind(tag);
    const HostObjectPtr host = activity();
    return host ? host->call("getSdkHelper", {tag}).object() : nullptr;
}

std::string packageName() {
    const HostObjectPtr host = activity();
    return host ? host->call("getPackageName").value().text() : "";
}

std::string openUDID() {
    const HostObjectPtr host = config().platform == "iOS" ? hostApplication() : nullptr;
    return host ? host->call("getOpenUDID").value().text() : "";
}

Value keyOfBuild(const char* name) {
    std::string missing;
    // What is reported as missing isn't looked at; the caller just finds no value under the name.
    return dataModule("launcher.storeKeys", missing)[name];
}

std::string channelBehindU8(const std::string& otherwise) {
    // By the aggregator's own numbers, from 1.
    static constexpr const char* stores[] = {"MZ",     "XIAOMI", "LENOVO", "COOLPAD", "QIHU",
                                             "UC",     "ANZHI",  "NUBIA",  "WIFI",    "ZHUOYI",
                                             "SOUGOU", "PPS",    "M4399",  "TXMSDK",  "SAMSUNG"};
    const HostObjectPtr u8 = sdkHelper("U8");
    const std::string id = u8 ? u8->call("getSDKID").value().text() : "";
    // A store's place in the list is its number less one: "1" gives the first entry, "15" the
    // last. Reordering the list would change the stores. An empty id matches none and leads to
    // `otherwise`.
    for (size_t i = 0; i < std::size(stores); ++i)
        if (id == std::to_string(i + 1)) return stores[i];
    return otherwise;
}
