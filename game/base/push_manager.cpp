/*
 * Speaks to the push SDK of an Android build in two ways. Commands go through askStore and the
 * store table, and nobody here waits for their answers; questions go straight to the SDK's helper,
 * whose return value is read at once. Where the build lacks the SDK, commands end early and
 * questions yield an empty value.
 */
#include "game/base/push_manager.h"

#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/sdk.h"
#include "game/base/stores.h"

#include <utility>

namespace {
constexpr const char* service = "JPUSH"; // only phones with Android have it
constexpr double aDay = 86400;           // seconds

HostValue askService(const char* method) {
    const HostObjectPtr push = isUseSDK(service) ? sdkHelper(service) : nullptr;
    return push ? push->call(method) : HostValue();
}
} // namespace

void pushManager::refreshLoginNotification() {
    if (!isUseSDK(service)) {
        static bool isTold = false;
        if (!std::exchange(isTold, true))
            print(Category::SDK, config().isDesktop() ? Level::DEBUG : Level::WARN, "Cannot find push API of",
                  "jpush");
        return;
    }
    const Value reminder = Value::of({{"id", "10001"}, {"title", ""}, {"seconds", aDay}});
    reminder.set("content", textkeys::replace("${PUSH_COME_BACK}"));
    // Taken back before the option is looked at, so a player who has switched notifications off
    // loses the reminder that was already set, too.
    askStore(service, "removeLocalNotification", reminder);
    const Value wanted = cache::getData("option")["notification"];
    // A setting that was never saved counts as a wish for notifications; one that is there and not
    // true stops them.
    if (!wanted.isNothing() && !wanted.truth()) return askStore(service, "stopPush");
    askStore(service, "resumePush");
    askStore(service, "addLocalNotification", reminder);
}

void pushManager::setOnline() {
    if (isUseSDK(service)) askStore(service, "addTag", Value::of({{"tag", "ONLINE"}}));
}

void pushManager::onUpdateTags(const std::vector<std::string>& tags) {
    if (!isUseSDK(service)) return;
    askStore(service, "removeAllTags");
    for (const std::string& tag : tags) askStore(service, "addTag", Value::of({{"tag", tag}}));
    askStore(service, "setTags");
}

bool pushManager::isPushStopped() {
    const Value answer = askService("isPushStopped").value();
    // No answer counts as stopped, which covers a build without the SDK.
    return answer.isNothing() || answer.truth();
}

std::string pushManager::getRegistrationID() {
    return askService("getRegistrationID").value().text();
}
