/*
 * Picks the next lobby lesson from what is marked in the user info and how far the master road has
 * come, and books those marks that the server has accepted.
 */
#include "game/session/net_guide.h"

#include "game/rules/guides.h"
#include "game/session/net_master.h"
#include "game/session/user_info.h"

std::string Net_guide::checkIsSystemGuide() {
    const auto isMarked = [](const char* id) { return userInfo().getIsGuideEnd(id); };
    const Net_master& master = net<Net_master>();
    // City 2, level 1 counts as knowing the road, although its level alone may not.
    const bool knowsRoad = master.getCurCity() > 1 || master.getCurLevel() > guides::firstSteps;
    for (const char* lesson :
         {guides::lobbyVisited, guides::masterRoad, guides::grandPrix, guides::moreModes})
        if (!isMarked(lesson) && guides::isReached(lesson, isMarked, knowsRoad)) return lesson;
    return "";
}

void mark(const std::string& guideId, std::function<void()> done) {
    const auto end = [done = std::move(done)] {
        if (done) done();
    };
    if (userInfo().getIsGuideEnd(guideId)) return end();
    net<Net_guide>().sendQuietly(
        [guideId, end](const Value& error, const Value&) {
            // A refused mark stays unset here, so a later call asks the server again.
            if (!error.truth()) userInfo().setFinishGuides(guideId);
            end();
        },
        "guide.finishGameGuide", Value::of({{"guideId", guideId}}));
}
