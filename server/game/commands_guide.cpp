#include "server/game/server.h"

namespace {

Value finish(Request& request) {
    const std::string& id = request.args["guideId"].text();
    // "17097001": a guide's id, and nothing that would only fill the record.
    if (id.size() != 8 || id.compare(0, 2, "17") != 0 || id.find_first_not_of("0123456789") != id.npos)
        return failed(errors::badArguments);
    request.player->info()["guide"].set(id, true);
    return withData(Value::of());
}

Value fresh() {
    return Value::of({{"guide", Value::of()}});
}

// A grown player has seen it all.
void grow(const Player& player) {
    const Value seen = player.info()["guide"];
    for (const int first :
         {17001001, 17002001, 17003001, 17004001, 17005001, 17097001, 17098001, 17098002, 17098003, 17199001})
        seen.set(std::to_string(first), true);
    for (int group = 17101; group <= 17110; ++group)
        for (int serial = 1; serial <= 40; ++serial) seen.set(std::to_string(group * 1000 + serial), true);
}

} // namespace

Feature featureOf_guide() {
    return {
        .commands =
            {
                {"guide.finishGuide", finish},
                {"guide.finishGameGuide", finish},
                {"guide.finishSendMailGuide", finish},
            },
        .parts = {{"info", fresh, grow}},
    };
}
