#include "bare_phone.h"
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/leagues.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

#include <ctime>

namespace {

// A day of January 2027, which has a Saturday on the 16th, on the clock of wherever this runs.
double localTime(int day, int hour) {
    std::tm moment{};
    moment.tm_year = 127, moment.tm_mday = day, moment.tm_hour = hour, moment.tm_isdst = -1;
    return static_cast<double>(std::mktime(&moment));
}
constexpr int fee = 500;

struct Hall {
    Hall() {
        app.setWallTime(localTime(16, 12)); // all cups are open
        files::setRoots({"build/package", files::roots().data});
        server = std::make_unique<GameServer>(ServerSettings{});
        REQUIRE(server->start() == "");
    }

    TestFolder folder;
    App app;
    MemoryNetwork net;
    std::unique_ptr<GameServer> server;

    double chips(const BarePhone& phone) { return server->players.find(phone.uid)->info()["chip"].number(); }
    int enrol(BarePhone& phone, int mode = 1) {
        int result = -1;
        phone.ask("play.applyLeague", Value::of({{"room", 8}, {"id", mode}}),
                  [&](const Value& reply) { result = reply["err"].whole(); });
        app.run(0.3);
        return result;
    }
    bool await(double seconds, const std::function<bool()>& holds) {
        for (double waited = 0; waited < seconds; waited += 0.5) {
            if (holds()) return true;
            app.run(0.5);
        }
        return holds();
    }
};

} // namespace

TEST_CASE("a cup lets in whom it can, and nobody out once it has begun") {
    Hall hall;
    BarePhone ann;
    hall.app.run(1);
    const auto at = [&](int day, int hour, int cup) {
        hall.app.setWallTime(localTime(day, hour));
        const int refusal = hall.enrol(ann, cup);
        ann.ask("play.cancelLeague");
        hall.app.run(0.3);
        return refusal;
    };
    CHECK(at(15, 9, 1) == 320101);
    CHECK(at(15, 10, 1) == 0);
    CHECK(at(15, 22, 1) == 320101);
    CHECK(at(15, 12, 3) == 320101); // a Friday
    CHECK(at(15, 12, 2) != 0);      // too dear
    CHECK(at(15, 12, 4) != 0);      // there is none
    hall.server->players.find(ann.uid)->info().set("gem", 25);
    CHECK(at(17, 3, 3) == 0);
    CHECK(hall.chips(ann) == 3000);

    hall.app.setWallTime(localTime(16, 12));
    REQUIRE(hall.enrol(ann) == 0);
    REQUIRE(hall.await(30, [&] { return hall.chips(ann) == 3000 - fee; }));
    int refusal = 0;
    ann.ask("play.cancelLeague", {}, [&](const Value& reply) { refusal = reply["err"].whole(); });
    hall.app.run(0.3);
    CHECK(refusal == 320102);
    CHECK(hall.chips(ann) == 3000 - fee);
}

TEST_CASE("a tester's league fills at once, and nobody else's does") {
    Hall hall;
    BarePhone ann;
    hall.app.run(1);
    const auto fill = [&] {
        Value reply;
        ann.ask("play.newEightLeagueAI", Value::of({{"id", 1}, {"room", 8}}),
                [&](const Value& one) { reply = one; });
        hall.app.run(0.1);
        return reply;
    };
    REQUIRE(hall.enrol(ann) == 0);
    CHECK(fill()["err"].whole() == errors::unknownCommand);
    hall.server->settings.testers = {ann.uid};
    CHECK(fill()["data"]["added"].whole() == 7);
    CHECK(hall.await(1, [&] { return hall.chips(ann) == 3000 - fee; }));
    CHECK(fill()["err"].whole() == 320102);
}
