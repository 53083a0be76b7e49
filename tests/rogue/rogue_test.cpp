/*
 * Runs a server and a Rogue against each other in one process, and fails for each outcome whose
 * gain isn't empty.
 */
#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/server.h"
#include "tools/rogue/rogue.h"

#include <doctest/doctest.h>

#include <ctime>

TEST_CASE("a changed client gains what it has earned, and no more") {
    App app;
    std::tm noon{}; // when all cups can be played for
    // The -1 leaves it to mktime whether summer time holds.
    noon.tm_year = 127, noon.tm_mday = 16, noon.tm_hour = 12, noon.tm_isdst = -1;
    app.setWallTime(static_cast<double>(std::mktime(&noon)));
    MemoryNetwork net;
    files::setRoots({"build/package", files::roots().data});
    ServerSettings settings;
    settings.grown = true;
    GameServer server(settings);
    REQUIRE(server.start() == "");
    // The Rogue is given the means to turn frames while it waits.
    rogue::Rogue rogue("127.0.0.1", server.port(), [&] { app.frame(1.0 / 60); });
    REQUIRE(rogue.isIn());
    for (const rogue::Rogue::Outcome& one : rogue.run()) {
        CAPTURE(one.attack);
        CHECK(one.gained == "");
    }
}
