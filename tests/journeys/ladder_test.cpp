// The ladder, by touches.
#include "../server/game/bare_phone.h"
#include "game/session/user_info.h"
#include "journey.h"

namespace {
constexpr double tooSoft = 0.03; // the force of a stroke that reaches nothing: playing on like that loses

struct Climber : Journey {
    Value place() const { return server->players.find(userInfo().getUid())->part("ladder"); }
    int stars() const { return place()["starNum"].whole(); }
    // Past what the first visit tells.
    void visit() {
        open("ladderReady");
        REQUIRE(awaits("btn_readyStart_start"));
        wait(6);
    }
    // Until the own cards are on the table.
    void begin() {
        tap("btn_readyStart_start");
        REQUIRE(awaits("cut_powerBar_cue", 40));
        wait(6);
    }
};
} // namespace

TEST_CASE("a ranked match, from the staircase to the result and back, with the line lost on the way") {
    Climber player;
    player.visit();
    player.shoot("ladder_ready");
    const int before = player.stars();
    player.tap("btn_readyStart_start");
    player.wait(1.5);
    player.shoot("ladder_matching");
    player.network->cut();
    player.wait(3);
    player.tap("btn_matching_cancel");
    player.wait(2);
    player.shoot("ladder_again");
    CHECK(player.stars() == before);

    BarePhone other(0.1);
    player.wait(1);
    other.play("play.applyLadder", Value::of());
    player.begin();
    player.shoot("ladder_table");
    player.network->cut();
    player.wait(5);
    SUBCASE("won, since the other one gives up") {
        // An hour's work on the table isn't needed: somebody has potted enough for it to count.
        player.server->keep<Battles>().last(userInfo().getUid())->counts = true;
        other.ask("play.give_up");
        REQUIRE(player.awaits("btn_resultBg_left", 30));
        player.wait(2);
        player.shoot("ladder_won_1");
        player.wait(4);
        player.shoot("ladder_won");
        CHECK(player.stars() == before + 1);
    }
    SUBCASE("lost") {
        REQUIRE(player.playToTheEnd(tooSoft));
        player.wait(6);
        player.shoot("ladder_lost");
        CHECK(player.stars() == before - 1);
    }
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_readyStart_start"));
    player.wait(2);
    player.shoot("ladder_back");
    player.tap("btn_mainLadder_rank");
    player.wait(2);
    player.shoot("ladder_rank");
    player.tap("btn_rankFrameLadder_main_close");
    player.wait(1);
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("who closes the game during a ranked match leaves it to the computer, and its end counts") {
    Climber player;
    player.visit();
    const Value before = player.place().clone();
    player.begin();
    player.game = nullptr;
    player.wait(1500);
    player.open("ladderReady");
    REQUIRE(player.awaits("btn_readyStart_start", 20));
    const Value now = player.place();
    CHECK(now["winNum"].whole() + now["loseNum"].whole() ==
          before["winNum"].whole() + before["loseNum"].whole() + 1);
}

TEST_CASE("a season's end brings its chest, once") {
    Climber player;
    player.program->app.setWallTime(20000.0 * 86400);
    player.visit();
    const Value before = player.place().clone();
    player.game = nullptr;
    player.program->app.setWallTime(20040.0 * 86400);
    player.open("ladderReady");
    REQUIRE(player.awaits("btn_gameFrame_contiune", 30));
    player.wait(1);
    player.shoot("ladder_season_1");
    player.tap("btn_gameFrame_contiune");
    player.wait(2);
    player.shoot("ladder_season_2");
    player.tap("btn_ladderReward_2_get");
    player.wait(9);
    player.shoot("ladder_season_prizes");
    player.tap("btn_frameTreasure");
    player.wait(3);
    player.shoot("ladder_season_3");
    player.tap("btn_gameFrame_contiune");
    player.wait(1);
    player.shoot("ladder_season_4");
    player.tap("btn_gameFrame_contiune");
    player.wait(2);
    player.shoot("ladder_season_after");
    CHECK(player.stars() == before["starNum"].whole() * 3 / 4);
    CHECK_FALSE(player.sees("btn_gameFrame_contiune"));
}
