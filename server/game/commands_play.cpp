// What players send during a match of any mode. Nothing of it is kept: a stroke that comes twice is refused by the
// room, not remembered.
#include "server/game/clock.h"
#include "server/game/leagues.h"
#include "server/game/rewards.h"
#include "server/game/rooms.h"

namespace {

// A match that isn't played any more.
Value gone(const Request& request) {
    const Value ended = request.player->part("lastMatch");
    const bool isKnown = ended["id"].isText() && ended["id"] == request.args["serverid"];
    const Value reply = withTotals(*request.player, failed(isKnown ? errors::over : errors::cancelled));
    if (isKnown)
        for (const char* field : {"result", "isVoid", "hasFeeBack", "hasNoExp", "wasAway"})
            reply.set(field, ended[field]);
    return reply;
}

template <Value (Room::*ask)(int seat, const Value& args)> Value act(Request& request) {
    const Battle* battle = request.server.keep<Battles>().find(request);
    if (!battle) return failed(errors::over);
    return (battle->room.get()->*ask)(battle->room->seatOf(request.player->uid), request.args);
}

template <Value (Room::*ask)(int seat)> Value act(Request& request) {
    const Battle* battle = request.server.keep<Battles>().find(request);
    if (!battle) return gone(request);
    return (battle->room.get()->*ask)(battle->room->seatOf(request.player->uid));
}

// One that comes too early is played when its turn begins.
Value strike(Request& request) {
    const Battle* battle = request.server.keep<Battles>().find(request);
    if (!battle) return failed(errors::over);
    const int seat = battle->room->seatOf(request.player->uid);
    return battle->room->strikeInTurn(seat, request.args, request.server.later());
}

// It may be long on its way, and tells what time is left. A cup's next match may begin at any moment: then nothing but
// the answer tells how this one ended.
Value rejoin(Request& request) {
    const Battles& battles = request.server.keep<Battles>();
    const std::string& uid = request.player->uid;
    const Battle* one = battles.find(request);
    const bool isCup = one && std::string_view(one->mode.name) == "league";
    if (one && one->room->isOver() && (isCup || battles.last(uid) != one)) {
        const Value end = one->withOutcome(uid, failed(errors::over));
        end.set("result", one->room->winner() == one->room->seatOf(uid) ? "win" : "lose");
        return end;
    }
    const Value table = act<&Room::rejoin>(request);
    table.set("toldAt", serverNow());
    return table;
}

// The answer tells at once what it has cost.
Value giveUp(Request& request) {
    const Battle* battle = request.server.keep<Battles>().find(request);
    if (!battle) return gone(request);
    const std::string uid = request.player->uid;
    const Value reply = battle->room->giveUp(battle->room->seatOf(uid));
    return reply["err"].isNothing() ? battle->withOutcome(uid, reply) : reply;
}

// Nobody waits for who has left a match that is gone.
Value cancel(Request& request) {
    return request.server.keep<Battles>().find(request) ? act<&Room::leave>(request) : done();
}

// A match or a league goes on where a player who has left the game left it, and so does a room that waits for a friend.
Value getIsGamingStatus(Request& request) {
    if (const Value league = request.server.keep<Leagues>().standing(*request.player); league.isTable())
        return withData(Value::of({{"isGaming", true}, {"pvpType", "league"}, {"info", league}}));
    if (const int number = request.server.keep<FriendRooms>().numberOf(request.player->uid))
        return withData(
            Value::of({{"isGaming", true}, {"pvpType", "room"}, {"pvpTypeId", std::to_string(number)}}));
    const Battle* battle = request.server.keep<Battles>().last(request.player->uid);
    if (!battle || battle->room->isOver() || !battle->mode.resumes)
        return withData(Value::of({{"isGaming", false}}));
    return withData(Value::of({{"isGaming", true},
                               {"pvpType", battle->mode.name},
                               {"pvpTypeId", battle->stake},
                               {"info", battle->room->record(battle->room->seatOf(request.player->uid))}}));
}

Value getGamePvpCount(Request& request) {
    return withData(
        Value::of({{"count", request.server.keep<Battles>().count(request.args["gameState"].text())}}));
}

Value fresh() {
    return Value::of();
}

// Whoever begins anew looks for nobody. A server that has ended during a match owes the fees.
void entered(GameServer& server, const Player& player) {
    server.keep<Battles>().cancel(player.uid);
    server.keep<Battles>().giveBack(player);
}

void settled(const Settlement& match) {
    if (match.battle.teaches(match.seat))
        gainExp(match.player, match.battle.mode.system, match.level(), match.isWon);
}

} // namespace

Feature featureOf_play() {
    return {
        .commands =
            {
                {"play.ready", act<&Room::ready>, Command::asks},
                {"play.hit", strike, Command::asks},
                {"play.move_subline", act<&Room::turnCue>, Command::asks},
                {"play.tech_ball", act<&Room::setSpin>, Command::asks},
                {"play.free_ball", act<&Room::placeBall>, Command::asks},
                {"play.talk", act<&Room::talk>, Command::asks},
                {"play.give_up", giveUp, Command::asks},
                {"play.reline", rejoin, Command::asks},
                {"play.cancel", cancel, Command::asks},
                {"play.getIsGamingStatus", getIsGamingStatus, Command::asks},
                {"play.getGamePvpCount", getGamePvpCount, Command::asks},
            },
        .parts = {{"form", fresh},
                  {"stakes", fresh},
                  {"entries", fresh},
                  {"holds", fresh},
                  {"praised", fresh}, // chips that fine shots have brought, by matches
                  {"hasty", fresh},
                  {"lastMatch", fresh}},
        .newDay = [](const Player& player) { player.part("hasty").set("num", 0); },
        .entered = entered,
        .settled = settled,
    };
}
