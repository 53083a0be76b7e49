// The phone-fee contest, by touches.
#include "game/session/user_info.h"
#include "server/game/boards.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
constexpr double missed = 0.03; // the force of a stroke that reaches nothing: three in a row lose the match
// In seconds: 20000 whole days and 0.8 of the next, and 0.8 * 24 is 19.2 hours. The cases below
// shift it by hours to reach other sessions.
constexpr double evening = (20000 + 0.8) * 86400; // 19:12, when all sessions are open
constexpr const char* booth = "13401001";

// A player whose clock stands in the evening from the start. begin() only asks for a match; the
// case itself then waits for btn_phonefee_data, which shows that one runs.
struct Caller : Journey {
    Caller() { program->app.setWallTime(evening); }
    double chips() const { return userInfo().getCurNumByType("chip"); }
    // On the card in the light.
    void begin() {
        REQUIRE(awaits("btn_mainPhonefee_start"));
        // The lobby gets time to come to rest, since the place to tap is worked out from where its
        // cards are now.
        wait(1.5);
        const gameui::UIBase& cards = *find("area_mainPhonefee");
        const Box box = cards.getLocalRect();
        // The middle of the area, moved by 175 along y in its own coordinates, then turned into a
        // screen point. An area from (0, 0) to (400, 600) would be tapped at (200, 475).
        tapAt(cards.getNode()->localToScreen({(box.left + box.right) / 2, (box.top + box.bottom) / 2 + 175}));
    }
    // On the board that runs now.
    double points() const {
        // Read from the server's record under booth and "settle3" joined, here "13401001settle3",
        // so it doesn't depend on what the game shows.
        return kept().part("boards")[std::string(booth) + "settle3"].number();
    }
};
} // namespace

TEST_CASE("the phone-fee contest, from its lobby to the result and its board, with the line lost and the "
          "game killed on the way") {
    Caller player;
    player.open("main");
    player.tap("btn_mainui_notice");
    player.wait(2);
    player.tapIn("lpl_notice_left", {100, 210}); // the third event
    player.wait(1);
    player.shoot("phone_news");
    player.tap("btn_notice_image_go");
    REQUIRE(player.awaits("btn_mainPhonefee_start"));
    player.wait(2);
    player.shoot("phone_ready");
    const double before = player.chips();
    player.begin();
    player.wait(1);
    player.shoot("phone_matching");
    // The search has to survive the cut far enough to be cancelled by hand; the lobby must then be
    // back, ready for a second search.
    player.network->cut(); // while somebody is looked for
    player.wait(2);
    player.tap("btn_matching_cancel");
    REQUIRE(player.awaits("btn_mainPhonefee_start"));
    player.begin();
    REQUIRE(player.awaits("btn_phonefee_data", 30));
    player.wait(8);
    player.shoot("phone_turn");
    player.tap("btn_menuGame_r"); // nobody leaves such a match
    player.tap("btn_menuOption_exit");
    player.wait(1);
    // The exit in the menu must not even ask whether to leave.
    CHECK_FALSE(player.sees("btn_frameIcon_confirm"));
    player.network->cut();
    player.wait(6);
    player.start(); // killed, and found again
    player.enter();
    // Entering leads straight back to the match, not to the lobby: the server still has it
    // running.
    REQUIRE(player.awaits("btn_phonefee_data"));
    REQUIRE(player.playToTheEnd(missed));
    player.wait(6);
    player.shoot("phone_result");
    CHECK(player.chips() == before); // the first two are free
    player.tap("btn_grandPlayer_data");
    player.wait(1);
    player.shoot("phone_points");
    // The sum in the table of points and the one on the result must be the same text.
    CHECK(player.textOf("fnt_phonefee_data_combo_4_1") == player.textOf("fnt_result_phonefee_3"));
    player.tap("btn_phonefee_data_close");
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_mainPhonefee_start"));
    player.wait(2);
    player.shoot("phone_ready_again");
    player.tap("btn_mainPhonefee_info_rank");
    player.wait(2);
    player.shoot("phone_rank");
    player.tap("btn_rankFrame_rule");
    player.wait(1);
    player.shoot("phone_rank_rules");
}

TEST_CASE("a phone-fee match that is won counts once, and the next one begins from its result") {
    Caller player;
    player.open("phoneFeeReady");
    player.loadAhead();
    BarePhone other;
    player.wait(1);
    // The other phone applies first, so somebody is already looking when the player begins, and
    // both meet in one match.
    other.play("play.applyPhonefee", Value::of({{"phonefeeId", booth}}));
    player.begin();
    REQUIRE(player.awaits("btn_phonefee_data", 30));
    player.wait(10);
    // The battle's address is kept too: the second subcase compares it with the last battle to
    // show that no new one was made.
    const Battle& battle = *player.server->keep<Battles>().last(userInfo().getUid());
    player.endIn(battle, other);
    const double points = player.points();
    CHECK(points > 0);
    // The whole case runs anew for each subcase, so each begins with its own match just won, and
    // the check of the points at the end follows both.
    SUBCASE("its end is lost with the line, and so is the search for another one") {
        player.network->cut();
        REQUIRE(player.awaits("btn_resultBg_left", 40));
        player.film("phone_won", 40, 0.15);
        player.shoot("phone_won");
        // The number on the result is the server's own, though the message of the end was lost
        // with the line.
        CHECK(player.textOf("fnt_result_phonefee_3") == format("%'d", {points}));
        player.tap("btn_resultBg_right");
        // Cut right after the next match is asked for. It must still be found, and as it isn't
        // played out, the points stay as they were.
        player.network->cut();
        REQUIRE(player.awaits("btn_phonefee_data", 40));
    }
    SUBCASE("the game is killed, and again during the next search") {
        player.start();
        player.enter();
        // The match is over, so the game comes back to the main lobby and not to the table.
        REQUIRE(player.awaits("btn_mainui_cue"));
        player.open("phoneFeeReady");
        player.begin();
        player.wait(1);
        player.start();
        player.enter();
        REQUIRE(player.awaits("btn_mainui_cue"));
        // Long enough for a search left behind to find somebody. The last battle must still be the
        // old one, so the search ended with the game.
        player.wait(20);
        CHECK(player.server->keep<Battles>().last(userInfo().getUid()) == &battle);
    }
    CHECK(player.points() == points);
}

TEST_CASE("a lobby that is left open goes with the hours and the day") {
    Caller player;
    // 19:12 less 1.2 hours is 18:00, less 60 seconds 17:59: still the session from 14 to 18.
    player.program->app.setWallTime(evening - 1.2 * 3600 - 60); // a minute before six
    player.open("phoneFeeReady");
    // Changed on the server only, so the lobby is opened again to learn of it. With both free
    // matches used, it shows a price.
    player.kept().part("phonefee")["used"].set(booth, 2);
    player.open("phoneFeeReady");
    player.wait(2);
    CHECK(player.textOf("txt_mainPhonefee_info_time") == format("${PHONEFEE_PERIOD}", {14, 18}));
    CHECK(player.sees("area_mainPhonefee_pirce"));
    // Lets the question about free matches fail just as the session changes. The 70 seconds carry
    // the clock past 18:00, so the hours shown must move on although this answer is missing.
    player.server->scripted["phonefee.getPhonefeeFreeInfo"] = failed(errors::tooMuch);
    player.wait(70);
    CHECK(player.textOf("txt_mainPhonefee_info_time") == format("${PHONEFEE_PERIOD}", {18, 22}));
    CHECK(player.sees("area_mainPhonefee_pirce")); // without an answer nothing is free again
    player.server->scripted.clear();
    // The next day, 36000 seconds in, which is 10:00. The lobby is still the one opened before; it
    // must notice the new day by itself and show both free matches again.
    player.program->app.setWallTime(20001 * 86400.0 + 36000);
    player.wait(5);
    player.shoot("phone_next_day");
    CHECK(player.textOf("txt_mainPhonefee_info_time") == format("${PHONEFEE_PERIOD}", {10, 14}));
    CHECK(player.textOf("fnt_mainPhonefee_number_2") == "2/2");
}

TEST_CASE("a lobby that is left open tells who has taken the lead meanwhile") {
    Caller player;
    player.open("phoneFeeReady");
    BarePhone phones[2];
    player.wait(2);
    CHECK(player.textOf("txt_mainPhonefee_info_name") == format("${PHONEFEE_NOBODY}", {}));
    // Both phones apply for the same booth and are matched with each other, while the player only
    // looks on from the lobby.
    for (BarePhone& one : phones) {
        one.plays = false;
        one.play("play.applyPhonefee", Value::of({{"phonefeeId", booth}}));
    }
    player.wait(3);
    REQUIRE(phones[0].match["enemy"]["uid"].text() == phones[1].uid);
    // The one that gives up makes the other the winner, and so the first name on a board that was
    // empty.
    phones[1].ask("play.give_up");
    player.wait(70); // the board holds for a minute
    CHECK(player.textOf("txt_mainPhonefee_info_name") ==
          player.server->players.find(phones[0].uid)->info()["nickname"].text());
}

TEST_CASE("a lobby doesn't press a server that says nothing of when its board changes") {
    Caller player;
    // An answer that succeeds but holds only an empty rank, with no time at which to ask again.
    player.server->scripted["rank.getRankByType"] = Value::of({{"rank", Value::list({})}});
    player.open("phoneFeeReady");
    player.wait(2);
    int asked = 0;
    const Handle listener = netManager().evOnRequest.add(
        [&](const NetManager::Requests&, const std::string& cmd) { asked += cmd == "rank.getRankByType"; });
    // Counting began after the lobby had opened, so its first requests are left out. In a minute
    // it must go on asking, but at most nine times.
    player.wait(60);
    CHECK(asked > 0);
    CHECK(asked < 10);
}

TEST_CASE("before its hours a session says when it opens, and lets nobody in") {
    Caller player;
    // 19:12 less 16 hours is 3:12, well before the first session at 10:00.
    player.program->app.setWallTime(evening - 16 * 3600);
    player.open("phoneFeeReady");
    player.awaits("btn_mainPhonefee_start");
    player.wait(2);
    player.shoot("phone_closed");
    // The whole span of the day is given, from the first session's opening to the last one's
    // close, not a single session as during the hours.
    CHECK(player.textOf("txt_mainPhonefee_info_time_1").find("10:00-22:00") != std::string::npos);
    player.begin();
    CHECK(player.awaits("txt_pushTips_content"));
    player.wait(1);
    player.shoot("phone_refused");
    // After the refusal the player is still in the lobby, with no search under way on the screen.
    CHECK(player.sees("btn_mainPhonefee_start"));
}
