#include "server/game/server.h"

namespace {

Value getLevelProgress(Request& request) {
    return withData(request.player->part("master"));
}

Value getOwnedMasterVideo(Request& request) {
    return withData(Value::of({{"ownedMasterVideo", request.player->part("masterVideos")}}));
}

Value fresh() {
    return Value::of({{"masterLevelProgress", Value::of()},
                      {"masterRing", Value::of()},
                      {"masterRingCanReceive", Value::of()}});
}

// Stars and scores of three cities' levels, the last city half way.
void grow(const Player& player) {
    constexpr int cities = 3;
    const Value all = Value::of();
    for (int city = 1; city <= cities; ++city) {
        const Value levels = Value::of();
        for (int level = 1; level <= (city == cities ? 10 : 21); ++level)
            levels.add(Value::of(
                {{"star", 1 + level % 3}, {"score", 40 * (1 + level % 3)}, {"perfect", level % 7 == 0}}));
        all.add(levels);
    }
    player.part("master").set("masterLevelProgress", all);
}

} // namespace

Feature featureOf_master() {
    return {
        .commands =
            {
                {"master.getLevelProgress", getLevelProgress, Command::asks},
                {"master.getOwnedMasterVideo", getOwnedMasterVideo, Command::asks},
            },
        .parts = {{"master", fresh, grow}},
    };
}
