#include "game/rules/guides.h"
#include "server/game/rewards.h"

#include <map>

namespace {

// Lessons that pay, and in what.
const std::map<std::string, Given> lessons = {
    {guides::paidStrokes[0], {"chip", "16102501", "16102501", 200, true}},
    {guides::paidStrokes[1], {"chip", "16102501", "16102501", 300, true}},
    {guides::paidStrokes[2], {"gem", "16101001", "16101001", 10, true}}};

Value finish(Request& request) {
    const std::string& id = request.args["guideId"].text();
    if (!guides::isKnown(id)) return failed(errors::badArguments);
    const Value seen = request.player->info()["guide"];
    const Value reward = Value::list();
    if (const auto paid = lessons.find(id); paid != lessons.end() && !seen[id].truth())
        reward.add(give(*request.player, paid->second));
    seen.set(id, true);
    return withData(reward.size() > 0 ? withTotals(*request.player, Value::of({{"reward", reward}}))
                                      : Value::of());
}

Value fresh() {
    return Value::of({{"guide", Value::of()}});
}

// A grown player has seen it all.
void grow(const Player& player) {
    const Value seen = player.info()["guide"];
    for (const char* first :
         {guides::firstLoading, guides::masterRoad, guides::grandPrix, guides::moreModes, guides::naming,
          guides::paidStrokes[0], guides::paidStrokes[1], guides::paidStrokes[2], guides::lobbyVisited})
        seen.set(first, true);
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
