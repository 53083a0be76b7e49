/*
 * Plays whole matches between BarePhones and a GameServer inside one process, and checks what
 * becomes of chips, results, fine shots, rooms, prizes and boards. Each test builds a World, which
 * starts the server over a MemoryNetwork; phones are answered and balls roll only while the app
 * runs. What a phone has heard is then compared with what the server keeps of the same player,
 * found by the phone's uid. That uid comes with the login, so the tests let the app run for a
 * second before they use a new phone.
 */
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "game/rules/records.h"
#include "server/game/battles.h"
#include "server/game/boards.h"
#include "server/game/rewards.h"
#include "server/game/rooms.h"
#include "server/store/database.h"
#include "tests/server/game/bare_phone.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

namespace {

// A server with its own app and network, started as soon as it is built. Members are made in the
// order they stand in, so the server finds app and network there, and is the first to go.
struct World {
    explicit World(ServerSettings settings = {}) : server(std::move(settings)) {
        files::setRoots({"build/package", files::roots().data});
        REQUIRE(server.start() == "");
    }
    App app;
    MemoryNetwork net;
    GameServer server;

    // The server's own count, not what the phone has heard. The phone's login must have been
    // answered, as its uid is empty before.
    double chips(const BarePhone& phone) { return server.players.find(phone.uid)->info()["chip"].number(); }
};

} // namespace

// Round 1 has a perfect line, the later ones a bad one; either way just one phone wins and no chip
// is made or lost. Each starts with 3000 and pays 200, so the winner must end with 3200 and the
// loser with 2800.
TEST_CASE("two phones play for chips, whatever becomes of their lines") {
    const char* wanted = std::getenv("QUORVEL_MATCHES");
    for (int round = 1; round <= (wanted ? std::atoi(wanted) : 6); ++round) {
        CAPTURE(round);
        World world;
        // Seeded by the round, so that a round that fails can be played again alike.
        world.app.random = Random(static_cast<uint64_t>(round));
        BarePhone ann, ben;
        world.app.run(1);
        const double before = world.chips(ann) + world.chips(ben);
        ann.play("play.apply", Value::of({{"id", 2}}));
        ben.play("play.apply", Value::of({{"id", 2}}));
        // Ann's line breaks right after she asked. She asks again with the same askId when she is
        // back, and must be neither charged nor seated twice.
        if (round % 2 == 0) ann.hangUp(1);
        world.app.run(4);
        REQUIRE(ann.isPlaying());
        REQUIRE(ben.isPlaying());
        CHECK(ann.match["enemy"]["uid"].text() == ben.uid);
        CHECK(ann.match["player"].whole() + ben.match["player"].whole() == 1);
        CHECK(world.chips(ann) + world.chips(ben) == before - 400);
        if (round > 1) {
            world.net.weather = {.delay = world.app.random.randomf(0, 0.3), .most = 300, .drop = 0.002};
            ann.repeats = ben.repeats = 0.1;
        }
        for (int second = 0; second < 3000 && (ann.isPlaying() || ben.isPlaying()); ++second) {
            world.app.run(1);
            for (BarePhone* one : {&ann, &ben}) {
                // About one turn in 33 takes a phone away, half the time with a broken line, else
                // silently: while it sleeps it drops what arrives, and it hangs up by itself when
                // it wakes.
                if (round == 1 || world.app.random.unit() > 0.03) continue;
                const double away = world.app.random.randomf(0.2, 18);
                world.app.random.unit() < 0.5 ? one->hangUp(away) : one->sleep(away);
            }
        }
        CHECK(ann.result.isText());
        CHECK(ben.result.isText());
        CHECK(ann.result != ben.result);
        // Strokes are rolled on the phones' own tables as well, and no ball that was compared may
        // lie elsewhere than the referee says, not even by one unit.
        CHECK(ann.differences + ben.differences == 0);
        if (round == 1) CHECK(ann.refused + ben.refused == 0);
        MESSAGE(ann.strokes, " + ", ben.strokes, " strokes, ", ann.refused + ben.refused, " refused, ",
                ann.returns + ben.returns, " returns, ",
                std::count(ann.heard.begin(), ann.heard.end(), "play.AIAutoTurn"), " takeovers, ",
                world.app.time(), " s");
        CHECK(world.chips(ann) + world.chips(ben) == before);
        CHECK(world.chips(ann.result.text() == "win" ? ann : ben) == before / 2 + 200);
    }
}

TEST_CASE("who finds nobody plays somebody like a player") {
    World world;
    BarePhone ann;
    world.app.run(1);
    Value cancelled;
    ann.ask("play.apply", Value::of({{"id", 1}}), [&](const Value& reply) { cancelled = reply; });
    world.app.run(1);
    ann.ask("play.cancelApply", Value::of({{"id", 1}}));
    world.app.run(0.2);
    CHECK(cancelled["err"].whole() == 220702);
    CHECK(world.chips(ann) == 3000);

    ann.play("play.apply", Value::of({{"id", 1}}));
    world.app.run(4);
    CHECK_FALSE(ann.isPlaying());
    world.app.run(7);
    REQUIRE(ann.isPlaying());
    const Value enemy = ann.match["enemy"];
    CHECK(enemy["nickname"].text() != "");
    CHECK(records::familyOf(enemy["head"].text()) == "head");
    CHECK(records::familyOf(enemy["currentCueInfo"]["id"].text()) == "cue");
    // The fee of 50 is gone: 3000 - 50 = 2950. Below, the winner takes both fees: 2950 + 100 =
    // 3050.
    CHECK(world.chips(ann) == 2950);
    for (int second = 0; second < 1500 && ann.isPlaying(); ++second) world.app.run(1);
    CHECK(ann.result.isText());
    CHECK(ann.differences == 0);
    CHECK(world.chips(ann) == (ann.result.text() == "win" ? 3050 : 2950));
    CHECK(world.server.players.find(ann.uid)->info()["exp"].number() > 0);
    // Fine shots count once each, for what the referee has seen, and so they are paid for.
    const Room& room = *world.server.keep<Battles>().last(ann.uid)->room;
    const std::vector<Praise>& seen = room.referee().figures(room.seatOf(ann.uid)).praises;
    REQUIRE(!seen.empty());
    const double before = world.chips(ann);
    // Tells of a shot and says whether the server accepted it. Levels count from 1 with the
    // referee and from 0 in messages, hence the level - 1.
    const auto tells = [&](const Praise& shot, int level) {
        const Value one = Value::of({{"type", static_cast<int>(shot.kind)}, {"level", level - 1}});
        return ann.replyTo("play.praise", Value::of({{"praise", one}}))["err"].isNothing();
    };
    for (size_t i = 0; i < seen.size(); ++i) {
        int finest = 0; // of its kind, from here on: a phone that was away may tell of that one next
        for (size_t k = i; k < seen.size(); ++k)
            if (seen[k].kind == seen[i].kind) finest = std::max(finest, seen[k].level);
        // With levels 2, 1, 3 of one kind the finest from the first on is 3, so 4 is refused; then
        // the shot's own level is accepted.
        CHECK_FALSE(tells(seen[i], finest + 1));
        CHECK(tells(seen[i], seen[i].level));
    }
    // All shots have been told by now, so even the lowest level finds none left.
    CHECK_FALSE(tells(seen.back(), 1));
    // The counts are made up. The pay must keep to what the referee saw, which the bound of 15
    // chips a shot below checks.
    const Value praised = Value::of(
        {{"levelID", "10701001"},
         {"praiseInfo", Value::of({{"praiseLevelList", Value::of({{"0", Value::list({2, 1, 0, 900})}})}})}});
    Value paid, task;
    // Asked twice, the chips must each time stand at before plus the sum told, so that a second
    // pay of the same sum would show.
    for (int i = 0; i < 2; ++i) {
        ann.ask("praise.praiseReward", praised.clone(),
                [&](const Value& reply) { paid = reply["data"]["chipNum"]; });
        world.app.run(0.2);
        CHECK(world.chips(ann) == before + paid[1].number());
        CHECK(paid[1].number() <= 5 * 3 * static_cast<double>(seen.size()));
    }
    ann.ask("task.clubTask", Value::of({{"clubId", 1}}), [&](const Value& reply) { task = reply["data"]; });
    world.app.run(0.2);
    CHECK(records::familyOf(task["clubTaskId"].text()) == "clubTask");
    // A card brings another one, once.
    const Value card = Value::of({{"indexType", "taskRenewCard"}, {"index", 0}, {"clubId", 1}});
    give(*world.server.players.find(ann.uid), {"goods", "15802006", "", 1, false});
    // The one card is used up by the first round, so the second must fail and name no task.
    for (const bool isThere : {true, false}) {
        Value changed;
        ann.ask("props.useProps", card, [&](const Value& reply) { changed = reply; });
        world.app.run(0.2);
        CHECK(changed["err"].isNothing() == isThere);
        CHECK((records::familyOf(changed["data"]["clubTaskId"].text()) == "clubTask") == isThere);
    }
    // A room that is too dear.
    world.server.players.find(ann.uid)->info().set("chip", 120);
    Value refused;
    ann.ask("play.apply", Value::of({{"id", 3}}), [&](const Value& reply) { refused = reply; });
    world.app.run(0.2);
    CHECK(refused["err"].whole() == 220701);
}

// A hundred draws, as a single one could differ by luck. The chips are set high enough to pay for
// them all.
TEST_CASE("who pays for another task of a room never gets the same one") {
    World world;
    BarePhone ann;
    world.app.run(1);
    world.server.players.find(ann.uid)->info().set("chip", 100000);
    const Value args = Value::of({{"clubId", 1}});
    std::string task = ann.replyTo("task.clubTask", args)["data"]["clubTaskId"].text();
    for (int i = 0; i < 100; ++i) {
        const std::string next = ann.replyTo("task.resetClubTask", args)["data"]["clubTaskId"].text();
        REQUIRE(records::familyOf(next) == "clubTask");
        CHECK(std::exchange(task, next) != next);
    }
}

// Ann is strong and ben weak, so that there are fine shots to tell of. Nothing here asks for the
// reward: the chips must come by themselves.
TEST_CASE("fine shots are paid for with the match, though nobody asks, and a phone that begins anew hears of "
          "them") {
    World world;
    BarePhone ann(0.9), ben(0.1);
    world.app.run(1);
    for (BarePhone* one : {&ann, &ben}) one->play("play.apply", Value::of({{"id", 1}}));
    world.app.run(5);
    REQUIRE(ann.isPlaying());
    const double before = world.chips(ann);
    Battle& battle = *world.server.keep<Battles>().last(ann.uid);
    const int seat = battle.room->seatOf(ann.uid);
    const std::vector<Praise>& seen = battle.room->referee().figures(seat).praises;
    const auto tell = [&](const Praise& shot) {
        const Value one = Value::of({{"type", static_cast<int>(shot.kind)}, {"level", shot.level - 1}});
        return ann.replyTo("play.praise", Value::of({{"praise", one}}));
    };
    size_t told = 0;
    while (!battle.room->isOver()) {
        world.app.run(1);
        if (told < seen.size() && !battle.room->isOver()) tell(seen[told++]);
    }
    REQUIRE(told > 0);
    const auto praiseChips = [&] {
        return world.server.players.find(ann.uid)->part("praised")[battle.room->plan().id].number();
    };
    const double paid = praiseChips();
    CHECK(paid > 0);
    // What was read as before already lacks the fee of 50, so a win adds both fees, 100.
    CHECK(world.chips(ann) == before + (battle.room->winner() == seat ? 100 : 0) + paid);
    const Value list = battle.room->standing(seat)["praiseInfo"]["praiseLevelList"];
    int listed = 0;
    for (int level = 1; level <= 4; ++level) listed += list["0"][level].whole();
    CHECK(listed == static_cast<int>(told));
    // The last one's word comes behind the end.
    if (told < seen.size()) {
        const double said = tell(seen[told])["chip"].number();
        CHECK(said == world.chips(ann));
        CHECK(praiseChips() > paid);
    }
}

TEST_CASE("a fine shot that is told while the disk is full is paid for as soon as there is room") {
    World world;
    BarePhone ann(0.9), ben(0.1);
    world.app.run(1);
    for (BarePhone* one : {&ann, &ben}) one->play("play.apply", Value::of({{"id", 1}}));
    world.app.run(5);
    for (int second = 0; second < 3000 && ann.isPlaying(); ++second) world.app.run(1);
    const Room& room = *world.server.keep<Battles>().last(ann.uid)->room;
    const std::vector<Praise>& seen = room.referee().figures(room.seatOf(ann.uid)).praises;
    REQUIRE(!seen.empty());
    const double before = world.chips(ann);
    const Value shot = Value::of({{"type", static_cast<int>(seen[0].kind)}, {"level", seen[0].level - 1}});
    // Plays a full disk. The hook belongs to Database and not to this World, so it has to be taken
    // back before the test ends, or later tests would find no room either.
    Database::hasRoom = [] { return false; };
    ann.ask("play.praise", Value::of({{"praise", shot}}));
    world.app.run(0.5);
    Database::hasRoom = nullptr;
    CHECK(world.chips(ann) == before);
    world.app.run(5);
    const Value reply = ann.replyTo("praise.praiseReward", Value::of({{"levelID", "10701001"}}));
    CHECK(reply["data"]["chipNum"][1].number() > 0);
    CHECK(world.chips(ann) == before + reply["data"]["chipNum"][1].number());
}

TEST_CASE("who isn't there, or can't pay any more, is no longer looked for, and is told so") {
    World world;
    BarePhone ann;
    world.app.run(1);
    ann.play("play.apply", Value::of({{"id", 1}}));
    world.app.run(1);
    SUBCASE("the line was gone for long") {
        ann.hangUp(40);
        world.app.run(45);
        CHECK(world.chips(ann) == 3000);
    }
    SUBCASE("the chips have gone elsewhere") {
        world.server.players.find(ann.uid)->info().set("chip", 49);
        world.app.run(1);
        CHECK(world.chips(ann) == 49);
    }
    // Searching ends only with an answer, so the phone has been told; a refusal other than 0 is
    // the reason it got.
    CHECK_FALSE(ann.isSearching());
    CHECK(ann.refusal != 0);
}

TEST_CASE("friends meet by name or by the number of a room") {
    World world;
    BarePhone ann, ben, eve;
    world.app.run(1);
    Value room, entered;
    ann.ask("room.createRoom", {}, [&](const Value& reply) { room = reply["value"]; });
    ann.ask("friend.statusFriend", Value::of({{"type", "wechatBattleMatch"}}));
    world.app.run(0.2);
    const std::string number = std::to_string(room.whole());
    // A loose reading would take these for numbers: 1e3 for 1000, and the blank before the right
    // one would be skipped. With a 0 behind it the number is another one.
    for (const std::string& typed : {std::string("1e3"), " " + number, number + "0"}) {
        ben.ask("room.friendEnterRoom", Value::of({{"roomId", typed}}),
                [&](const Value& reply) { entered = reply; });
        world.app.run(0.2);
        CHECK(entered["err"].truth());
    }
    ben.ask("room.friendEnterRoom", Value::of({{"roomId", number}}),
            [&](const Value& reply) { entered = reply; });
    world.app.run(0.2);
    CHECK(entered["uid"].text() == ann.uid);
    const auto invite = [](BarePhone& one, const BarePhone& other) {
        one.play("play.friendApply", Value::of({{"level", 9}, {"uid", other.uid}}));
    };
    // One side's wish starts nothing. Ben and eve both want ann; only when she names ben do these
    // two sit down.
    invite(ben, ann);
    invite(eve, ann);
    world.app.run(0.5);
    CHECK_FALSE(ben.isPlaying());
    invite(ann, ben);
    world.app.run(0.5);
    REQUIRE(ann.isPlaying());
    CHECK(ben.match["enemy"]["uid"].text() == ann.uid);
    CHECK_FALSE(eve.isPlaying());
    world.app.run(1);
    ann.ask("play.give_up");
    for (int second = 0; second < 30 && (ann.isPlaying() || ben.isPlaying()); ++second)
        world.app.run(1); // phones let the balls of a break rest first
    CHECK(ann.result.text() == "lose");
    CHECK(ben.result.text() == "win");
}

TEST_CASE("when all numbers are taken, the next room waits for the first that is free") {
    World world;
    BarePhone ann;
    world.app.run(1);
    auto& rooms = world.server.keep<FriendRooms>();
    for (size_t i = FriendRooms::first; i <= FriendRooms::last; ++i) rooms.open(std::to_string(i));
    const auto ask = [&] { return ann.replyTo("room.createRoom"); };
    CHECK(ask()["err"].truth());
    const std::string owner = rooms.owner("1234");
    rooms.close(owner);
    CHECK(ask()["value"].whole() == 1234);
    CHECK(rooms.owner("1234") == ann.uid);
    ann.hangUp(2000); // and doesn't come back in time
    world.app.run(1000);
    CHECK(rooms.owner("1234") == "");
}

TEST_CASE("the grand prix pays the ante as often as the match was worth, once") {
    World world;
    BarePhone ann(0.9), ben(0.1);
    world.app.run(1);
    ann.play("play.applyGrand", Value::of({{"id", "13301001"}}));
    ben.play("play.applyGrand", Value::of({{"id", "13301001"}}));
    world.app.run(5);
    REQUIRE(ann.isPlaying());
    Value status;
    ann.ask("play.getIsGamingStatus", {}, [&](const Value& reply) { status = reply["data"]; });
    world.app.run(0.2);
    CHECK(status["pvpType"].text() == "grand");
    CHECK(status["pvpTypeId"].text() == "13301001");
    CHECK(status["info"]["gameId"] == ann.match["gameId"]);
    for (int second = 0; second < 3000 && (ann.isPlaying() || ben.isPlaying()); ++second) world.app.run(1);
    world.app.run(1);
    CHECK(world.chips(ann) + world.chips(ben) == 6000);
    for (BarePhone* one : {&ann, &ben}) {
        // The settlement has a part for the winner and one for the loser, picked by the phone's
        // own result; its currency is below 0 for who lost.
        const Value outcome = one->settled[one->result.text()];
        CHECK(world.chips(*one) == 3000 + outcome["currency"].number());
        CHECK(std::abs(outcome["currency"].number()) >= 100);
        Value again, place;
        one->ask("grand.settle", Value::of({{"gameId", one->match["gameId"]}}),
                 [&](const Value& reply) { again = reply["data"]["settleInfo"]; });
        world.app.run(0.2);
        CHECK(again["settleData"].same(one->settled));
        CHECK(again["result"] == one->result);
        world.server.players.find(one->uid)->info().set("nickname", one->uid);
        one->ask("rank.getUserGrandDailyRank", {}, [&](const Value& reply) { place = reply["rankData"]; });
        world.app.run(61);
        CHECK(place["rankValue"].number() == outcome["grandScore"].number());
    }
    Value board;
    ann.ask("rank.getGrandDailyRank", Value::of({{"start", 1}, {"count", 30}}),
            [&](const Value& reply) { board = reply["rank"]; });
    world.app.run(0.2);
    REQUIRE(board.size() == 2);
    CHECK(board[1]["rankValue"].number() >= board[2]["rankValue"].number());
}

TEST_CASE("a server that ends during a match gives the fees back, once") {
    TestFolder folder;
    ServerSettings settings;
    settings.file = "data://players.db";
    std::string uid;
    {
        // The block ends the first server while the match runs; the second world reads the same
        // file.
        World world(settings);
        BarePhone ann;
        world.app.run(1);
        uid = ann.uid;
        ann.play("play.apply", Value::of({{"id", 1}}));
        world.app.run(11);
        CHECK(world.chips(ann) == 2950);
    }
    World world(settings);
    const Player& player = *world.server.players.find(uid);
    CHECK(player.info()["chip"].number() == 2950);
    for (int i = 0; i < 2; ++i) {
        // The second call must find nothing left to give back: 2950, 3000, 3000.
        world.server.keep<Battles>().giveBack(player);
        CHECK(player.info()["chip"].number() == 3000);
    }
}

TEST_CASE("when a board closes its first places get their prizes, once, whatever ends meanwhile") {
    World world;
    constexpr double noon = 20000.5 * 86400; // of a Friday
    world.app.setWallTime(noon);
    BarePhone ann, ben, eve;
    world.app.run(1);
    const auto points = [&](const BarePhone& phone, double amount) {
        Boards::add(*world.server.players.find(phone.uid), Boards::grandPoints, amount);
    };
    const auto letters = [&](const BarePhone& phone) {
        return world.server.players.find(phone.uid)->part("mails").size();
    };
    const int before = letters(ann);
    points(ann, 50), points(ben, 900), points(eve, 10);
    // Only the first tenth is paid.
    BarePhone dan;
    world.app.run(1);
    points(dan, 9);
    // With ann, ben, eve and dan these make 34 players. A tenth of that is 3.4, so three are paid
    // and dan, the fourth with 9 points, is not.
    for (int i = 0; i < 30; ++i) Boards::add(world.server.players.create(false), Boards::grandPoints, 1);
    world.app.run(70);
    CHECK(letters(ben) == before);

    // Midnight is 43200 s after noon, so the new day is 100 s old.
    world.app.setWallTime(noon + 43300); // after midnight
    // These come on the new day, before the board has had time to close the old one. They must not
    // count for it: ben stays first with 900, ann second with 50.
    points(ann, 5000);
    world.app.run(70);
    const auto prize = [&](const BarePhone& phone) {
        return world.server.players.find(phone.uid)->part("mails")[1]["reward"][1]["num"].whole();
    };
    CHECK(prize(ben) == 50000);
    CHECK(prize(ann) == 30000);
    CHECK(prize(eve) == 20000);
    points(ben, 1);
    // A second Boards on the same server must learn from what is kept there that the day is paid.
    Boards anew(world.server); // as after a new start
    world.app.run(130);
    for (const BarePhone* phone : {&ann, &ben, &eve}) CHECK(letters(*phone) == before + 1);
    CHECK(letters(dan) == before);
}

TEST_CASE("a board whose clock was ahead pays no day twice, and goes on when that is put right") {
    // What the clock shows day by day, and how many prizes have come by then.
    const std::vector<std::pair<int, int>> yearsAhead{{3000, 0}, {0, 0}, {1, 1}},
        aDayAhead{{0, 0}, {1, 1}, {0, 1}, {1, 1}, {2, 2}};
    // Each pair is the day shown and the letters in all by then. In aDayAhead the clock goes from
    // day 1 back to 0 and to 1 again, and the count stays 1 until day 2 brings the second.
    for (const auto& days : {yearsAhead, aDayAhead}) {
        World world;
        const double noon = 20000.5 * 86400;
        BarePhone ann;
        world.app.run(1);
        const auto letters = [&] { return world.server.players.find(ann.uid)->part("mails").size(); };
        const int before = letters();
        world.server.keep<Boards>();
        for (const auto& one : days) {
            CAPTURE(one.first);
            world.app.setWallTime(noon + one.first * 86400.0);
            world.app.run(61);
            CHECK(letters() == before + one.second);
            // Played after the check, so that the day has something to pay when it closes. Ann's
            // 50 against ten new players with 1 keep her first; a tenth of 11 players is 1.1, so
            // there is one prize.
            Boards::add(*world.server.players.find(ann.uid), Boards::grandPoints, 50);
            for (int i = 0; i < 10; ++i)
                Boards::add(world.server.players.create(false), Boards::grandPoints, 1);
        }
    }
}

TEST_CASE("a server that starts anew pays no more prizes, though who won them has played on") {
    World world;
    const double noon = 20000.5 * 86400;
    world.app.setWallTime(noon);
    BarePhone first;
    world.app.run(1);
    std::vector<std::string> players; // the last one is behind all prizes
    for (int i = 0; i < 51; ++i) players.push_back(world.server.players.create(false).uid);
    // As many players as most says play on that day, with 1000, 999 and so on, down to 950 for
    // player 50.
    const auto play = [&](size_t most, int day) {
        world.app.setWallTime(noon + day * 86400.0);
        for (size_t i = 0; i < most; ++i)
            Boards::add(*world.server.players.find(players[i]), Boards::grandPoints,
                        1000.0 - static_cast<double>(i));
        world.app.run(61);
    };
    const auto letters = [&](size_t one) {
        return world.server.players.find(players[one])->part("mails").size();
    };
    const int before = letters(50);
    // Player 50 plays on day 0 only, the others on all three days. Were day 0 closed again with
    // those who haven't played since, he alone would be left on it and win.
    for (int day = 0; day < 3; ++day) play(day == 0 ? 51 : 50, day);
    CHECK(letters(0) > before);
    Boards anew(world.server);
    world.app.run(61);
    CHECK(letters(50) == before);
}

TEST_CASE("a board tells how far everybody has moved since yesterday, also after a new start") {
    World world;
    constexpr double tuesday = 20004.5 * 86400;
    world.app.setWallTime(tuesday);
    BarePhone ann, ben, eve;
    world.app.run(1);
    const auto points = [&](const BarePhone& phone, double amount) {
        Boards::add(*world.server.players.find(phone.uid), Boards::grandPoints, amount);
    };
    points(ann, 50), points(ben, 20);
    world.app.run(61);
    world.app.setWallTime(tuesday + 86400);
    // Lets the board close the first day with ann before ben, the order from which the changes are
    // counted.
    world.app.run(61);
    // The week adds up: ben has 20 + 100 = 120, eve 70, ann 50. Ben goes from place 2 to 1, ann
    // from 1 to 3, and eve is new.
    points(ben, 100), points(eve, 70);
    world.app.run(61);
    Boards anew(world.server);
    for (Boards* boards : {&world.server.keep<Boards>(), &anew}) {
        const Value week = boards->places("19301002", 1, 10)["rank"];
        // A change is the new place less the old one, so going up is negative: ben 1 - 2 = -1, ann
        // 3 - 1 = 2.
        CHECK(week[1]["indexChange"].whole() == -1);
        CHECK(week[2]["indexChange"].isNothing()); // wasn't there
        CHECK(week[3]["indexChange"].whole() == 2);
        CHECK(boards->placeOf("19301002", *world.server.players.find(ann.uid))["indexChange"].whole() == 2);
    }
}
