// The league: eight players, three rounds, one cup. See leagues.h.
#include "server/game/leagues.h"
#include "server/game/rewards.h"

namespace {

template <Value (Leagues::*ask)(Request& request)> Value act(Request& request) {
    return (request.server.keep<Leagues>().*ask)(request);
}

Value timeLose(Request& request) {
    const Battle* battle = request.server.keep<Battles>().find(request);
    return battle ? battle->room->outOfTime(battle->room->seatOf(request.player->uid))
                  : failed(errors::badArguments);
}

// By cups: whether the week's first win is still to come.
Value firstWins(Request& request) {
    const Value wins = request.player->part("league")["firstWins"], open = Value::list();
    for (size_t mode = 1; mode <= records::idsOf(LeagueMode::family).size(); ++mode)
        open.add(wins[std::to_string(mode)].whole() != serverWeek());
    return withData(open);
}

Value fresh() {
    return Value::of({{"firstWins", Value::of()}});
}

void entered(GameServer& server, const Player& player) {
    server.keep<Leagues>().entered(player);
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
                {"activities.getLeagueActivityCompSatus", firstWins, Command::asks},
            },
        .parts = {{"league", fresh}},
        .entered = entered,
    };
}
