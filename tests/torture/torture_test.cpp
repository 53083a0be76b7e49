/*
 * Lets two bookers work against a server while chance replaces the server, replaces a booker or
 * cuts the connections, then compares the server's players with the books. The books belong to the
 * test and outlast all of these: bookers report the state of each booking into them, and a
 * successor takes up the numbering there. Before the comparison comes a calm stretch, so that what
 * is under way can settle.
 */
#include "engine/net/memory_network.h"
#include "tests/support/folder.h"
#include "tools/torture/booker.h"

#include <doctest/doctest.h>

using namespace torture;

TEST_CASE("servers and players end at any moment, and no booking is lost or doubled") {
    TestFolder folder;
    ServerSettings settings;
    settings.file = "data://players.db";
    App app;
    MemoryNetwork net;
    std::unique_ptr<GameServer> server;
    std::unique_ptr<Booker> players[2];
    Book books[2];
    const auto startServer = [&] {
        server = nullptr;
        server = std::make_unique<GameServer>(settings);
        REQUIRE(server->start() == "");
        server->players.setFlushing(false); // no disk fails here
        prepare(*server);
    };
    const auto startPlayer = [&](int who) {
        players[who] = nullptr;
        // The map is sorted by number: after 1 to 7 the next booker begins with 8, with an empty
        // book at 1.
        const int next = books[who].gifts.empty() ? 1 : books[who].gifts.rbegin()->first + 1;
        // The callback may come after startPlayer has returned, so it holds a copy of who, but the
        // book by reference.
        players[who] =
            std::make_unique<Booker>(who, "127.0.0.1:7710", next, [&, who](int number, Book::State state) {
                books[who].gifts[number] = state;
            });
    };
    startServer();
    for (const int who : {0, 1}) startPlayer(who);
    for (int round = 0; round < 60; ++round) {
        net.weather = {0.02 * app.random.unit(), 0, 0.01, 0.05, 0, false};
        app.run(app.random.unit() * 8);
        switch (app.random.whole(0, 3)) {
        case 0:
            startServer();
            break;
        case 1:
            startPlayer(static_cast<int>(app.random.whole(0, 1)));
            break;
        default:
            net.cut();
        }
    }
    net.weather = {};
    for (const int who : {0, 1}) players[who]->resting = true;
    app.run(40);
    CHECK(compare(server->players, books) == "");
    int done = 0;
    for (const Book& book : books)
        for (const auto& [number, state] : book.gifts) done += state == Book::done;
    MESSAGE(done, " bookings");
    CHECK(done > 500);
    // Their callbacks write into books, which is declared after players and would be destroyed
    // first.
    for (auto& player : players) player = nullptr;
}
