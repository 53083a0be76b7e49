// A cup whose places fill while the player's line is gone.
#include "game/league/net_league.h"
#include "game/session/user_info.h"
#include "server/game/leagues.h"
#include "tests/journeys/frail_line.h"
#include "tests/journeys/journey.h"

// Joins cups by tapping and cuts the player off at different moments: while joining, while
// waiting, as a match ends, and while the server is replaced. The cases look at both sides:
// player.server and player.kept() show what the server holds, which goes on changing meanwhile,
// and sees() and userInfo() show what has reached the player. A break is set before the tap or
// surrender it is meant to meet.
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

TEST_CASE("who loses the line as a cup is joined, and the place with it, waits for no cup") {
    Journey player;
    FrailLine line;
    player.program->app.setWallTime(1800100800);
    player.open("leagueEnroll");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(3);
    line.breakAt(1, 45);
    player.tapIn("lpl_championship", {190, 460});
    player.wait(3);
    // The server did take the player in, so the absence required below is a removal and not a
    // request that got lost.
    REQUIRE(player.server->keep<Leagues>().isIn(userInfo().getUid()));
    player.kept().info().set("chip", 0); // who can't pay makes room for another
    player.wait(60);
    REQUIRE(!player.server->keep<Leagues>().isIn(userInfo().getUid()));
    CHECK(!player.sees("btn_leaguePrepareList_exit"));
}

TEST_CASE("who is without a line from the waiting until the cup is lost sees how it went") {
    Journey player;
    FrailLine line;
    player.program->app.setWallTime(1800100800);
    player.open("leagueEnroll");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1);
    player.tapIn("lpl_championship", {190, 460});
    player.wait(3);
    line.breakAt(1, 60);
    const std::string uid = userInfo().getUid();
    const auto battle = [&] { return player.server->keep<Battles>().last(uid); };
    // Asked again each second, since last(uid) gives nothing until there is a battle; the count
    // ends the wait if none ever begins.
    for (int second = 0; second < 50 && !battle(); ++second) player.wait(1);
    REQUIRE(battle());
    // Gives up on the server directly, so the player's side has no part in it and must learn the
    // result afterwards.
    battle()->room->giveUp(battle()->room->seatOf(uid));
    CHECK(player.awaits("btn_leagueCup_continue", 90));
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
        // With eight places, places 0 to 3 lead to match 4 and places 4 to 7 to match 5. The
        // player's own match is still on, so a place that isn't -1 belongs to the opponent to
        // come.
        const auto [one, other] = league.bracket.match(Bracket::places / 2 + league.placeOf(uid) / 4).places;
        return one != -1 || other != -1;
    };
    while (!isAwaited() && !room.isOver()) player.wait(1);
    REQUIRE(!room.isOver());
    line.breakAt(1, 45);
    // The seats are 0 and 1, so 1 minus the player's seat is the opponent's: the player wins and
    // goes on.
    room.giveUp(1 - room.seatOf(uid));
    player.wait(40);
    REQUIRE(battle() != first);
    REQUIRE(player.awaits("src_leagueList_4to2", 30));
    REQUIRE(player.awaits("cut_powerBar_cue", 30));
    CHECK(!battle()->room->isOver());
}

TEST_CASE("nobody pays for a cup unseen by leaving while the server starts anew") {
    Journey player;
    ServerSettings settings;
    settings.file = "data://players.db";
    player.serve(settings);
    player.program->app.setWallTime(1800100800);
    player.open("main");
    player.wait(10); // until the day's gifts have come
    leaveFor("leagueEnroll");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(3);
    const double before = player.kept().info()["chip"].number();
    const Point back = player.middle(*player.find("btn_titleGeneral_back"));
    player.network->weather.delay = 0.2;
    player.tapIn("lpl_championship", {190, 460});
    // Shorter than the delay of 0.2, so the server is replaced while the join is still under way.
    player.watch(0.1);
    player.serve(settings);
    const auto awaitLine = [&](bool isThere) {
        while (netManager().isConnected() != isThere) player.watch(0.01);
    };
    // The loss has to be seen first: until then the old line counts as connected, and
    // awaitLine(true) would return at once.
    awaitLine(false);
    SUBCASE("taken elsewhere meanwhile") {
        leaveFor("main");
    }
    SUBCASE("taken elsewhere as the line is back") {
        awaitLine(true);
        leaveFor("main");
    }
    SUBCASE("by a tap") {
        awaitLine(true);
        player.tapAt(back);
    }
    player.wait(40);
    const bool isInCup = !player.sees("btn_mainui_ball_01");
    // Both outcomes are allowed, but the purse must fit the page: 500 less in the cup, unchanged
    // in the lobby.
    CHECK(player.kept().info()["chip"].number() == before - (isInCup ? 500 : 0));
    CHECK(userInfo().getCurNumByType("chip") == player.kept().info()["chip"].number());
}
