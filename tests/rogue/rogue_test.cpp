#include "engine/io/files.h"
#include "engine/net/memory_network.h"
#include "server/game/server.h"
#include "tools/rogue/rogue.h"

#include <doctest/doctest.h>

TEST_CASE("a changed client gains what it has earned, and no more") {
    App app;
    MemoryNetwork net;
    files::setRoots({"build/package", files::roots().data});
    ServerSettings settings;
    settings.grown = true;
    GameServer server(settings);
    REQUIRE(server.start() == "");
    rogue::Rogue rogue("127.0.0.1", server.port(), [&] { app.frame(1.0 / 60); });
    REQUIRE(rogue.isIn());
    for (const rogue::Rogue::Outcome& one : rogue.run()) {
        CAPTURE(one.attack);
        CHECK(one.gained == "");
    }
}
