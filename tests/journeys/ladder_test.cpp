// The ladder, by touches.
#include "game/session/user_info.h"
#include "server/game/ladder.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
constexpr double tooSoft = 0.03; // the force of a stroke that reaches nothing: playing on like that loses

// place() hands out the server's own record, not a copy: what is written through it moves the
// player on the ladder, and a test that needs the earlier state has to clone() it.
struct Climber : Journey {
    Value place() const { return kept().part("ladder"); }
    int stars() const { return place()["starNum"].whole(); }
    // Past what the first visit tells.
    void visit() {
        // Opening the scene again also makes the phone read a place that a test has just written
        // on the server.
        open("ladderReady");
        REQUIRE(awaits("btn_readyStart_start"));
        wait(6);
    }
    // Others, from the top down.
    void fillRanks(int count) {
        // Each one stands six below the one before: 70, 64, 58 and so on. The twelfth gets 70 - 66
        // = 4, and from the thirteenth on the lower bound of 1 holds.
        for (int i = 0; i < count; ++i) {
            const Value ladder = server->players.create(true).part("ladder");
            LadderPlace::with(std::max(1, 70 - 6 * i)).write(ladder);
        }
        server->players.save();
        wait(61); // until the next order
    }
    // Until the own cards are on the table.
    void begin() {
        tap("btn_readyStart_start");
        film("ladder_search", 45, 0.1);
        REQUIRE(awaits("cut_powerBar_cue", 40));
        wait(6);
    }
};
} // namespace

TEST_CASE("a ranked match, from the staircase to the result and back, with the line lost on the way") {
    Climber player;
    player.visit();
    // The next star, or the next loss, leads to another level.
    bool wins = false;
    SUBCASE("won, since the other one gives up") {
        wins = true;
    }
    // It is empty on purpose: doctest runs the case a second time for it, with wins still false.
    SUBCASE("lost") {}
    // The place lies at the edge of level 8, so that a single star crosses it. A win leads to
    // level 7 and a loss to level 9: the smaller number stands higher.
    LadderPlace{8, wins ? 4 : 0, wins ? 27 : 23}.write(player.place());
    player.visit();
    player.shoot("ladder_ready");
    const Point chest = Climber::middle(*player.find("btn_mainLadder_ladderReward"));
    // The tip lasts as long as the finger stays down, so the touch is sent in two halves and the
    // picture is taken between them.
    player.touch(SDL_FINGERDOWN, chest);
    player.wait(0.5);
    player.shoot("ladder_chest_tip");
    CHECK(player.sees("s9_itemTips_bg"));
    player.touch(SDL_FINGERUP, chest);
    player.wait(0.5);
    CHECK_FALSE(player.sees("s9_itemTips_bg"));
    player.tap("btn_readyStart_info");
    player.wait(1);
    player.shoot("ladder_rules");
    player.tap("btn_pop_main_close");
    player.wait(1);
    const int before = player.stars();
    player.tap("btn_readyStart_start");
    player.film("ladder_spin", 12, 0.08);
    player.shoot("ladder_matching");
    // The line breaks during the search, and calling it off must work all the same, without
    // costing a star.
    player.network->cut();
    player.wait(2); // the computer comes after five seconds
    player.tap("btn_matching_cancel");
    player.film("ladder_cancel", 20, 0.1);
    player.shoot("ladder_again");
    CHECK(player.stars() == before);

    BarePhone other(0.1);
    player.wait(1);
    // The other phone applies first and waits, so the player's search finds it before the computer
    // is called in.
    other.play("play.applyLadder", Value::of());
    player.begin();
    player.shoot("ladder_table");
    // The match goes on without the player's line for a while; both ways to its end have to work
    // after that.
    player.network->cut();
    player.wait(5);
    if (wins) {
        other.ask("play.give_up");
        REQUIRE(player.awaits("btn_resultBg_left", 30));
        player.film("ladder_won", 40, 0.15);
        player.shoot("ladder_won");
        CHECK(player.stars() == before + 1);
        CHECK(player.place()["lv"].whole() == 7);
    } else {
        // Strokes this weak reach nothing, so playing on with them to the end loses the match.
        REQUIRE(player.playToTheEnd(tooSoft));
        player.film("ladder_lost", 40, 0.15);
        player.shoot("ladder_lost");
        CHECK(player.stars() == before - 1);
        CHECK(player.place()["lv"].whole() == 9);
    }
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_readyStart_start"));
    player.wait(2);
    player.shoot("ladder_back");
    player.fillRanks(12);
    player.tap("btn_mainLadder_rank");
    player.wait(2);
    player.shoot("ladder_rank");
    player.tap("btn_rankFrameLadder_main_close");
    player.wait(1);
    player.tap("btn_readyStart_rank");
    player.wait(1);
    // 3.5 * 80 = 280 is the middle of the fourth row, where rows are 80 high.
    player.tapIn("ver_rankFrame_l", {90, 3.5 * 80}); // who has the most chips
    player.wait(2);
    player.shoot("ladder_all_ranks");
    player.tap("btn_pop_main_close");
    player.wait(1);
    player.tap("btn_titleGeneral_back");
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.tap("btn_mainui_notice");
    player.wait(2);
    player.tapIn("lpl_notice_left", {100, 126}); // the second event
    player.wait(1);
    player.shoot("ladder_news");
    player.tap("btn_notice_image_go");
    CHECK(player.awaits("btn_readyStart_start"));
}

TEST_CASE("who closes the game during a ranked match leaves it to the computer, and its end counts") {
    Climber player;
    player.visit();
    // The record itself changes with the match, so the counts from before have to be copied.
    const Value before = player.place().clone();
    player.begin();
    // The phone's game is gone but the server stays, and the 1500 seconds that follow give it time
    // to finish the match alone.
    player.game = nullptr;
    player.wait(1500);
    player.open("ladderReady");
    REQUIRE(player.awaits("btn_readyStart_start", 20));
    const Value now = player.place();
    // Who wins without the player isn't settled here, so wins and losses are added up: the sum
    // must have grown by exactly one.
    CHECK(now["winNum"].whole() + now["loseNum"].whole() ==
          before["winNum"].whole() + before["loseNum"].whole() + 1);
}

TEST_CASE("a ranked match counts once, wherever it is left") {
    Climber player;
    player.visit();
    const int before = player.stars();
    BarePhone other(0.1);
    player.wait(1);
    other.play("play.applyLadder", Value::of());
    player.begin();
    // The battle is fetched once and kept. The subcases restart the phone but not the server, and
    // the last check compares this address with that of the player's latest match.
    const Battle& battle = *player.server->keep<Battles>().last(userInfo().getUid());
    SUBCASE("given up") {
        player.tap("btn_menuGame_r");
        player.tap("btn_menuOption_exit");
        player.wait(1);
        player.shoot("ladder_give_up");
        player.tap("btn_frameIcon_confirm");
        REQUIRE(player.awaits("btn_readyStart_start"));
        player.wait(10); // until the other one's balls rest
        CHECK(other.result.text() == "win");
        CHECK(player.stars() == before - 1);
    }
    SUBCASE("won while the player is asked whether to give it up") {
        player.tap("btn_menuGame_r");
        player.tap("btn_menuOption_exit");
        REQUIRE(player.awaits("btn_frameIcon_confirm"));
        // The match ends while the question is open. The question has to go by itself, since
        // giving up has lost its sense, and make way for the result.
        player.endIn(battle, other);
        player.wait(1);
        CHECK_FALSE(player.sees("btn_frameIcon_confirm"));
        REQUIRE(player.awaits("btn_resultBg_left", 40));
        CHECK(player.stars() == before + 1);
    }
    SUBCASE("its end is lost with the line") {
        player.endIn(battle, other);
        // The line is cut right after the end, and again as the result is left, so both the result
        // and the way back have to survive a new connection.
        player.network->cut();
        REQUIRE(player.awaits("btn_resultBg_left", 40));
        player.wait(5);
        player.network->cut();
        player.tap("btn_resultBg_left");
        REQUIRE(player.awaits("btn_readyStart_start", 20));
        CHECK(player.stars() == before + 1);
    }
    SUBCASE("the game is killed in its midst, and started again") {
        other.plays = false; // its turns run out
        // The server still holds the match, so entering again must lead to the table and not to
        // the stairs.
        player.start();
        player.enter();
        REQUIRE(player.awaits("cut_powerBar_cue", 40));
        player.wait(4);
        player.shoot("ladder_again");
        // The player strikes there, not the house.
        const int own = battle.room->seatOf(userInfo().getUid());
        // For at most 60 seconds it strikes whenever it is the player's turn and the bar shows,
        // until the server has counted an own stroke.
        for (int second = 0; second < 60 && battle.room->ownStrokes(own) == 0; ++second) {
            player.wait(1);
            if (player.isOnTurn() && player.sees("cut_powerBar_cue")) player.pull(tooSoft);
        }
        CHECK(battle.room->ownStrokes(own) == 1);
        player.endIn(battle, other);
        REQUIRE(player.awaits("btn_resultBg_left", 40));
        player.wait(5);
        player.shoot("ladder_again_result");
        player.tap("btn_resultBg_left");
        REQUIRE(player.awaits("btn_readyStart_start", 20));
        CHECK(player.stars() == before + 1);
    }
    SUBCASE("the game is killed before its end is heard") {
        // The phone is started anew before it can show the result. The star must be there although
        // the result was never looked at.
        player.endIn(battle, other);
        player.open("ladderReady");
        REQUIRE(player.awaits("btn_readyStart_start", 20));
        CHECK(player.stars() == before + 1);
    }
    // This holds for all the ways above. The wait gives a second match time to begin, and if one
    // had, last() would lead to another battle.
    player.wait(20);
    CHECK(battle.room->isOver());
    CHECK(player.server->keep<Battles>().last(userInfo().getUid()) == &battle);
}

TEST_CASE("whatever is open when an opponent is found leads nowhere else") {
    Climber player;
    player.visit();
    player.tap("btn_readyStart_start");
    openDialog("Dialog_friend");
    player.tap("btn_friend_wechat");
    REQUIRE(player.awaits("btn_wechatPK_crate"));
    player.wait(0.5);
    const auto isFound = [&] { return player.server->keep<Battles>().last(userInfo().getUid()) != nullptr; };
    while (!isFound()) player.wait(0.05);
    // The opponent has been found but the table is not yet open, and that is the moment in which
    // the buttons are touched.
    player.wait(0.3);
    // A button that is already gone is passed over; one that is still there is tapped, and must
    // not lead away from the match.
    for (const char* elsewhere : {"btn_wechatPK_crate", "btn_titleGeneral_back"})
        if (const auto* button = player.find(elsewhere)) player.tapAt(Journey::middle(*button));
    player.shoot("ladder_found");
    player.wait(15);
    CHECK(player.server->session(userInfo().getUid()).presence["type"].text() == "ladderGame");
}

TEST_CASE("nobody is found for who has closed the game during the search") {
    Climber player;
    player.visit();
    player.tap("btn_readyStart_start");
    // One second is less than the five after which the computer comes, so the search is still open
    // when the game starts anew. The 20 seconds afterwards would be enough for a match to come of
    // it.
    player.wait(1);
    player.open("ladderReady");
    player.wait(20);
    CHECK_FALSE(player.server->keep<Battles>().last(userInfo().getUid()));
}

TEST_CASE("who reaches the top is given a cue, once, and has a rank in place of stars") {
    Climber player;
    player.visit();
    const auto cues = [&] { return player.kept().part("cues").size(); };
    const int before = cues();
    // Four stars above the crown, written on the server; the next visit is the first on which the
    // phone learns of it.
    LadderPlace::with(LadderPlace::crown + 4).write(player.place());
    const Value seen = player.kept().info()["guide"];
    // The marks are taken from the server's record, so that the greeting is shown on the next
    // visit.
    for (const char* guide : {"17104001", "17104011"}) seen.set(guide, nullptr);
    player.open("ladderReady");
    player.film("ladder_greeting", 20, 0.1);
    REQUIRE(player.awaits("btn_getCueFX_BG"));
    player.wait(3);
    player.shoot("ladder_cue");
    player.tap("btn_getCueFX_BG");
    player.wait(3);
    player.shoot("ladder_top");
    CHECK(cues() == before + 1);
    CHECK(player.textOf("fnt_ladder_rank") == "1");
    // Coming a second time must not bring the cue again.
    player.visit();
    CHECK_FALSE(player.sees("btn_getCueFX_BG"));

    player.begin(); // nobody stands as high: the computer comes
    Room& room = *player.server->keep<Battles>().last(userInfo().getUid())->room;
    room.giveUp(1 - room.seatOf(userInfo().getUid()));
    REQUIRE(player.awaits("btn_resultBg_left", 30));
    player.wait(5);
    player.shoot("ladder_top_won");
    CHECK_FALSE(player.sees("btn_resultBg_right")); // who climbs looks at the stairs first
    // The stars are still counted beneath the rank: crown + 4 becomes crown + 5.
    CHECK(player.stars() == LadderPlace::crown + 5);
}

TEST_CASE("a season's end brings its chest, once") {
    Climber player;
    // The clock is set before the first visit, so that the place belongs to a season around this
    // day. Forty days later that season is over.
    player.program->app.setWallTime(20000.0 * 86400);
    player.visit();
    // It is cloned because the season's end changes the record itself, and the last check needs
    // the stars from before.
    const Value before = player.place().clone();
    SUBCASE("for who comes back") {
        player.game = nullptr;
        player.program->app.setWallTime(20040.0 * 86400);
        player.open("ladderReady");
    }
    SUBCASE("for who stands on the stairs at midnight") {
        // The board is left open as the clock jumps, and at the end it must be gone.
        player.tap("btn_mainLadder_rank");
        player.wait(1);
        player.program->app.setWallTime(20040.0 * 86400);
    }
    REQUIRE(player.awaits("btn_gameFrame_contiune", 30));
    player.film("ladder_season_in", 10, 0.1);
    player.shoot("ladder_season_1");
    player.tap("btn_gameFrame_contiune");
    player.wait(2);
    player.shoot("ladder_season_2");
    player.tap("btn_ladderReward_2_get");
    player.film("ladder_chest", 45, 0.2);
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
    // Three quarters of the stars remain, rounded down by whole division: 10 would become 30 / 4 =
    // 7.
    CHECK(player.stars() == before["starNum"].whole() * 3 / 4);
    CHECK_FALSE(player.sees("btn_gameFrame_contiune"));
    CHECK_FALSE(player.sees("btn_rankFrameLadder_main_close")); // last season's board
}
