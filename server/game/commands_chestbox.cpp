// The strongroom: three chests, and one more for who has ten keys.
#include "game/rules/chest.h"
#include "server/game/activities.h"
#include "server/game/chests.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"

#include "engine/core/app.h"

#include <algorithm>

namespace {

// Counts in the unit of serverNow(), as does the box's time that freeAt is built from. The floor
// at zero means a moment already past reads as "free now" and never as a negative wait.
double untilFree(const Player& player) {
    return std::max(0.0, player.part("chests")["freeAt"].number() - serverNow());
}

// One thing of each row of the day.
Value unpack(const Player& player, const std::string& id) {
    const Value entries = Value::of();
    for (const auto& days : record<ChestRecord>(id).rewards) {
        // serverWeekday() counts from 1 and the row from 0, so day 3 takes entry 2. at() throws
        // when a row has no entry for the day.
        const Value given = giveReward(player, days.at(static_cast<size_t>(serverWeekday()) - 1));
        for (const Value& one : given.table()->list()) entries.add(one);
    }
    return withTotals(player, Value::of({{"reward", entries}}));
}

Value freeBoxStatus(Request& request) {
    return withData(Value::of({{"time", untilFree(*request.player)},
                               {"progress", request.player->part("chests")["points"]},
                               {"weekday", serverWeekday()}}));
}

// Spends points where openChest earns them. It goes straight to unpack, so a bonus chest adds no
// points and counts for no task. With exactly keysForBonus points it opens and leaves 0.
Value openBonus(const Player& player) {
    const Value state = player.part("chests");
    if (state["points"].whole() < chest::keysForBonus) return failed(errors::badArguments);
    state.set("points", state["points"].whole() - chest::keysForBonus);
    return withData(unpack(player, std::to_string(chest::bonus)));
}

// The sale is for silver and gold.
int priceOf(const ChestRecord& box, int place) {
    // The first chest of the list keeps its full price even while the sale is on.
    const bool isOnSale = place > 1 && activities::isOn(chest::sale);
    return isOnSale ? chest::salePrice(box.price.second) : box.price.second;
}

// The first of each chest is free, the copper one every few hours.
Value openRewardBox(Request& request) {
    const Player& player = *request.player;
    const Value& asked = request.args["boxId"];
    if (asked.isNumber() && asked.whole() == chest::bonus) return openBonus(player);
    const auto known = std::find(std::begin(chest::ids), std::end(chest::ids), asked.text());
    if (known == std::end(chest::ids)) return failed(errors::badArguments);
    const ChestRecord& box = record<ChestRecord>(*known);
    const int place = static_cast<int>(known - std::begin(chest::ids)) + 1;
    const Value opened = player.info()["isFirstOpenRewardBox"];
    // The order matters: the first opening is used up before the timer is looked at, and leaves
    // freeAt alone. With a fresh freeAt of 0, a chest that has a time is therefore free twice
    // running, and only the third opening within that time reaches pay. When pay fails, nothing
    // has been marked or given yet.
    if (!opened[place].truth())
        opened.set(place, true);
    else if (box.time > 0 && untilFree(player) <= 0)
        player.part("chests").set("freeAt", serverNow() + box.time);
    else if (!pay(player, box.price.first, priceOf(box, place)))
        return tooFew(box.price.first);
    return withData(openChest(request, place));
}

Value fresh() {
    return Value::of({{"points", 0}, {"freeAt", 0}});
}

} // namespace

// Takes no payment and doesn't check its argument: callers settle the price first and pass a place
// counted from 1 in chest::ids. The points go up by the chest's own times, not by one.
Value openChest(Request& request, int chest) {
    const Player& player = *request.player;
    const char* id = chest::ids[chest - 1];
    const Value state = player.part("chests");
    state.set("points", state["points"].whole() + record<ChestRecord>(id).times);
    countTasks(player, {{"openChest", 1}});
    return unpack(player, id);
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
