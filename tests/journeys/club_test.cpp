// Matches of the club and among friends, by touches, from the room to the result and back.
#include "game/frame/by_key.h"
#include "game/frame/data.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"
#include "server/game/battles.h"
#include "server/game/rewards.h"
#include "tests/journeys/events.h"
#include "tests/journeys/striker.h"
#include "tests/server/game/bare_phone.h"

namespace {
// Sets the chips the game shows beside those the server has booked. The two may differ while a
// request is under way, and have to agree once it is settled.
struct Guest : Striker {
    double chips() const { return userInfo().getCurNumByType("chip"); }
    double chipsOfServer() const { return kept().info()["chip"].number(); }
};
} // namespace

TEST_CASE("a match in the club, from the room to the result and back, with the line lost on the way") {
    Guest player;
    player.open("clubReady");
    REQUIRE(player.awaits("btn_readyStart_start"));
    player.wait(1.5);
    player.shoot("club_ready");
    player.tap("btn_citySelect_right");
    player.wait(1);
    player.shoot("club_room2");
    const double before = player.chips();
    player.tap("btn_readyStart_start");
    // No time passes between the tap and this check: the game takes the second room's fee of 200
    // at once, without waiting for the server.
    CHECK(player.chips() == before - 200);
    player.wait(1.5);
    player.shoot("club_matching");
    player.wait(1);
    player.tap("btn_matching_cancel");
    player.wait(2);
    // Calling off the search brings the whole fee back.
    CHECK(player.chips() == before);

    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("txt_titleEnemy_name", 30));
    player.wait(2);
    player.shoot("club_opening");
    player.wait(8);
    player.shoot("club_turn");
    // The line goes while the match is running. It has to come back by itself, or the match could
    // not be played to its end.
    player.network->cut();
    REQUIRE(player.playToTheEnd());
    player.wait(0.5);
    player.shoot("club_result_begins");
    player.wait(6);
    player.shoot("club_result");
    CHECK(player.chips() == player.chipsOfServer());
    CHECK_FALSE(player.sees("btn_resultBg_right"));
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_readyStart_start"));
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("who starts the game again during a match plays it out, and finds the same room afterwards") {
    Guest player;
    player.open("clubReady");
    player.tap("btn_citySelect_right");
    player.wait(1);
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("txt_titleEnemy_name", 30));
    player.wait(10);
    player.start();
    player.loadAhead();
    player.enter();
    // The new start leads straight into the running match, without a tap.
    REQUIRE(player.awaits("txt_titleEnemy_name", 10));
    REQUIRE(player.playToTheEnd());
    player.wait(6);
    const double after = player.chips();
    CHECK(after == player.chipsOfServer());
    player.tap("btn_resultBg_left");
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("btn_matching_cancel"));
    // The fee tells which room was entered: 200 belongs to the second one, the first would have
    // taken 50.
    CHECK(player.chips() == after - 200);
}

TEST_CASE("a phone that lies idle shows what the house plays, and whoever takes it up has the cue again") {
    Guest player;
    player.open("clubReady");
    player.program->app.random = Random(1); // the player breaks
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("cut_powerBar_cue", 30));
    // The server's own room is watched along with the screen, so the test can tell who really made
    // a stroke.
    const Room& room = *player.server->keep<Battles>().last(userInfo().getUid())->room;
    const Figures& own = room.referee().figures(room.seatOf(userInfo().getUid()));
    // Waits up to 4000 steps of 0.1 seconds, but stops as soon as the match is over. The condition
    // is asked once more at the end, so running out of time yields false.
    const auto waitFor = [&](const auto& condition) {
        for (int i = 0; i < 4000 && !condition() && !room.isOver(); ++i) player.wait(0.1);
        return condition();
    };
    REQUIRE(waitFor([&] { return !player.isOnTurn(); })); // the time is up
    player.shoot("idle_time_up");
    // The expected message goes through the same replacement of text keys as the one on the
    // screen.
    const std::string house =
        textkeys::replace(GameConfig::readData("global.msgTips")["401003"]["msg"].text());
    REQUIRE(waitFor([&] { return player.sees("txt_gameMsg") && player.textOf("txt_gameMsg") == house; }));
    player.wait(0.5);
    player.shoot("idle_told");
    // The player has touched nothing, so a stroke in their own figures can only have been made by
    // the house.
    REQUIRE(waitFor([&] { return own.strokes > 0; }));
    player.wait(0.8);
    player.shoot("idle_house_strikes");
    // In the first moments of the next turn.
    const int strokes = own.strokes, seat = room.seatOf(userInfo().getUid());
    REQUIRE(waitFor([&] { return player.isOnTurn() && room.standing(seat)["playingTime"].number() < 34.5; }));
    // The house must not have struck in this new turn yet, or the next check could not tell its
    // stroke from the player's.
    REQUIRE(own.strokes == strokes);
    player.pull(0.6);
    player.wait(0.5);
    CHECK(own.strokes == strokes + 1);
}

TEST_CASE("whoever lies idle until the end has no experience of it, here as on the server") {
    Guest player;
    player.open("clubReady");
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("cut_powerBar_cue", 30));
    // Both are kept as they were before any result, for comparison at the end.
    const Value exp = userInfo().get("exp"), lv = userInfo().get("lv");
    Room& room = *player.server->keep<Battles>().last(userInfo().getUid())->room;
    const int own = room.seatOf(userInfo().getUid());
    // Goes on until the house has made a stroke for the idle player, or the match is over.
    for (int i = 0; i < 4000 && room.referee().figures(own).strokes == 0 && !room.isOver(); ++i)
        player.wait(0.1);
    bool isWon = true;
    // The whole test runs once for each of the two cases; this one keeps isWon as it is.
    SUBCASE("won") {}
    SUBCASE("lost") {
        isWon = false;
    }
    // Ends the match through the room, without a touch that would show the player as present. The
    // seats are 0 and 1, so 1 - own is the opponent: their giving up is the player's victory.
    if (!room.isOver()) room.giveUp(isWon ? 1 - own : own);
    REQUIRE(player.awaits("btn_resultBg_left", 40));
    player.wait(3);
    CHECK(userInfo().get("exp") == exp);
    CHECK(player.kept().info()["exp"] == exp);
    CHECK(userInfo().get("lv") == lv);
}

TEST_CASE("a search for an opponent ends with its lobby, and outlives a line that breaks") {
    Guest player;
    player.open("clubReady");
    player.tap("btn_readyStart_start");
    // Read from the server right after the tap, before any time has passed, so the fee isn't
    // booked there yet, while the game has already taken its 50.
    const double before = player.chipsOfServer();
    CHECK(player.chips() == before - 50);
    const auto searching = [&] { return player.server->keep<Battles>().count("club"); };
    player.wait(1);
    REQUIRE(searching() == 1);

    SUBCASE("left in the middle, it costs nothing, and nobody waits at a table") {
        leaveFor("clubReady"); // as any screen takes its place
        player.wait(12);       // the computer would have come by now
        CHECK(searching() == 0);
        CHECK(player.chips() == before);
        CHECK(player.chipsOfServer() == before);
    }
    SUBCASE("the match is found all the same, for one fee") {
        // The search has to go on over a new connection. The fee is checked on both sides, as a
        // second application could charge it again.
        player.network->cut();
        REQUIRE(player.awaits("cut_powerBar_cue", 60));
        CHECK(player.chips() == before - 50);
        CHECK(player.chipsOfServer() == before - 50);
    }
}

TEST_CASE("a search that is left while the server starts anew finds nobody, and costs nothing") {
    Guest player;
    ServerSettings settings;
    // The players are kept in a file, so the server that is started anew further down finds the
    // same player with the same purse.
    settings.file = "data://players.db";
    player.serve(settings);
    player.open("clubReady");
    const double before = player.chips();
    player.tap("btn_readyStart_start");
    player.wait(1);
    player.serve(settings);
    // Too short for the game to have settled with the new server: the search is left while it is
    // still unclear whether that server knows of it.
    player.wait(0.05);
    leaveFor("clubReady");
    // Long enough for a computer opponent to have come, had the search lived on.
    player.wait(30);
    CHECK(!player.server->keep<Battles>().last(userInfo().getUid()));
    CHECK(player.chips() == before);
    CHECK(player.chipsOfServer() == before);
}

TEST_CASE(
    "a search that is called off costs nothing and brings nothing, though the purse was told meanwhile") {
    Guest player;
    player.open("clubReady");
    const double before = player.chips();
    player.tap("btn_readyStart_start");
    player.wait(1);
    // The server tells the purse anew in the middle of the search, while the game has its fee set
    // aside. Calling off must bring back the sum from before, neither without the fee nor with it
    // added twice.
    player.server->push(userInfo().getUid(), "play.totals", withTotals(player.kept()));
    player.tap("btn_matching_cancel");
    player.wait(2);
    CHECK(player.chips() == before);
    CHECK(player.chipsOfServer() == before);
}

TEST_CASE("a done task of the club is collected once, and a new one takes its place") {
    Guest player;
    player.open("clubReady");
    REQUIRE(player.awaits("btn_mainClub_task_refresh"));
    // Read anew at each call, because collecting puts another task in its place. Setting a value
    // on the result changes the server's record.
    const auto task = [&] { return player.kept().part("clubTasks")["1"]; };
    const double target = GameConfig::readDataByID(task()["clubTaskId"].text())["taskData"]["num"].number();
    task().set("num", target);
    // Going to the next room and back makes the board show the task's new state, which was changed
    // on the server alone.
    player.tap("btn_citySelect_right");
    player.wait(1);
    player.tap("btn_citySelect_left");
    REQUIRE(player.awaits("btn_mainClub_task_take"));
    CHECK(!player.sees("btn_mainClub_task_refresh"));
    player.wait(1);
    player.shoot("club_task_done");
    player.tap("btn_mainClub_task_take");
    player.wait(1.5);
    player.shoot("club_task_reward");
    // The task that has taken the place begins at zero.
    CHECK(task()["num"].whole() == 0);
    CHECK(player.chips() == player.chipsOfServer());
    CHECK(player.awaits("btn_mainClub_task_refresh"));
}

TEST_CASE("another task of the club is had for its price, or for a card") {
    Guest player;
    player.open("clubReady");
    Events events;
    // Asks for another task and confirms the question that follows; whether chips or a card pay
    // for it depends on what the player has.
    const auto renew = [&] {
        player.tap("btn_mainClub_task_refresh");
        player.wait(1);
        player.shoot("club_task_renew");
        player.tap("btn_frameIcon_confirm");
        player.wait(1);
    };
    const std::string task = player.kept().part("clubTasks")["1"]["clubTaskId"].text();
    const double chips = player.chips();
    renew();
    CHECK(player.chips() < chips);
    CHECK(player.chips() == player.chipsOfServer());
    // Paying reports two events, and the second carries the id of the task that was given away,
    // not of the new one.
    CHECK(events.told == "1603 1604:" + task + " ");

    // The card is given on the server only, so the screen is opened again for the game to learn of
    // it. With it the next renewal leaves the chips alone.
    give(*player.server->players.find(userInfo().getUid()), {"goods", "15802006", "", 1, false});
    player.open("clubReady");
    REQUIRE(player.awaits("btn_mainClub_task_refresh"));
    const double rest = player.chips();
    events.told.clear();
    renew();
    CHECK(player.chips() == rest);
    CHECK(events.told == "1603 "); // only what was paid for is counted
}

TEST_CASE("a match that is given up counts for the room's task, and costs the fee, whatever the line does") {
    Guest player;
    player.open("clubReady");
    const auto task = [&] { return player.kept().part("clubTasks")["1"]; };
    player.wait(1);
    // Puts in a task with a known goal, as the text checked at the end is worked out from 12.
    task().set("clubTaskId", "11401008"); // 12 balls
    const double before = player.chips();
    // A second phone takes the other seat but makes no strokes of its own, which leaves the
    // potting to the player.
    BarePhone other;
    other.plays = false;
    player.wait(1);
    player.tap("btn_readyStart_start");
    other.play("play.apply", Value::of({{"id", 1}}));
    REQUIRE(player.awaits("cut_powerBar_cue", 20));
    const Room& room = *player.server->keep<Battles>().last(userInfo().getUid())->room;
    const int seat = room.seatOf(userInfo().getUid());
    player.wait(9);
    player.network->cut();
    // Plays until the player has potted at least one ball, so the task has something to count.
    // Strokes are made only on the player's turn and with the cue ball in sight.
    while (room.referee().figures(seat).potted == 0 && !room.isOver()) {
        player.wait(1);
        if (player.isOnTurn() && player.sees("nod_contentGame_cueBall")) player.playOn();
    }
    // Giving up means nothing in a match that has already ended.
    REQUIRE_FALSE(room.isOver());
    player.tap("btn_menuGame_r");
    player.tap("btn_menuOption_exit");
    player.tap("btn_frameIcon_confirm");
    REQUIRE(player.awaits("btn_readyStart_start"));
    player.wait(1);
    const int potted = room.referee().figures(seat).potted;
    // What was potted before giving up counts all the same. With one ball potted the task stands
    // at 1, and its text has to name the 11 that are left.
    CHECK(task()["num"].whole() == potted);
    CHECK(player.textOf("txt_mainClub_task_desc").find(std::to_string(12 - potted)) != std::string::npos);
    CHECK(player.chips() == before - 50);
    CHECK(player.chips() == player.chipsOfServer());
}

TEST_CASE("a match that was over too soon, once too often, gives the fee back and says so") {
    Guest player;
    player.open("clubReady");
    BarePhone other;
    other.plays = false;
    player.wait(1);
    const Player& kept = player.kept();
    // Sets the count of hasty matches so high that the next one is once too often. It has to be
    // done before the match begins.
    kept.part("hasty").set("num", 5);
    const double before = player.chips();
    const int exp = userInfo().getExp();
    player.tap("btn_readyStart_start");
    other.play("play.apply", Value::of({{"id", 1}}));
    REQUIRE(player.awaits("cut_powerBar_cue", 20));
    CHECK(player.chips() == before - 50);
    player.wait(9);
    // The opponent gives up only seconds into the match, which makes it too short to count.
    other.ask("play.give_up");
    REQUIRE(player.awaits("txt_pushTips_content", 20));
    player.wait(2.5);
    player.shoot("club_too_soon");
    player.wait(5);
    player.shoot("club_too_soon_result");
    CHECK(player.chips() == before);
    CHECK(player.chips() == player.chipsOfServer());
    // A match that gives its fee back brings no experience either.
    CHECK(userInfo().getExp() == exp);
    player.tap("btn_resultBg_left");
    CHECK(player.awaits("btn_readyStart_start"));
}

TEST_CASE("however much the other's hand fidgets, one's own turn begins in time") {
    Guest player;
    player.open("clubReady");
    BarePhone other;
    other.plays = false;
    player.wait(1);
    player.tap("btn_readyStart_start");
    other.play("play.apply", Value::of({{"id", 1}}));
    REQUIRE(player.awaits("cut_powerBar_cue", 20));
    const std::string uid = userInfo().getUid();
    Room& room = *player.server->keep<Battles>().last(uid)->room;
    const int own = room.seatOf(uid);
    player.wait(5);
    while (room.referee().match().player == own) player.wait(1);
    player.wait(2);
    // Six hundred small movements of the other's hand arrive at once. Played one after another at
    // their own pace they would still be running when the player's turn comes.
    for (int i = 1; i <= 300; ++i) {
        player.server->push(uid, "play.move_subline", Value::of({{"x", 65536}, {"y", i}}));
        player.server->push(uid, "play.tech_ball", Value::of({{"x", i}, {"y", 0}}));
    }
    // The stroke that ends the other's turn is made directly in the room, as the bare phone
    // doesn't play.
    room.strike(1 - own, Value::of({{"vigor", 3000}, {"rx", 0}, {"ry", 65536}, {"tx", 0}, {"ty", 0}}));
    player.wait(6);
    player.pull(0.6);
    player.wait(1);
    // One stroke means that the pull was taken as the player's own turn; with the game still busy
    // with the movements it would have been lost.
    CHECK(room.ownStrokes(own) == 1);
}

TEST_CASE("friends play for the honour, and whoever gives up leaves") {
    Guest player;
    player.open("main");
    REQUIRE(player.awaits("btn_mainui_cue"));
    BarePhone other(0.9); // a phone without screens
    player.wait(1);
    const double before = player.chips();
    // Brings both phones to one table: the player invites the other and goes to the match when the
    // answer comes, while the other applies with the player's uid.
    const auto meet = [&] {
        net<Net_friend>().applyStartBattle(Value::of({{"uid", other.uid}}),
                                           [](const Value&, const Value& record) {
                                               leaveThroughLoading("friendGame", {"10709001", record});
                                           });
        other.play("play.friendApply", Value::of({{"level", 9}, {"uid", userInfo().getUid()}}));
        REQUIRE(player.awaits("txt_titleEnemy_name"));
    };
    meet();
    REQUIRE(player.playToTheEnd());
    player.wait(8);
    player.shoot("friend_result");
    // The score is written from the player's side, so a loss reported to the other phone is 1 : 0
    // here.
    CHECK(player.textOf("fnt_resultBg_num") == (other.result.text() == "lose" ? "1 : 0" : "0 : 1"));
    // A match among friends takes no fee and pays no prize.
    CHECK(player.chips() == before);
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_mainui_cue"));

    meet();
    player.wait(9);
    player.tap("btn_menuGame_r");
    player.tap("btn_menuOption_exit");
    player.wait(1);
    player.shoot("friend_give_up");
    player.tap("btn_frameIcon_confirm");
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(15); // the other one hears of it when the balls have come to rest
    CHECK(other.result.text() == "win");
}

TEST_CASE("without a match there is no screen of one") {
    Guest player;
    // The record of the match is empty, so the screen can't be entered and the player ends up in
    // the lobby.
    player.open("friendGame", {"10709001", Value::of()});
    CHECK(player.awaits("btn_mainui_cue"));
}
