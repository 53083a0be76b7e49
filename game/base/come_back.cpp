/*
 * Keeps one local notification per phone: under a fixed id it takes back the one set earlier, then
 * sets it again a day ahead unless the stored option switches it off.
 */
#include "game/base/come_back.h"

#include "engine/view/textkeys.h"
#include "framework/log/log_manager.h"
#include "game/base/cache.h"
#include "game/base/config.h"
#include "game/base/sdk.h"

static constexpr double aDay = 86400; // seconds

void refreshLoginNotification() {
    const HostObjectPtr push = config().platform == "Android" ? sdkHelper("JPUSH") : nullptr;
    if (!push) return print(Category::SDK, Level::INFO, "this build has no push service");
    push->call("removeLocalNotification", {"10001"});
    const Value wanted = cache::getData("option")["notification"];
    // A player who has never touched the option counts as wanting it.
    if (wanted.isNothing() || wanted.truth())
        push->call("addLocalNotification", {"10001", textkeys::replace("${PUSH_COME_BACK}"), "", aDay});
}
