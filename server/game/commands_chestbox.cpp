#include "server/game/chests.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"

#include "engine/core/app.h"

#include <algorithm>

namespace {

constexpr const char* tenthChest = "11904001";
constexpr int pointsForIt = 10;

int weekday() {
    return (serverDay() + 3) % 7 + 1;
}

double untilFree(const Player& player) {
    return std::max(0.0, player.part("chests")["freeAt"].number() - serverNow());
}

Value freeBoxStatus(Request& request) {
    return withData(Value::of({{"time", untilFree(*request.player)},
                               {"progress", request.player->part("chests")["points"]},
                               {"weekday", weekday()}}));
}

// The first of each chest is free, the copper one every few hours.
Value openRewardBox(Request& request) {
    const Player& player = *request.player;
    const Value& asked = request.args["boxId"];
    const std::string id = asked.isNumber() ? std::to_string(asked.whole()) : asked.text();
    const Value state = player.part("chests");
    if (id == tenthChest) {
        if (state["points"].whole() < pointsForIt) return failed(errors::badArguments);
        state.set("points", state["points"].whole() - pointsForIt);
        return withData(openChest(player, id));
    }
    const auto known = std::find(std::begin(chests), std::end(chests), id);
    if (known == std::end(chests)) return failed(errors::badArguments);
    const ChestRecord& chest = record<ChestRecord>(id);
    const Value opened = player.info()["isFirstOpenRewardBox"];
    const int place = static_cast<int>(known - std::begin(chests)) + 1;
    if (!opened[place].truth())
        opened.set(place, true);
    else if (chest.time > 0 && untilFree(player) <= 0)
        state.set("freeAt", serverNow() + chest.time);
    else if (!pay(player, chest.price.first, chest.price.second))
        return tooFew(chest.price.first);
    countTasks(request.server, player, {{"openChest", 1}});
    return withData(openChest(player, id));
}

Value fresh() {
    return Value::of({{"points", 0}, {"freeAt", 0}});
}

} // namespace

void ChestRecord::read(const Fields& field) {
    field("basicData.price", price);
    field("basicData.time", time);
    field("goodsData.times", times);
    const Value& rows = field.at("goodsData.reward");
    rewards.resize(static_cast<size_t>(rows.size()));
    for (int i = 1; i <= rows.size(); ++i)
        field("goodsData.reward." + std::to_string(i) + ".rewardIds", rewards[static_cast<size_t>(i) - 1]);
}

Value openChest(const Player& player, const std::string& id) {
    const ChestRecord& chest = record<ChestRecord>(id);
    const Value entries = Value::of(), state = player.part("chests");
    for (const auto& days : chest.rewards) {
        const size_t today = static_cast<size_t>(weekday()) - 1;
        const auto& drops = record<RewardRecord>(today < days.size() ? days[today] : "").drops;
        if (drops.empty()) continue;
        const auto& [drop, count] =
            drops[static_cast<size_t>(app().random.whole(0, static_cast<int64_t>(drops.size()) - 1))];
        entries.add(give(player, drawDrop(drop, count, app().random)));
    }
    state.set("points", state["points"].whole() + chest.times);
    return withTotals(player, Value::of({{"reward", entries}}));
}

Feature featureOf_chestbox() {
    return {
        .commands =
            {
                {"reward.freeBoxStatus", freeBoxStatus, Command::asks},
                {"reward.openRewardBox", openRewardBox},
            },
        .parts = {{"chests", fresh}},
    };
}
