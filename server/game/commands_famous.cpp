// The campaign against famous players.
#include "server/game/server.h"

namespace {

Value getLevelProgress(Request& request) {
    return withData(Value::of({{"famousLevelProgress", request.player->part("famous")}}));
}

Value fresh() {
    return Value::of({{"lastCity", "10901017"},
                      {"life", 14},
                      {"buyLifeTimes", 0},
                      {"restartTimes", 0},
                      {"introLevelRewards", Value::of()},
                      {"cities", Value::of()}});
}

// All eight stages of the first two scenes.
void grow(const Player& player) {
    const Value all = Value::of();
    for (const std::string group : {"10901", "10902"}) {
        const Value stages = Value::of();
        for (int stage = 1; stage <= 8; ++stage)
            stages.add(
                Value::of({{"id", group + "00" + std::to_string(stage)}, {"score", 300}, {"win", true}}));
        all.set(group + "017", Value::of({{"levelProgress", stages}}));
    }
    player.part("famous").set("lastCity", "10903017");
    player.part("famous").set("cities", all);
}

} // namespace

Feature featureOf_famous() {
    return {
        .commands = {{"famous.getLevelProgress", getLevelProgress, Command::asks}},
        .parts = {{"famous", fresh, grow}},
    };
}
