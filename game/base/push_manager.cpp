#include "game/base/push_manager.h"

#include "engine/view/textkeys.h"
#include "game/base/cache.h"
#include "game/base/sdk.h"
#include "game/base/stores.h"

namespace {
constexpr const char* service = "JPUSH"; // only phones with Android have it
constexpr double aDay = 86400;           // seconds
} // namespace

void pushManager::refreshLoginNotification() {
    if (!isUseSDK(service)) return;
    const Value reminder = Value::of({{"id", "10001"}, {"title", ""}, {"seconds", aDay}});
    reminder.set("content", textkeys::replace("${PUSH_COME_BACK}"));
    askStore(service, "removeLocalNotification", reminder);
    const Value wanted = cache::getData("option")["notification"];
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
