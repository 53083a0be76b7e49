// The league by touches: from the lobby to the eight places, through the bracket and its matches, to the cup.
#include "game/frame/by_key.h"
#include "game/session/user_info.h"
#include "server/game/clock.h"
#include "server/game/leagues.h"
#include "tests/journeys/events.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

#include <ctime>

namespace {
// A Saturday at noon, wherever this runs: all cups are open.
double noon() {
    std::tm moment{};
    // tm_year counts from 1900 and tm_mon stays 0, so this is 16 January 2027. mktime reads it as
    // local time, and an isdst of -1 lets it find out about summer time itself; so it is noon in
    // whatever zone the test runs.
    moment.tm_year = 127, moment.tm_mday = 16, moment.tm_hour = 12, moment.tm_isdst = -1;
    return static_cast<double>(std::mktime(&moment));
}

// Sees the same player from both ends: userInfo() is what the game believes, kept() and room() are
// what the server holds. The wall time is set in the constructor, before a test opens anything.
struct Contender : Journey {
    Contender() { app().setWallTime(noon()); }

    double chips() const { return userInfo().getCurNumByType("chip"); }
    double chipsOfServer() const { return kept().info()["chip"].number(); }
    // The battle owns the room, the pointer is only borrowed. It is null without a battle and also
    // once the match is over, so ask again after each wait instead of keeping it.
    Room* room() {
        Battle* battle = server->keep<Battles>().last(userInfo().getUid());
        return battle && !battle->room->isOver() ? battle->room.get() : nullptr;
    }
    // Needs the list of cups to be on its way already. It returns only when the bracket of eight
    // is up, by which time the fee of 500 has been taken.
    void enrol() {
        REQUIRE(awaits("btn_championship_entrance"));
        wait(1);
        tapIn("lpl_championship", {190, 460});
        REQUIRE(awaits("src_leagueList_8to4", 30));
    }
    // Whatever is looked at is drawn in few calls.
    void shoot(const std::string& name) {
        Journey::shoot(name);
        program->host.step(0);
        // Names the picture in the message should the limit below be exceeded.
        CAPTURE(name);
        CHECK(display().canvas.statistics().calls <= 40);
    }
    // So that the league counts as played.
    void strikeSome() {
        // There must be a match already: the room is used here without a check.
        const int own = room()->seatOf(userInfo().getUid());
        // Three own strokes at least, no less than half of all that are counted for this seat, and
        // one by the opponent. With 3 of 7 it is not enough (6 < 7), with 4 of 7 it is (8 >= 7).
        const auto isPlayed = [&] {
            const int strokes = room()->ownStrokes(own), all = room()->referee().figures(own).strokes;
            return strokes >= 3 && 2 * strokes >= all && room()->referee().figures(1 - own).strokes > 0;
        };
        // The room is asked for before isPlayed(), which would otherwise reach through a null
        // pointer when the match ends early.
        for (int second = 0; second < 300 && room() && !isPlayed(); ++second) {
            wait(1);
            // The match may have ended during the wait, so the room is checked once more.
            if (room() && isOnTurn() && sees("cut_powerBar_cue")) pull(0.5);
        }
        wait(5);
    }
    // Ends the match that is played for or against the player.
    void decide(bool isWon) {
        REQUIRE(room());
        const int own = room()->seatOf(userInfo().getUid());
        // Seats are 0 and 1, and the loser is the one who gives up. If the player sits at 1, a win
        // makes seat 0 give up and a defeat seat 1.
        room()->giveUp(isWon ? 1 - own : own);
    }
};
} // namespace

TEST_CASE("a league is won: eight come, three matches, one cup") {
    Contender player;
    player.open("main");
    player.loadAhead();
    player.complaints->announced = {
        "late: res://ani/asset/game/spi/grand_game_01.png"}; // the cup, between matches
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(1);
    // Must exist before the tap, since the events checked below are told on the way to the cups.
    Events events;
    player.tap("btn_mainui_ball_05");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1.5);
    CHECK(events.told == "1306 1311 ");
    player.shoot("league_cups");
    // Taken before entering, so that fee and prize can both be measured against it.
    const double before = player.chips();
    player.tapIn("lpl_championship", {190, 460});
    player.wait(3);
    player.shoot("league_waiting");
    REQUIRE(player.awaits("src_leagueList_8to4", 30));
    CHECK(player.chips() == before - 500);
    CHECK(player.chips() == player.chipsOfServer());
    // Taps the same place again every half second, for ten seconds at most; an empty place opens
    // no card.
    for (int i = 0; i < 20 && !player.sees("btn_role"); ++i) { // until somebody sits there
        player.tapIn("src_leagueList_8to4", {85, 90});
        player.wait(0.5);
    }
    player.shoot("league_card");
    CHECK(player.sees("btn_role"));
    closeDialog("Dialog_enemyInfo");
    for (int moment = 0; moment < 28; ++moment) { // while the places fill
        player.wait(0.125);
        // Counting from 10 keeps the numbers at two digits, 10 to 37, so that the pictures sort in
        // the order of time.
        player.shoot("league_fills_" + std::to_string(10 + moment));
    }
    player.shoot("league_bracket_8");
    // The round is the number of players still in: eight, then four, then two in the final.
    for (const int round : {8, 4, 2}) {
        CAPTURE(round);
        // The wait is long because the next opponent has to come out of another match first.
        REQUIRE(player.awaits("txt_titleEnemy_name", 900));
        player.wait(round == 8 ? 1.2 : 0.5);
        player.shoot("league_match_" + std::to_string(round));
        player.wait(12);
        player.shoot("league_turn_" + std::to_string(round));
        // Strokes in the first match are enough for the whole league; the later ones are decided
        // without any.
        if (round == 8) player.strikeSome();
        // Taken before the decision: afterwards player.room() gives null for the finished match,
        // but the room is still needed to let the opponent leave.
        Room& room = *player.room();
        player.decide(true);
        REQUIRE(player.awaits("txt_resultBg_mid", 20));
        room.leave(1 - room.seatOf(userInfo().getUid()));
        player.wait(2.5);
        player.shoot("league_result_" + std::to_string(round));
        CHECK(!player.sees("txt_reslutClubContinue_exit")); // nobody says good night
        player.wait(8);
        player.shoot("league_after_" + std::to_string(round));
    }
    REQUIRE(player.awaits("btn_leagueCup_continue"));
    player.wait(4);
    player.shoot("league_cup");
    CHECK(player.chips() == player.chipsOfServer());
    // A lower bound, not an equation, since fine shots bring chips as well. Whoever came with
    // 10000 must have 13500 at least.
    CHECK(player.chips() >= before - 500 + 4000);
    player.tap("btn_leagueCup_continue");
    CHECK(player.awaits("btn_championship_entrance"));
    player.wait(1);
    player.shoot("league_cups_after");
}

TEST_CASE("who loses the semi-final sees how far it was, and against whom; lines may break on the way") {
    Contender player;
    player.open("leagueEnroll");
    const double before = player.chips();
    player.enrol();
    player.tap("btn_titleGeneral_back");
    player.wait(0.5);
    player.shoot("league_quit");
    // This declines the question whether to quit, so the player stays in the league and the match
    // below still comes.
    player.tap("btn_frameIcon_exit");
    // The weather is left alone, so only the present connection is lost and a new one can be made
    // at once.
    player.network->cut(); // about when the match begins
    REQUIRE(player.awaits("txt_titleEnemy_name", 60));
    player.wait(14);
    player.network->cut();
    player.wait(2);
    player.decide(true);
    REQUIRE(player.awaits("src_leagueList_4to2", 30));
    player.wait(2);
    // A place that nobody has yet leads to the table where its player is found.
    player.tapIn("src_leagueList_4to2", {468 + 88, 140});
    if (player.awaits("txt_role_playername", 1)) { // the player's own
        closeDialog("Dialog_enemyInfo");
        player.wait(1);
        player.tapIn("src_leagueList_4to2", {88, 140});
    }
    for (int moment = 10; moment < 26; ++moment) {
        player.wait(0.15);
        player.shoot("league_who_comes_" + std::to_string(moment));
    }
    player.tap("btn_leagueHistory");
    player.wait(1.5);
    player.shoot("league_history_1");
    player.tap("btn_leagueHistory_close");
    player.network->cut();
    REQUIRE(player.awaits("txt_titleEnemy_name", 900));
    player.wait(12);
    // The defeat arrives 0.2 seconds after this tap, while the game is still busy with it.
    player.tap("btn_titleBg_league");
    player.wait(0.2);
    player.decide(false);
    player.wait(4);
    player.network->cut();
    player.wait(2);
    player.shoot("league_result_lost");
    REQUIRE(player.awaits("btn_leagueCup_continue", 20));
    player.wait(3);
    player.shoot("league_lost");
    player.tap("btn_leagueHistory");
    player.wait(1.5);
    player.shoot("league_history_2");
    player.tap("btn_leagueHistory_close");
    // An exact figure: the lost semi-final brings nothing, and no stroke was made that could have
    // earned chips.
    CHECK(player.chips() == before - 500);
    CHECK(player.chips() == player.chipsOfServer());
    player.tap("btn_leagueCup_continue");
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("until eight have come a place is given up for nothing; then who quits is out") {
    Contender player;
    player.open("leagueEnroll");
    const double before = player.chips();
    // Reads the server's record anew at each call, so the same lambda shows the league first as a
    // table and later as nothing.
    const auto league = [&] { return player.kept().part("league")["now"]; };
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1);
    player.tapIn("lpl_championship", {190, 460});
    player.tap("btn_leaguePrepareList_exit");
    player.wait(1.5);
    player.shoot("league_cancelled");
    CHECK(!player.sees("btn_leaguePrepareList_exit"));
    // As long as enrol() allows for the eight to come: had the place not been given up, the fee
    // would be gone by now.
    player.wait(30);
    CHECK(player.chipsOfServer() == before);

    player.enrol();
    CHECK(league().isTable());
    player.tap("btn_titleGeneral_back");
    player.tap("btn_frameIcon_confirm");
    REQUIRE(player.awaits("btn_championship_entrance"));
    CHECK(league().isNothing());

    // Whoever gives a match up has learnt nothing from it.
    player.enrol();
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(9);
    // Remembered before giving up, to be compared with both the game's and the server's figure
    // afterwards.
    const Value exp = userInfo().get("exp");
    player.tap("btn_menuGame_r");
    player.tap("btn_menuOption_exit");
    player.tap("btn_frameIcon_confirm");
    REQUIRE(player.awaits("btn_leagueCup_continue"));
    CHECK(userInfo().get("exp") == exp);
    CHECK(player.kept().info()["exp"] == exp);
    player.tap("btn_leagueCup_continue");
    // Two leagues were entered and left, at 500 each; the place given up before them cost nothing.
    CHECK(player.chips() == before - 1000);
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("whoever starts the game anew finds the league where it stands by then, or its cup") {
    Contender player;
    player.open("leagueEnroll");
    const double before = player.chips();
    // Kept apart because the final is decided below while no game is there to be asked through
    // userInfo().
    const std::string uid = userInfo().getUid();
    player.enrol();
    const auto close = [&](double seconds) {
        // Only the game goes; the server lives on, and the wait lets its time pass.
        player.game = nullptr;
        player.wait(seconds);
    };
    const auto comeBack = [&] {
        player.start();
        player.enter();
    };
    // The house may lose with any stroke but the break: no match is left to it for long.
    close(30); // the first match begins meanwhile
    comeBack();
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(3);
    player.shoot("league_again_at_table");
    player.decide(true);
    REQUIRE(player.awaits("src_leagueList_4to2", 60));
    REQUIRE(player.awaits("cut_powerBar_cue", 900));
    player.wait(3);
    // A short absence in the middle of a match, unlike the first one, during which the match
    // began.
    close(1);
    comeBack();
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(3);
    player.decide(true);
    REQUIRE(player.awaits("src_leagueList_2to1", 60));
    REQUIRE(player.awaits("cut_powerBar_cue", 900));
    player.kept().part("league")["now"].set("strokes", 20); // as if the player had played them
    // Looked up while the game is still there; decide() and room() both ask userInfo() and cannot
    // serve after close().
    Room& room = *player.room();
    close(20);
    room.giveUp(1 - room.seatOf(uid));
    player.wait(200);
    comeBack();
    REQUIRE(player.awaits("btn_leagueCup_continue", 30));
    player.wait(4);
    player.shoot("league_again_cup");
    CHECK(player.chips() == player.chipsOfServer());
    CHECK(player.chips() >= before - 500 + 4000);
    player.tap("btn_leagueCup_continue");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1);
    // The cup has been taken by now, so a new start must lead to the lobby and not to the cup
    // again.
    comeBack();
    CHECK(player.awaits("btn_mainui_cue", 30));
}

TEST_CASE("whose fee has gone elsewhere meanwhile hears why nothing begins") {
    Contender player;
    player.open("leagueEnroll");
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1);
    player.tapIn("lpl_championship", {190, 460});
    player.wait(2);
    // Below the fee of 500, and only after the application was made: the fee is due when the
    // league begins, not when one applies.
    player.kept().info().set("chip", 100);
    for (int second = 0; second < 40 && player.sees("btn_leaguePrepareList_exit"); ++second) player.wait(1);
    player.wait(0.5);
    player.shoot("league_too_few");
    CHECK(!player.sees("btn_leaguePrepareList_exit"));
    CHECK(player.sees("btn_frameIcon_confirm")); // more chips
}

TEST_CASE("who has no line for long finds the league where it stands by then") {
    Contender player;
    player.open("leagueEnroll");
    player.enrol();
    const auto outage = [&](double seconds) {
        // The drop comes before the cut, or the game could connect again at once.
        player.network->weather.drop = 1;
        player.network->cut();
        player.wait(seconds);
        player.network->weather.drop = 0;
    };
    outage(50); // the match has begun meanwhile
    player.shoot("league_line_lost");
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(3);
    player.shoot("league_line_back");
    // The line goes first and the match is decided after it, so the defeat cannot be told when it
    // happens.
    player.network->weather.drop = 1;
    player.network->cut();
    player.wait(5);
    player.decide(false);
    player.wait(30);
    player.network->weather.drop = 0;
    REQUIRE(player.awaits("btn_leagueCup_continue", 60));
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("whoever has no line while the final is decided finds the cup") {
    Contender player;
    player.open("leagueEnroll");
    const double before = player.chips();
    player.enrol();
    for (const int round : {8, 4}) {
        REQUIRE(player.awaits("cut_powerBar_cue", 900));
        player.wait(9);
        if (round == 8) player.strikeSome();
        player.decide(true);
        // The bracket that follows a round is named after half and a quarter of it: 8 leads to
        // 4to2, 4 leads to 2to1.
        REQUIRE(player.awaits(
            "src_leagueList_" + std::to_string(round / 2) + "to" + std::to_string(round / 4), 60));
    }
    // The test runs once for each innermost case: 5 seconds away at the table, 50 at the table, 40
    // from the bracket.
    double away = 5;
    SUBCASE("at the table") {
        SUBCASE("soon") {}
        SUBCASE("late") {
            away = 50;
        }
        REQUIRE(player.awaits("cut_powerBar_cue", 900));
        player.wait(9);
    }
    SUBCASE("at the bracket") {
        away = 40;
        // Goes frame by frame, for 1000 seconds at most, to stop in the very frame in which the
        // final has its room. wait(1) could let the table open before the line is cut.
        for (int frame = 0; frame < 60000 && !player.room(); ++frame) player.program->app.frame(1.0 / 60);
    }
    player.network->weather.drop = 1;
    player.network->cut();
    player.decide(true);
    player.wait(away);
    player.network->weather.drop = 0;
    for (int second = 0; second < 90 && !player.sees("btn_leagueCup_continue"); ++second) {
        player.wait(1);
    }
    REQUIRE(player.sees("btn_leagueCup_continue"));
    player.wait(4);
    player.shoot("league_cup_late");
    CHECK(player.chips() == player.chipsOfServer());
    CHECK(player.chips() >= before - 500 + 4000);
}

TEST_CASE("a chess clock that is behind the server's goes on by that one when it has run out") {
    Contender player;
    player.open("leagueEnroll");
    player.enrol();
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(12);
    for (int second = 0; second < 120 && !player.isOnTurn(); ++second) player.wait(1);
    REQUIRE(player.isOnTurn());
    player.wait(12); // until the other one's balls lie here, too
    const std::string uid = userInfo().getUid();
    // What the server tells somebody who comes back to this seat; it serves as a pattern for the
    // messages below.
    const Value turn = player.room()->rejoin(player.room()->seatOf(uid));
    turn.set("detail", "turn");
    // A clone, since set() changes the content even of a const Value and turn is used again later.
    const Value late = turn.clone(); // it has lain on a line that stood still
    late.set("playingTime", 39);
    late.set("restRoundTime", 39); // the balls rolled for four of them
    late.set("clocks", Value::list({100000, 61500}));
    // Told 14 seconds ago, of which the balls rolled for 4, so 10 are taken off the 100 seconds:
    // 01:30. The opponent's clock stands, and its 61.5 seconds are rounded up to 01:02.
    late.set("toldAt", serverNow() - 14000);
    player.server->push(uid, "play.playing", late);
    player.wait(0.5);
    CHECK(player.textOf("fnt_titlePlayer_league_time") == "01:30");
    CHECK(player.textOf("fnt_titleEnemy_league_time") == "01:02");
    turn.set("clocks", Value::list({100000, 61500}));
    player.server->push(uid, "play.playing", turn);
    turn.set("clocks", Value::list({100000, 61500}));
    turn.set("cmd", "play.playing");
    // Somebody looks up, and in that one frame is told whose turn it is.
    player.program->app.root()->nextTick([&] { netManager().base_pool.evOnRequest(turn); });
    // One frame of 15 seconds in which the message arrives. That time passed before the turn was
    // told, so the clock must show the full 01:40 and not 01:25.
    player.program->app.frame(15);
    CHECK(player.textOf("fnt_titlePlayer_league_time") == "01:40");
    turn.set("clocks", Value::list({4000, 61500}));
    player.server->push(uid, "play.playing", turn);
    player.wait(1.5);
    // 4 seconds less 1.5 leave 2.5, shown rounded up.
    CHECK(player.textOf("fnt_titlePlayer_league_time") == "00:03");
    CHECK(player.textOf("fnt_titleEnemy_league_time") == "01:02");
    player.shoot("league_last_seconds");
    // Now 5.5 seconds have passed since the 4 were told, so the clock here has run out, while the
    // server's own still has plenty and the match goes on.
    player.wait(4);
    // Compared as text, which works because minutes and seconds have two digits each.
    CHECK(player.textOf("fnt_titlePlayer_league_time") > "02:00");
    CHECK(player.textOf("fnt_titleEnemy_league_time") > "02:00");
    CHECK(player.room());
}

TEST_CASE("two phones in one league, and one of them at most takes the cup") {
    Contender player;
    player.open("leagueEnroll");
    BarePhone other;
    other.thinks = false;
    player.wait(1);
    const double before = player.chips();
    // Applies by a bare request, before the player does, so that both land in the same league.
    other.ask("play.applyLeague", Value::of({{"room", 8}, {"id", 1}}));
    player.enrol();
    const auto leagueOf = [&](const std::string& uid) {
        return player.server->players.find(uid)->part("league")["now"];
    };
    const std::string own = userInfo().getUid();
    REQUIRE(leagueOf(own)["id"] == leagueOf(other.uid)["id"]);
    bool hasMet = false;
    for (int second = 0; second < 4000 && !player.sees("btn_leagueCup_continue"); ++second) {
        player.wait(1);
        Room* room = player.room();
        if (!room || !player.sees("cut_powerBar_cue")) continue;
        // A seat of -1 means that the other phone is not at this table: such matches are won at
        // once, to bring the two together. Against the other phone the player really strikes.
        if (room->seatOf(other.uid) == -1)
            player.decide(true);
        else if (player.isOnTurn())
            hasMet = true, player.pull(0.6);
    }
    REQUIRE(player.sees("btn_leagueCup_continue"));
    const Value reward = leagueOf(own)["reward"];
    REQUIRE(reward.isTable());
    const double prize = reward["reward"][1]["num"].number();
    // The second pair of parentheses is needed: doctest cannot take an expression with || apart.
    CHECK((prize == 0 || prize == 500 || prize == 4000));
    CHECK(player.chips() >= before - 500 + prize); // and what fine shots bring
    CHECK(player.chips() == player.chipsOfServer());
    // The two may miss each other only in a league that is declared void.
    CHECK((hasMet || reward["isVoid"].truth()));
    MESSAGE("they have met: ", hasMet, ", and it brought ", prize);
}

TEST_CASE("a league goes on where a killed server left it, and costs its fee once") {
    Contender player;
    ServerSettings settings;
    // Each server started with these settings opens the same file, and so finds what the one
    // before it has kept.
    settings.file = "data://league.db";
    settings.grown = true;
    const auto restart = [&] { player.serve(settings); };
    restart();
    player.start();
    player.open("leagueEnroll");
    const double before = player.chips();
    player.enrol();
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(3);
    restart();
    // The match that was under way is not resumed: the game is back at the bracket of eight, and a
    // table opens from there.
    REQUIRE(player.awaits("src_leagueList_8to4", 60));
    REQUIRE(player.awaits("cut_powerBar_cue", 60));
    player.wait(8);
    player.decide(true);
    REQUIRE(player.awaits("src_leagueList_4to2", 30));
    CHECK(player.chips() == before - 500);
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("who waits for a cup as the server starts anew hears that it is gone, and enters the next one") {
    Contender player;
    ServerSettings settings;
    settings.file = "data://league.db";
    settings.grown = true;
    player.serve(settings);
    player.open("leagueEnroll");
    const double before = player.chips();
    REQUIRE(player.awaits("btn_championship_entrance"));
    player.wait(1);
    player.tapIn("lpl_championship", {190, 460});
    player.wait(2);
    // Proves that the application had reached the server, or the count of 0 below would mean
    // nothing.
    REQUIRE(player.server->keep<Leagues>().count() == 1);
    player.serve(settings);
    player.wait(30); // all eight would have come by now
    CHECK(player.server->keep<Leagues>().count() == 0);
    player.enrol();
    // One fee only: the cup that vanished with the old server had not taken any.
    CHECK(player.chips() == before - 500);
    CHECK(player.chips() == player.chipsOfServer());
}
