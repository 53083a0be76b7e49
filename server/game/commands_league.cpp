// The league: eight players, three rounds, one cup. See leagues.h.
#include "server/game/leagues.h"
#include "server/game/testers.h"

namespace {

// The member is a template argument, so each command becomes a plain function of its own with
// nothing captured, and all of them work on the one Leagues that the server keeps.
template <Value (Leagues::*ask)(Request& request)> Value act(Request& request) {
    return (request.server.keep<Leagues>().*ask)(request);
}

// The seat follows from the asking player's uid, not from the arguments, so nobody can name
// another seat. A request without a battle gets badArguments before the room is touched.
Value timeLose(Request& request) {
    const Battle* battle = request.server.keep<Battles>().find(request);
    return battle ? battle->room->outOfTime(battle->room->seatOf(request.player->uid))
                  : failed(errors::badArguments);
}

Value fresh() {
    return Value::of();
}

void entered(GameServer& server, const Player& player) {
    server.keep<Leagues>().entered(player);
}

void tell(GameServer& server, const Player& player) {
    server.keep<Leagues>().tell(player);
}

} // namespace

Feature featureOf_league() {
    return {
        .commands =
            {
                {"play.applyLeague", act<&Leagues::apply>},
                {"play.cancelLeague", act<&Leagues::cancel>},
                {"play.quitLeague", act<&Leagues::quit>},
                {"play.timeLose", timeLose, Command::asks},
                {"play.newEightLeagueAI", onlyTesters<act<&Leagues::fill>>},
            },
        .parts = {{"league", fresh}},
        .tell = tell,
        .entered = entered,
    };
}
