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

TEST_CASE("who loses the line as a cup's match ends plays the next one, which has begun meanwhile") {
    Journey player;
    FrailLine line;
    player.program->app.setWallTime(1800100800);
    player.open("leagueEnroll");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1);
    player.tapIn("lpl_championship", {190, 460});
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(10);
    const std::string uid = userInfo().getUid();
    const auto battle = [&] { return player.server->keep<Battles>().last(uid); };
    const Battle* const first = battle();
    Room& room = *first->room;
    // Until the next opponent is known.
    const auto isAwaited = [&] {
        const League league(player.kept().part("league")["now"]);
        const auto [one, other] = league.bracket.match(Bracket::places / 2 + league.placeOf(uid) / 4).places;
        return one != -1 || other != -1;
    };
    while (!isAwaited() && !room.isOver()) player.wait(1);
    REQUIRE(!room.isOver());
    line.breakAt(1, 45);
    room.giveUp(1 - room.seatOf(uid));
    player.wait(40);
    REQUIRE(battle() != first);
    REQUIRE(player.awaits("src_leagueList_4to2", 30));
    REQUIRE(player.awaits("cut_powerBar_cue", 30));
    CHECK(!battle()->room->isOver());
}
