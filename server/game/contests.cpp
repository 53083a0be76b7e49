/*
 * Turns a match into the figures and the record that contests build on. `keepSettlement` writes a
 * settlement under `last` in the given part, over the one before, and `settlement` hands it out
 * again as long as the request names the same match.
 */
#include "server/game/contests.h"

#include "game/rules/vip.h"
#include "server/game/rewards.h"
#include "server/game/vip.h"

ContestFigures figuresOf(const Battle& battle, int seat) {
    const Figures& figures = battle.room->referee().figures(seat);
    ContestFigures result;
    for (const auto& run : figures.runs.shots) result.comboShot.push_back(static_cast<int>(run.size()));
    for (const auto& run : figures.runs.numbers) result.comboNum.push_back(static_cast<int>(run.size()));
    result.selfHoleBall = figures.ownBalls;
    return result;
}

double vipBonus(const Player& player) {
    const int level = vipLevelOf(player);
    return level ? record<VipRecord>(vipID(level)).grandRate : 0;
}

void keepSettlement(const Player& player, const char* part, const Battle& battle, int seat,
                    const Value& told) {
    // Anything but a win of this seat is kept as "lose", even if no seat has won.
    player.part(part).set("last", Value::of({{"gameId", battle.room->plan().id},
                                             {"result", battle.room->winner() == seat ? "win" : "lose"},
                                             {"settleData", told}}));
}

Value settlement(const Request& request, const char* part) {
    const Value last = request.player->part(part)["last"];
    if (!last.isTable() || last["gameId"] != request.args["gameId"]) return failed(errors::cancelled);
    return withData(withTotals(*request.player, Value::of({{"settleInfo", last}})));
}
