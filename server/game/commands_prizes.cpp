// What prizes are judged by that are worth money outside the game: how their players have played, in matches of all
// modes. See prizes.h.
#include "server/game/battles.h"
#include "server/game/clock.h"
#include "server/game/prizes.h"

namespace {

constexpr size_t mostMet = 20; // people that are remembered

// Only what the player has played, not the house.
void settled(const Settlement& match) {
    const Merit merit = match.merit();
    if (merit.wasAway || !merit.hasPlayed()) return;
    const Value played = match.player.part("played");
    const auto add = [&](const char* what, int count) { played.set(what, played[what].whole() + count); };
    if (played["day"].whole() != serverDay()) add("days", 1);
    played.set("day", serverDay());
    add("matches", 1);
    add("pots", merit.potted);
    // Who they have played against, and from where; 0: the player's own address.
    const Player* other = match.battle.player(1 - match.seat);
    const Client* own = match.battle.server.session(match.player.uid).client;
    const Client* theirs = other ? match.battle.server.session(other->uid).client : nullptr;
    if (!own || !theirs || played["met"].table()->fields().size() >= mostMet) return;
    played["met"].set(other->uid, own->peer == theirs->peer ? 0 : markOf(theirs->peer));
}

Value fresh() {
    return Value::of({{"days", 0}, {"day", 0}, {"matches", 0}, {"pots", 0}, {"met", Value::of()}});
}

} // namespace

Feature featureOf_prizes() {
    return {.commands = {}, .parts = {{"played", fresh}}, .settled = settled};
}
