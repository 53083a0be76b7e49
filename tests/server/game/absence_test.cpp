// Whoever is away from a match, for however long, finds it where it stands, and has its result.
#include "engine/io/files.h"
#include "server/game/battles.h"
#include "tests/server/game/bare_phone.h"
#include "tests/server/game/phone.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

// Tries each mode with each absence, each pair in a world of its own, so that no chips or matches
// are left over from the one before.
TEST_CASE("a match of any mode ends alike for both, though one was cut off, or the game was closed") {
    struct Mode {
        std::string cmd;
        Value args;
        bool isAgainstHouse = false;
    };
    const Mode modes[] = {{"play.apply", Value::of({{"id", 1}})},
                          {"play.friendApply", Value::of({{"level", 9}})},
                          {"play.applyLadder", Value::of()},
                          {"play.applyGrand", Value::of({{"id", "13301001"}})},
                          {"play.applyPhonefee", Value::of({{"phonefeeId", "13401001"}})},
                          {"famous.applyFamous", Value::of({{"levelID", "11001001"}}), true}};
    struct Absence {
        std::string name;
        double seconds;
        bool isClosed;
    };
    const Absence absences[] = {{"cut for 5 s", 5, false}, {"cut for 40 s", 40, false}, {"closed", 50, true}};
    for (const Mode& mode : modes)
        for (const Absence& absence : absences) {
            CAPTURE(mode.cmd);
            CAPTURE(absence.name);
            World world;
            world.server.settings.grown = mode.isAgainstHouse;
            world.app.setWallTime(1798027200); // noon
            BarePhone ann(0.6), ben(0.6);
            world.app.run(1);
            const auto play = [&](BarePhone& one, const BarePhone& other) {
                // A clone, because set would otherwise leave the other's uid in the table of modes
                // for the next pair.
                const Value args = mode.args.clone();
                args.set("uid", other.uid);
                one.play(mode.cmd, args);
            };
            play(ann, ben);
            // Against the house ann alone asks, and ben only stands by.
            if (!mode.isAgainstHouse) play(ben, ann);
            world.app.run(8);
            REQUIRE(ann.isPlaying());
            const std::string id = ann.match["serverid"].text();
            world.app.run(30);
            // A match that is over within these 30 s leaves nothing to be away from.
            if (!ann.isPlaying()) continue;
            // A closed game forgets its match and logs in anew; a cut line keeps the match and
            // resumes.
            absence.isClosed ? ann.restart(absence.seconds) : ann.hangUp(absence.seconds);
            // The 3 s more are for dialling, logging in and taking the match up again.
            world.app.run(absence.seconds + 3);
            const Battle* battle = world.server.keep<Battles>().last(ann.uid);
            // A closed phone has its serverid only from what the server told it after the login,
            // so this shows that it was led back to the same match.
            if (!battle->room->isOver()) CHECK(ann.match["serverid"].text() == id);
            for (int second = 0; second < 3000 && (ann.isPlaying() || ben.isPlaying()); ++second)
                world.app.run(1);
            world.app.run(1);
            for (const BarePhone* one : {&ann, &ben}) {
                const Player& player = *world.server.players.find(one->uid);
                // Ben has no match against the house, and a closed phone may come back when its
                // match is already over.
                if (!one->match.isTable()) continue;
                CHECK(one->result == player.part("lastMatch")["result"]);
                CHECK(one->chips == player.info()["chip"].number());
                CHECK(one->differences == 0);
            }
            if (!mode.isAgainstHouse) CHECK(ann.result != ben.result);
        }
}

TEST_CASE("a server that begins anew still tells of the match that the house has just played to its end") {
    TestFolder folder;
    App app;
    MemoryNetwork net;
    files::setRoots({"build/package", folder.path});
    ServerSettings settings;
    settings.file = "data://players.db";
    auto server = std::make_unique<GameServer>(settings);
    REQUIRE(server->start() == "");
    Phone ann(app);
    const Value in = ann.ask("user.guest"), wish = Value::of({{"id", 1}, {"askId", 1}, {"answered", 0}});
    ann.connection->sendRequest([](const Value&) {}, "play.apply", wish);
    app.run(1);
    net.weather.silent = true; // the answer is lost
    const auto last = [&] { return server->keep<Battles>().last(in["uid"].text()); };
    for (int second = 0; second < 3000 && !(last() && last()->room->isOver()); ++second) app.run(1);
    REQUIRE(last());
    // Copied, as the room goes with its server.
    const std::string first = last()->room->plan().id;
    // The old server has to go first: make_unique would build the new one while the old still
    // lived on the same file.
    server = nullptr;
    server = std::make_unique<GameServer>(settings);
    REQUIRE(server->start() == "");
    net.weather.silent = false;
    ann.dial();
    ann.ask("conn.resume", Value::of({{"sid", in["sid"]}}));
    // The same askId again: the new server has to answer with the match that was already played,
    // not with a new one.
    CHECK(ann.ask("play.apply", wish)["serverid"].text() == first);
}
