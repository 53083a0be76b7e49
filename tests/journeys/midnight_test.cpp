// Days end by the server's clock: on phones that tell another time, in other places, awake or asleep.
#include "game/frame/by_key.h"
#include "game/frame/server_time.h"
#include "game/session/badges.h"
#include "game/session/net_rank.h"
#include "game/session/user_info.h"
#include "server/game/boards.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"
#include "tests/support/full_disk.h"

#include <cstdlib>
#include <ctime>

namespace {
// A phone whose clock and time zone differ from the server's. serverAhead and TZ belong to the
// whole process, so the destructor puts both back, or later tests would run at the wrong time.
struct NightOwl : Journey {
    NightOwl(double ahead, const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
        serverAhead = ahead;
        // The server's time is the phone's plus serverAhead, so taking ahead off here gives the
        // server the same noon on each of the nights.
        program->app.setWallTime(1798027200 - ahead); // noon in Greenwich
        arrive();
        wait(2);
        // The phone now takes the server to be two seconds further than it is, and so expects
        // midnight too early.
        serverAhead -= 2; // as if the line had been slow when the phone was told the time
    }
    ~NightOwl() {
        serverAhead = 0;
        setenv("TZ", "UTC0", 1);
        tzset();
    }
    // Some seconds past the server's next midnight.
    void passMidnight(bool isAsleep) {
        // From noon, 43200 seconds are left. Asleep, the phone passes them and one hour more in a
        // single leap.
        const double left = 86400 - std::fmod(houseTime(), 86400);
        if (isAsleep) return sleep(left + 3600), wait(5);
        // Awake, it starts ten seconds before midnight. Three pass, the server falls back by two,
        // so nine are left, and the fourteen at the end reach five seconds into the new day.
        program->app.setWallTime(program->app.wallTime() + left - 10);
        wait(3); // it has asked for the time anew
        serverAhead -= 2;
        wait(14);
    }
    // A gain may show several treasures one after another; they are tapped away until none covers
    // the next button.
    void take(const char* button) {
        tap(button);
        wait(3);
        while (sees("btn_frameTreasure")) tap("btn_frameTreasure"), wait(1);
    }
};
} // namespace

TEST_CASE("the day turns with the server's clock, and each of its claims is made once") {
    // 100000 seconds are more than a day, so that phone's own date is wrong whatever its zone. In
    // TZ the sign counts westwards: -5:30 lies east of Greenwich, 8 lies west.
    const struct {
        double ahead; // of the phone's clock
        const char* place;
        bool sleeps;
    } nights[] = {{0, "UTC0", false},       {100000, "UTC0", false}, {-100000, "UTC0", true},
                  {0, "<+0530>-5:30", true}, {3000, "<-08>8", false}};
    for (const auto& night : nights) {
        CAPTURE(night.ahead);
        CAPTURE(night.place);
        NightOwl player(night.ahead, night.place);
        const int first = serverDay();
        CHECK(today() == first);
        player.tap("btn_mainui_firstpay");
        REQUIRE(player.awaits("btn_signIn7_general_sign"));
        player.take("btn_signIn7_general_sign");
        player.tap("btn_pop_7sign_close");
        player.take("btn_signin_month_get");
        const auto times = [&] { return player.kept().part("monthSignIn")["times"].whole(); };
        CHECK(times() == 1);
        CHECK(!badges().isLit("signIn.month"));

        player.passMidnight(night.sleeps);
        CHECK(serverDay() == first + 1);
        CHECK(today() == first + 1);
        CHECK(badges().isLit("signIn.month"));
        player.take("btn_signin_month_get");
        player.take("btn_signin_month_get"); // once a day
        CHECK(times() == 2);
        player.tap("btn_signin_month_close");
        player.wait(1);

        // Finished yesterday, and not claimed: the page says so at once.
        countTasks(player.kept(), {{"clubWin", 2}});
        openDialog("Dialog_task", {1});
        REQUIRE(player.awaits("btn_task_get"));
        // The second midnight of the same night's run, this time with the dialog open, which must
        // drop the claim without being opened again.
        player.passMidnight(night.sleeps);
        CHECK(!player.sees("btn_task_get"));
        player.checkPurse();
    }
}

TEST_CASE("a board of today that is left open over midnight begins anew") {
    Journey player;
    player.open("main");
    // Twenty seconds before midnight; the wait of thirty below ends ten seconds into the new day.
    player.program->app.setWallTime(20001 * 86400.0 - 20);
    Boards::add(player.kept(), Boards::grandPoints, 500);
    player.server->players.save();
    const char* board = "Dialog_rank";
    // With one subcase alone doctest would run the case just once, inside it. This empty one adds
    // the run that keeps Dialog_rank.
    SUBCASE("") {}
    SUBCASE("of the grand prix") {
        board = "Dialog_grandRank";
    }
    openDialog(board);
    CHECK(player.textOf("txt_rank_playerName") == userInfo().getNickname());
    player.wait(30);
    CHECK(player.sees("txt_rankFrame_null"));
    CHECK_FALSE(player.sees("txt_rank_playerName"));
}

TEST_CASE("a full board of today begins anew, though the phone slept since it was told") {
    Journey player;
    player.open("main");
    player.program->app.setWallTime(20001 * 86400.0 - 300);
    for (int i = 0; i < 10; ++i) Boards::add(player.server->players.create(false), Boards::grandPoints, 500);
    player.server->players.save();
    // Asking now makes the server draw up its list, which is forty seconds old when the dialog is
    // opened.
    net<Net_rank>().getSelfRank("19301001");
    player.wait(40);
    openDialog("Dialog_rank");
    player.wait(30); // the server's own list is older, and gone now
    CHECK(player.sees("txt_rank_playerName"));
    // About 70 of the 300 seconds have gone, so the leap ends some 370 seconds after midnight.
    // Whatever counts by frames has missed it, and the board must go by the clock.
    player.program->app.setWallTime(player.program->app.wallTime() + 600); // fast asleep no frame goes by
    player.wait(5);
    CHECK(player.sees("txt_rankFrame_null"));
    CHECK_FALSE(player.sees("txt_rank_playerName"));
}

TEST_CASE("who plays while the day turns on a server's full disk stays in the game, and finds the day when "
          "there is room") {
    Journey player;
    ServerSettings settings;
    settings.file = "data://players.db";
    player.serve(settings);
    // The failed writes are expected here and must not count as complaints against the test.
    player.complaints->announced = {"Cannot write"};
    player.start();
    player.come();
    const int before = userInfo().get("day").whole();
    {
        // The disk is full until this block ends, so the day turns inside it and is found after
        // it.
        const FullDisk full;
        app().setWallTime(app().wallTime() + 86400);
        player.wait(720);
        // Twelve minutes without room, and still the player has been asked nothing.
        CHECK(player.phone.asked.empty());
    }
    player.wait(120);
    CHECK(player.phone.asked.empty());
    CHECK(userInfo().get("day").whole() == before + 1);
    player.checkPurse();
}

TEST_CASE("what a match has brought counts once, though the day turns before its end is seen") {
    Journey player;
    player.come();
    const auto mine = [] { return std::pair(userInfo().getLv(), userInfo().getExp()); };
    const auto kept = [&] {
        return std::pair(player.kept().info()["lv"].whole(), player.kept().info()["exp"].whole());
    };
    const auto before = mine();
    BarePhone other;
    other.plays = false;
    leaveFor("clubReady");
    player.tap("btn_readyStart_start");
    other.play("play.apply", Value::of({{"id", 1}}));
    REQUIRE(player.awaits("cut_powerBar_cue", 20));
    for (int second = 0; second < 60 && !player.isOnTurn(); ++second) player.wait(1);
    player.wait(5); // until it can be struck
    player.pull(0.6);
    player.wait(1);
    player.endIn(*player.server->keep<Battles>().last(userInfo().getUid()), other);
    // The refresh brings the match's gain before the result is shown. If the result then added it
    // again, the phone would be ahead of the server.
    userInfo().refresh(); // as at midnight
    REQUIRE(player.awaits("btn_resultBg_left", 30));
    CHECK(mine() == kept());
    // Without this the equality above would also hold if the match had brought nothing.
    CHECK(mine() != before);

    // The server's figure is changed behind the phone's back; a refresh must take it over as it
    // is, even where it is lower.
    player.kept().info().set("exp", 1); // by a match whose end nobody has seen
    userInfo().refresh();
    player.wait(1);
    CHECK(mine() == kept());
}
