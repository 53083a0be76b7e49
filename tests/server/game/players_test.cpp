/*
 * Damages one player's row in the database and checks that it keeps out its own player alone: the
 * name stays unavailable, while others are still found, counted, brought up to date and saved.
 */
#include "server/game/players.h"

#include "engine/core/app.h"
#include "tests/support/folder.h"

#include <doctest/doctest.h>

TEST_CASE("a record that can't be read keeps out its own player alone, and nobody takes the name") {
    const TestFolder folder;
    files::setRoots({"build/package", folder.path + "/data"});
    App app;
    const std::string uri = "data://players.db";
    std::string ann, ben;
    {
        Players players(uri);
        ann = players.create(false).uid, ben = players.create(false).uid;
        players.setName(*players.find(ann), "account", "ann");
        players.find(ben)->info().set("guide", 5); // as an older server might have kept it
        REQUIRE(players.save());
    }
    // Done after the first Players has gone, directly in the database, so that the second one
    // meets it on reading.
    Database(files::path(uri)).exec(("UPDATE rows SET body = x'7b7b' WHERE record = " + ann).c_str());
    Players players(uri);
    REQUIRE(players.error() == "");
    CHECK_FALSE(players.named("account", "ann"));
    CHECK(players.isUnreadable());
    CHECK_FALSE(players.named("account", "eve"));
    // The flag tells of the last search, so an unknown name clears it.
    CHECK_FALSE(players.isUnreadable());
    int read = 0;
    players.each("info", [&](const std::string&, const Value& fields) { read += fields.isTable(); });
    CHECK(read == 1);
    Player* other = players.find(ben);
    REQUIRE(other);
    CHECK(other->info()["guide"].isTable());
    other->info().set("chip", 7);
    CHECK(players.save());
    CHECK(players.error() == "");
}
