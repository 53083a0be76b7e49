// What becomes of a match whose end the phone doesn't hear in good order.
#include "game/frame/data.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
// Both purses are at hand here: chips() is what the phone's session holds, chipsOfServer() what
// the server keeps. Comparing them shows whether the phone was told of what the server did.
struct Seated : Journey {
    Seated() { restartServer(); }

    // All that it has kept is there again, and no match runs.
    void restartServer() {
        // The settings are made anew for each server but name the same file, and that file is what
        // carries the players over from one server to the next.
        ServerSettings settings;
        settings.file = "data://players.db";
        serve(settings);
    }
    double chips() const { return userInfo().getCurNumByType("chip"); }
    double chipsOfServer() const { return kept().info()["chip"].number(); }
    // The pointer from last() is followed unchecked, and it is null for a player who has had no
    // match, so this may be called only once a table is there.
    Room& room() { return *server->keep<Battles>().last(userInfo().getUid())->room; }
    // At a table of the club, with that phone.
    void meet(BarePhone& other) {
        wait(1);
        tap("btn_readyStart_start");
        other.play("play.apply", Value::of({{"id", 1}}));
        REQUIRE(awaits("cut_powerBar_cue", 20));
        wait(9);
    }
    // Alone, at a table where the player breaks, until that is seen.
    void breakAlone(const char* seen) {
        open("clubReady");
        // A fixed seed makes the draw come out alike in each run. It has to be set before the tap,
        // which starts the search.
        program->app.random = Random(1);
        tap("btn_readyStart_start");
        REQUIRE(awaits(seen, 30));
    }
    void giveUp() {
        tap("btn_menuGame_r");
        tap("btn_menuOption_exit");
        tap("btn_frameIcon_confirm");
    }
};
} // namespace

// The subcases differ in how the table is reached and in which button shows that the lobby is
// back; everything after them runs once for each.
TEST_CASE("a match that ends with its server is cancelled, and has cost nothing") {
    Seated player;
    const char* lobby = "btn_readyStart_start";
    SUBCASE("in the club") {
        player.open("clubReady");
        player.tap("btn_readyStart_start");
    }
    SUBCASE("in the grand prix") {
        player.open("grandReady", {true});
        lobby = "btn_mainui_cue";
    }
    REQUIRE(player.awaits("cut_powerBar_cue", 30));
    player.wait(10);
    player.restartServer();
    REQUIRE(player.awaits("txt_pushTips_content", 30));
    player.wait(0.5);
    player.shoot("kept_cancelled");
    REQUIRE(player.awaits(lobby, 30));
    player.wait(2);
    player.shoot("kept_cancelled_lobby");
    CHECK_FALSE(player.sees("btn_resultBg_left"));
    CHECK(player.chips() == player.chipsOfServer());
    // Equal purses would not betray a stake that the server still holds, so the table of stakes
    // has to be empty too.
    CHECK(player.kept().part("stakes").table()->fields().empty());
}

TEST_CASE("a match that was decided before its server ended has its result") {
    Seated player;
    player.open("clubReady");
    BarePhone other;
    const double before = player.chips();
    player.meet(other);
    // The line goes dead before the match is decided, so the phone can't hear the end from the
    // first server. It is lifted after the restart, and the cut then makes the phone connect anew
    // and learn the result from the second one.
    player.network->weather.silent = true;
    Room& room = player.room();
    // The seats are 0 and 1, so 1 minus the own seat is the opponent's. The opponent gives up, and
    // the player wins.
    room.giveUp(1 - room.seatOf(userInfo().getUid()));
    player.wait(0.5);
    player.restartServer();
    player.network->weather.silent = false;
    player.network->cut();
    REQUIRE(player.awaits("btn_resultBg_left", 60));
    player.wait(8);
    player.shoot("kept_result");
    CHECK(player.chips() > before);
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("who gives up a match that is decided stays for the result") {
    Seated player;
    player.open("clubReady");
    BarePhone other;
    player.meet(other);
    // The scripted answer takes the place of the command's own, so the player's wish is refused
    // with an error. The phone has to stay at the table instead of leaving on its own account.
    player.server->scripted["play.give_up"] = Value::of({{"err", 21021}});
    player.giveUp();
    player.wait(3);
    CHECK(player.sees("cut_powerBar_cue"));
    Room& room = player.room();
    // This goes straight to the room, past the scripted answer, and so really ends the match.
    room.giveUp(1 - room.seatOf(userInfo().getUid()));
    REQUIRE(player.awaits("btn_resultBg_left", 20));
    player.wait(6);
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("a stroke that the server refuses is taken back, and costs no turn") {
    Seated player;
    player.breakAlone("cut_powerBar_cue");
    player.wait(9);
    REQUIRE(player.isOnTurn());
    // The ball is looked for anew at each call, and REQUIRE stops the test before a missing node
    // would be followed.
    const auto cueBall = [&] {
        REQUIRE(player.sees("nod_contentGame_cueBall"));
        return player.find("nod_contentGame_cueBall")->getNode()->localToScreen({0, 0});
    };
    const Point lay = cueBall();
    player.server->scripted["play.hit"] = Value::of({{"err", 21020}});
    player.pull(0.6);
    player.wait(10);
    // Without this the second stroke would be refused as well, and the last check could not hold.
    player.server->scripted.clear();
    const Room& room = player.room();
    // The server's referee has seen no stroke, and on the phone the ball must lie within one unit
    // of where it lay. The next pull then shows that the turn is still the player's.
    REQUIRE(room.referee().match().untouched);
    CHECK(std::hypot(cueBall().x - lay.x, cueBall().y - lay.y) < 1);
    player.pull(0.6);
    player.wait(1);
    CHECK_FALSE(room.referee().match().untouched);
}

TEST_CASE("a line that breaks during the opening switches nothing on before the break is announced") {
    Seated player;
    // Waiting for the name instead of the power bar stops in the midst of the opening, which is
    // where the line has to break.
    player.breakAlone("txt_titleEnemy_name");
    player.wait(1);
    player.network->cut();
    REQUIRE(player.isOnTurn());
    const Value& announced = GameConfig::readData("global.msgTips")["101001"]["msg"];
    const auto isAnnounced = [&] {
        return player.sees("txt_gameMsg") &&
               player.textOf("txt_gameMsg") == textkeys::replace(announced.text());
    };
    const Room& room = player.room();
    // At most 100 steps of 0.1, some ten seconds. A pull at each step in which the bar shows must
    // leave the server's table untouched.
    for (int i = 0; i < 100 && !isAnnounced(); ++i) {
        if (player.sees("cut_powerBar_cue")) player.pull(0.6); // an eager finger
        player.wait(0.1);
        CHECK(room.referee().match().untouched);
    }
    REQUIRE(isAnnounced());
    player.wait(1);
    // The same pull has to count now; otherwise a bar that stays dead for good would pass the loop
    // above.
    player.pull(0.6);
    player.wait(1);
    CHECK_FALSE(room.referee().match().untouched);
}

TEST_CASE("what a match has brought whom it was left without reaches the player at once") {
    Seated player;
    player.open("clubReady");
    BarePhone other;
    const double before = player.chips();
    player.meet(other);
    leaveFor("main"); // as an invitation does
    REQUIRE(player.awaits("btn_mainui_cue"));
    // The stake of 50 is gone from the purse while the match that was left still runs.
    CHECK(player.chips() == before - 50);
    other.ask("play.give_up");
    player.wait(1);
    // More than before the match means that the stake is back and the gain with it, though the
    // player sits in another scene.
    CHECK(player.chips() > before);
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("a tip of the older campaign pays once, though the server ends as it is read") {
    Seated player;
    player.open("olderFamousTest");
    player.tap("btn_famous_normal");
    REQUIRE(player.awaits("btn_famousReadyTips", 20));
    const double before = player.chipsOfServer();
    player.restartServer();
    player.wait(5);
    player.tap("btn_famousReadyTips");
    // It looks after each frame, for at most 900 / 60 = 15 seconds, and stops in the frame in
    // which the server's purse has changed, so that the restart comes before the phone hears of
    // it.
    for (int frame = 0; frame < 900 && player.chipsOfServer() == before; ++frame) player.watch(1.0 / 60);
    player.restartServer(); // nobody has heard its answer
    player.wait(15);
    // The phone may ask again after the restart. A second payment of the same tip would make it 60
    // instead of 30.
    CHECK(player.chipsOfServer() == before + 30);
    player.checkPurse();
}
