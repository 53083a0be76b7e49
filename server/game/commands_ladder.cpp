#include "server/game/server.h"

namespace {

Value getLadderInfo(Request& request) {
    return withData(Value::of(
        {{"nickname", request.player->info()["nickname"]}, {"ladder", request.player->part("ladder")}}));
}

Value fresh() {
    return Value::of({{"lv", 15},
                      {"star", 0},
                      {"starNum", 0},
                      {"winNum", 0},
                      {"loseNum", 0},
                      {"totalWinNum", 0},
                      {"count", 0}});
}

void grow(const Player& player) {
    const Value ladder = player.part("ladder");
    ladder.set("lv", 9);
    ladder.set("star", 2);
    ladder.set("starNum", 27);
    ladder.set("winNum", 61);
    ladder.set("loseNum", 44);
    ladder.set("totalWinNum", 61);
    ladder.set("count", 58.1);
}

} // namespace

Feature featureOf_ladder() {
    return {
        .commands = {{"ladder.getLadderInfo", getLadderInfo, Command::asks}},
        .parts = {{"ladder", fresh, grow}},
    };
}
