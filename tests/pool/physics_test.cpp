#include "pool/physics.h"

#include <doctest/doctest.h>

using namespace pool;

TEST_CASE("A full hit sends the other ball on and comes to rest") {
    Physics table;
    const std::array<int, 4> spots{-ONE / 2, 0, 0, 0};
    REQUIRE(table.init(spots));
    REQUIRE(table.hit(20000, ONE, 0, 0, 0));
    Contacts contacts;
    CHECK(table.run(contacts) > 60);
    CHECK_FALSE(table.isMoving());
    REQUIRE_FALSE(contacts.empty());
    CHECK(contacts[0].kind == Contact::ball);
    CHECK(table.getPosition(1).x != 0);
}
