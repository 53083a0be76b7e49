#include "game/session/net_guide.h"

#include "game/session/net_master.h"
#include "game/session/user_info.h"

std::string Net_guide::checkIsSystemGuide() {
    const auto isDue = [](const char* id) { return !userInfo().getIsGuideEnd(id); };
    const Net_master& master = net<Net_master>();
    if (isDue("17199001")) return "17199001"; // the first visit
    if (isDue("17002001")) return "17002001";
    const bool knowsRoad = master.getCurCity() > 1 || master.getCurLevel() > 3 || !isDue("17108031");
    if (isDue("17003001") && knowsRoad) return "17003001";
    if (isDue("17004001") && !isDue("17203001")) return "17004001"; // after a match in the club
    return "";
}

void mark(const std::string& guideId, std::function<void()> done) {
    const auto end = [done = std::move(done)] {
        if (done) done();
    };
    if (userInfo().getIsGuideEnd(guideId)) return end();
    net<Net_guide>().sendQuietly(
        [guideId, end](const Value& error, const Value&) {
            if (!error.truth()) userInfo().setFinishGuides(guideId);
            end();
        },
        "guide.finishGameGuide", Value::of({{"guideId", guideId}}));
}
