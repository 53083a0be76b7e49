// The league by touches: from the lobby to the eight places, through the bracket and its matches, to the cup.
#include "../server/game/bare_phone.h"
#include "game/frame/by_key.h"
#include "game/session/user_info.h"
#include "journey.h"
#include "server/game/leagues.h"

namespace {
constexpr double noon = 1'800'100'800; // all cups are open

struct Contender : Journey {
    Contender() { app().setWallTime(noon); }

    double chips() const { return userInfo().getCurNumByType("chip"); }
    double chipsOfServer() const {
        return server->players.find(userInfo().getUid())->info()["chip"].number();
    }
    Room* room() {
        Battle* battle = server->keep<Battles>().last(userInfo().getUid());
        return battle && !battle->room->isOver() ? battle->room.get() : nullptr;
    }
    // Ends the match that is played for or against the player.
    void decide(bool isWon) {
        REQUIRE(room());
        const int own = room()->seatOf(userInfo().getUid());
        room()->giveUp(isWon ? 1 - own : own);
    }
};
} // namespace

TEST_CASE("a league is won: eight come, three matches, one cup") {
    Contender player;
    player.open("main");
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(1);
    leaveFor("leagueEnroll");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1.5);
    player.shoot("league_cups");
    const double before = player.chips();
    player.tapIn("lpl_championship", {190, 460});
    player.wait(3);
    player.shoot("league_waiting");
    REQUIRE(player.awaits("src_leagueList_8to4", 30));
    CHECK(player.chips() == before - 500);
    CHECK(player.chips() == player.chipsOfServer());
    player.wait(3.5);
    player.shoot("league_bracket_8");
    for (const int round : {8, 4, 2}) {
        CAPTURE(round);
        REQUIRE(player.awaits("txt_titleEnemy_name", 900));
        player.wait(round == 8 ? 1.2 : 0.5);
        player.shoot("league_match_" + std::to_string(round));
        player.wait(12);
        player.shoot("league_turn_" + std::to_string(round));
        player.decide(true);
        REQUIRE(player.awaits("txt_resultBg_mid", 20));
        player.wait(2.5);
        player.shoot("league_result_" + std::to_string(round));
        player.wait(8);
        player.shoot("league_after_" + std::to_string(round));
    }
    REQUIRE(player.awaits("btn_leagueCup_continue"));
    player.wait(4);
    player.shoot("league_cup");
    CHECK(player.chips() == player.chipsOfServer());
    CHECK(player.chips() >= before - 500 + 4000);
    player.tap("btn_leagueCup_continue");
    CHECK(player.awaits("btn_championship_entrance"));
    player.wait(1);
    player.shoot("league_cups_after");
}
