// Orders for money, while lines break, phones die and the server is killed: what was paid for comes once.
#include "engine/net/memory_network.h"
#include "server/game/orders.h"
#include "tests/support/folder.h"
#include "tools/torture/buyer.h"

#include <doctest/doctest.h>

#include <cstdlib>

using namespace torture;

// QUORVEL_ORDERS=10000 makes so many of them; tools/torture does it with processes that are killed.
TEST_CASE("each paid order is delivered exactly once, and no unpaid one ever") {
    // Unset, the variable leaves 600 orders, and atoi turns text that isn't a number into 0.
    const char* wanted = std::getenv("QUORVEL_ORDERS");
    const size_t most = wanted ? static_cast<size_t>(std::atoi(wanted)) : 600;
    TestFolder folder;
    files::setRoots({"build/package", folder.path + "/data"});
    ServerSettings settings;
    settings.file = "data://players.db";
    settings.playMoney = true;
    App app;
    MemoryNetwork net;
    std::unique_ptr<GameServer> server;
    std::unique_ptr<Buyer> phone;
    Orders orders;
    std::set<std::string> untold; // payments of which the server hasn't heard
    const auto startServer = [&] {
        // The old server must be gone before make_unique builds the next, or both would have the
        // same database file open at once.
        server = nullptr;
        server = std::make_unique<GameServer>(settings);
        REQUIRE(server->start() == "");
        server->players.setFlushing(false);
        addBuyer(*server, "ann");
    };
    const auto startPhone = [&] {
        phone = nullptr;
        const auto pay = [&](const std::string& id) {
            const bool isPaid = app.random.unit() > 0.2;
            // The first draw for an id stands: asked again, emplace adds nothing and the stored
            // answer goes back, so an unpaid order can't become paid by a second try. Only a new,
            // paid id enters untold.
            if (orders.paid.emplace(id, isPaid).second && isPaid) untold.insert(id);
            return orders.paid[id];
        };
        phone = std::make_unique<Buyer>("ann", "127.0.0.1:7710", pay,
                                        [&](const std::string& id) { ++orders.deliveries[id]; });
    };
    const auto storeTells = [&] {
        const std::string uid = server->players.named("account", "ann")->uid;
        // A payment stays in the set until orderPaid returns true, so a later call tells it again,
        // to whichever server runs by then.
        std::erase_if(untold, [&](const std::string& id) { return orderPaid(*server, uid, id); });
    };
    startServer();
    startPhone();
    // The bound on rounds ends the test even if orders stop coming.
    for (int round = 0; orders.paid.size() < most && round < 100000; ++round) {
        net.weather = {0.02 * app.random.unit(), 0, 0.01, 0.05, 0, false};
        for (int i = 0; i < 5; ++i) app.run(app.random.unit() * 0.6), storeTells();
        switch (app.random.whole(0, 5)) {
        case 0:
            startServer();
            break;
        case 1:
            startPhone();
            break;
        case 2:
            net.cut();
            break;
        default:
            break;
        }
    }
    net.weather = {};
    phone->resting = true;
    // Each telling is followed by time to deliver, the last one too.
    for (int i = 0; i < 10; ++i) storeTells(), app.run(10);
    CHECK(compare(server->players, "ann", orders) == "");
    MESSAGE(orders.paid.size(), " orders, ", orders.deliveries.size(), " heard of");
    // About four in five are paid, near 480 of 600, so asking for more than 300 leaves room for
    // chance.
    CHECK(orders.deliveries.size() > most / 2);
    // Its callbacks refer to orders and untold, which are declared after it and would be destroyed
    // first.
    phone = nullptr;
}
