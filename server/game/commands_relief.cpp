// The relief fund, for who is broke.
#include "game/rules/relief.h"
#include "server/game/rewards.h"

#include <algorithm>
#include <cmath>

namespace {

// `times`: claimed today; `last`: when, by serverNow().
Value reliefOf(const Player& player) {
    return player.part("relief");
}

void newDay(const Player& player) {
    reliefOf(player).set("times", 0);
}

// Chips that lie on a table that is still played on count, too.
bool isBroke(const Player& player) {
    double chips = player.info()["chip"].number();
    for (const Value::Field& stake : player.part("stakes").table()->fields()) chips += stake.value.number();
    return chips < relief::smallestStake();
}

int secondsLeft(const Value& state) {
    const double end = state["last"].number() + 1000.0 * relief::claim(state["times"].whole() + 1).wait;
    return std::max(0, static_cast<int>(std::ceil((end - serverNow()) / 1000)));
}

// `times` is the next claim's number. Nothing for who isn't broke, or has had all of the day's.
Value info(Request& request) {
    const Value state = reliefOf(*request.player);
    const int next = state["times"].whole() + 1;
    if (!isBroke(*request.player) || next > relief::count()) return withData({});
    return withData(Value::of({{"spaceTime", secondsLeft(state)}, {"times", next}}));
}

Value claim(Request& request) {
    const Player& player = *request.player;
    const Value state = reliefOf(player);
    const int next = state["times"].whole() + 1;
    if (request.args["times"].whole() != next || next > relief::count() || !isBroke(player))
        return failed(errors::takenAlready);
    if (secondsLeft(state) > 0) return failed(errors::notYet);
    state.set("times", next);
    state.set("last", serverNow());
    return withData(
        withTotals(player, Value::of({{"reward", giveReward(player, relief::claim(next).reward)}})));
}

// A phone says that the day is over: it begins anew by the server's clock alone.
Value reset(Request& request) {
    return reliefOf(*request.player)["times"].whole() == 0 ? done() : failed(errors::notYet);
}

Value fresh() {
    return Value::of({{"times", 0}, {"last", 0}});
}

} // namespace

Feature featureOf_relief() {
    return {
        .commands =
            {
                {"grand.getBankruptInfo", info},
                {"grand.getBankruptGiftReward", claim},
                {"grand.resetBankruptInfo", reset},
            },
        .parts = {{"relief", fresh}},
        .newDay = newDay,
    };
}
