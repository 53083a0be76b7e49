// Who is best.
#include "server/game/boards.h"

namespace {

// Answers the rank commands from the Boards the server keeps. One template returns the places of a
// board that `start` and `count` ask for, the other the asking player's own place, and the board's
// id is a template argument, so both serve every board.
template <const char* id> Value places(Request& request) {
    return request.server.keep<Boards>().places(id, request.args["start"].whole(1),
                                                request.args["count"].whole(30));
}
template <const char* id> Value own(Request& request) {
    return Value::of({{"rankData", request.server.keep<Boards>().placeOf(id, *request.player)}});
}

// From the first login on: who comes finds the prizes that are due.
void entered(GameServer& server, const Player&) {
    // The result is dropped: the call has the server keep Boards from a login on, before any rank
    // command.
    server.keep<Boards>();
}

// Named arrays, because a string literal can't be a template argument.
constexpr char day[] = "19301001", week[] = "19301002", month[] = "19301003", holders[] = "19301004",
               winnings[] = "19301005";

} // namespace

// A further board needs its id above and two lines here, with the same id in both.
Feature featureOf_rank() {
    return {
        .commands =
            {
                {"rank.getGrandDailyRank", places<day>, Command::asks},
                {"rank.getGrandWeeklyRank", places<week>, Command::asks},
                {"rank.getGrandMonthlyRank", places<month>, Command::asks},
                {"rank.getCoinRank", places<holders>, Command::asks},
                {"rank.getGrandChipRank", places<winnings>, Command::asks},
                {"rank.getUserGrandDailyRank", own<day>, Command::asks},
                {"rank.getUserGrandWeeklyRank", own<week>, Command::asks},
                {"rank.getUserGrandMonthlyRank", own<month>, Command::asks},
                {"rank.getUserCoinRank", own<holders>, Command::asks},
                {"rank.getUserGrandChipRank", own<winnings>, Command::asks},
            },
        .entered = entered,
    };
}
