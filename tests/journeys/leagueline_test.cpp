// A cup whose places fill while the player's line is gone.
#include "game/league/net_league.h"
#include "game/session/user_info.h"
#include "server/game/leagues.h"
#include "tests/journeys/frail_line.h"
#include "tests/journeys/journey.h"

TEST_CASE("who loses the line as a cup is joined knows all eight who play it") {
    Journey player;
    FrailLine line;
    player.program->app.setWallTime(1800100800); // a Saturday at noon: all cups are open
    player.open("leagueEnroll");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(3);
    line.breakAt(1, 45);
    player.tapIn("lpl_championship", {190, 460});
    REQUIRE(player.awaits("src_leagueList_8to4", 90));
    CHECK(net<Net_league>().getPlayers(8).size() == 8);
    player.wait(2);
    player.shoot("league_joined_without_line");
}
