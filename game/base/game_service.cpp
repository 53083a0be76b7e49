/*
 * Passes achievements and scores on to the helper object of one store. Everything goes through
 * tellService, which quietly drops a call when its first argument is empty, when the store isn't
 * in use or when it has no helper. Callers therefore learn nothing of the outcome.
 */
#include "game/base/game_service.h"

#include "game/base/config.h"
#include "game/base/sdk.h"

#include <cstdint>

namespace {
constexpr const char* store = "GOOGLEPLAY"; // the only one with such a service

// A call without arguments, such as showAchievement, gets past the test for an empty id.
void tellService(const char* method, const HostValues& arguments = {}) {
    // First comes the id of an achievement or a board; a build may have none for it.
    if (!arguments.empty() && arguments[0].value().text().empty()) return;
    if (const HostObjectPtr service = isUseSDK(store) ? sdkHelper(store) : nullptr) service->call(method, arguments);
}
} // namespace

void Logic_achievement::unlock(const std::string& id, std::optional<int> steps) {
    const std::string& known = records::byID(id)["basicData"]["gmsAchievementId"].text();
    // Having a value decides, not the value itself: zero steps still go out as an increment.
    if (steps)
        tellService("incrementAchievement", {known, std::to_string(*steps)});
    else
        tellService("unlockAchievement", {known});
}

void Logic_achievement::showAchievements() {
    tellService("showAchievement");
}

bool Logic_gameservice::isThere() {
    return isUseSDK(store);
}

void Logic_gameservice::submitLeaderboardScore(const std::string& board, double score) {
    // The cast cuts off the fraction, so 1999.9 is sent as "1999"; a double given to to_string
    // would become "1999.900000".
    tellService("submitScore", {board, std::to_string(static_cast<int64_t>(score))});
}

void Logic_gameservice::showLeaderboard(const std::string& board) {
    tellService("showLeaderboard", {board});
}

void Logic_gameservice::submitChipLeaderboardScore(double chips) {
    submitLeaderboardScore(config().chipLeaderboard, chips);
}

void Logic_gameservice::showChipLeaderboard() {
    showLeaderboard(config().chipLeaderboard);
}
