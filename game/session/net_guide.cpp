#include "game/session/net_guide.h"

#include "game/session/user_info.h"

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
