// What the table accepts, refuses and tells.
#include "tests/pool/table.h"

#include <doctest/doctest.h>

#include <climits>

using namespace pool;

TEST_CASE("A stroke that no cue can play is refused") {
    Physics table = laid({{-200, 0}, {100, 0}});
    struct Row {
        std::string name;
        Hit hit;
        bool plays;
    };
    // The direction needs no set length, as INT_MIN by INT_MAX still plays, but it may not be
    // zero. The last two numbers may pass ONE a little, as ONE + 3000 does, yet 2 * ONE is
    // refused. The rows at the ends of int would overflow if they were squared as plain ints.
    for (const Row& row :
         {Row{"full", {52429, ONE, 0, 0, 0}, true}, Row{"a strong cue", {62000, ONE, 0, 0, ONE + 3000}, true},
          Row{"no force", {0, ONE, 0, 0, 0}, false}, Row{"pulled", {-5, ONE, 0, 0, 0}, false},
          Row{"too much force", {200000, ONE, 0, 0, 0}, false},
          Row{"boundless force", {INT_MAX, ONE, 0, 0, 0}, false}, Row{"no aim", {30000, 0, 0, 0, 0}, false},
          Row{"a long aim", {30000, INT_MIN, INT_MAX, 0, 0}, true},
          Row{"beside the ball", {30000, ONE, 0, 2 * ONE, 0}, false},
          Row{"far beside it", {30000, ONE, 0, INT_MIN, INT_MIN}, false}}) {
        CAPTURE(row.name);
        // Each row needs a table at rest, because a hit that is taken leaves its table moving and
        // closed to the next.
        Physics copy = table;
        CHECK(copy.hit(row.hit) == row.plays);
        CHECK(copy.isMoving() == row.plays);
        CHECK_FALSE((row.plays && copy.hit(row.hit))); // not while it moves
    }
    // A set bit means a ball that is off the table, so 1 takes away the cue ball and leaves
    // nothing to strike.
    table.updateMapFlag(1);
    CHECK_FALSE(table.hit(30000, ONE, 0, 0, 0));
}

TEST_CASE("Balls lie only where balls can lie") {
    struct Row {
        std::string name;
        Point spot;
        bool free;
    };
    Physics table = laid({{-200, 0}, {100, 0}});
    // Centres must be 26 apart: (120, 10) is about 22.4 from the ball at (100, 0) and is refused,
    // (126, 0) just touches and is free.
    for (const Row& row : {Row{"the middle", {0, 0}, true}, Row{"on another", {100, 0}, false},
                           Row{"into another", {120, 10}, false}, Row{"against another", {126, 0}, true},
                           Row{"at the rail", {-50, 203}, true}, Row{"in the rail", {-50, 206}, false},
                           Row{"off the table", {-50, 400}, false}, Row{"in a pocket", {440, 230}, false},
                           Row{"in a mouth", {424, 208}, true}, Row{"in a middle mouth", {0, -210}, true},
                           Row{"behind a cushion", {445, 180}, false}, Row{"behind a jaw", {-45, 237}, false},
                           Row{"behind a pocket", {470, 250}, false}}) {
        CAPTURE(row.name);
        Physics copy = table;
        // Moving one ball and laying out the whole table must judge a spot alike. A refusal by
        // either leaves ball 0 where it lay, at -200.
        CHECK(copy.freeBall(places(row.spot.x), places(row.spot.y), 0) == row.free);
        CHECK(copy.init(spotsOf({row.spot, {100, 0}})) == row.free);
        CHECK(distance(at(copy, 0), row.free ? row.spot : Point{-200, 0}) < 0.1);
    }
    CHECK_FALSE(table.freeBall(INT_MAX, INT_MIN, 0));
    // Numbers outside 0 to 15 get a harmless answer, x at zero and w at ONE, instead of a read
    // past the balls.
    for (const int ball : {-1, 16, INT_MAX}) {
        CHECK_FALSE(table.freeBall(0, 0, ball));
        CHECK_FALSE(table.isOnTable(ball));
        CHECK(table.getPosition(ball).x == 0);
        CHECK(table.getRotate(ball).w == ONE);
    }
    // Spots come as x, y pairs for at most 16 balls: 33 is one number too many, and 3 leaves a
    // ball without its y.
    CHECK_FALSE(table.init(std::vector<int>(33)));
    CHECK_FALSE(table.init(std::vector<int>(3)));
}

TEST_CASE("Balls off the table take no part and need no spot") {
    Physics table;
    CHECK_FALSE(table.init(spotsOf({{0, 0}, {0, 0}, {900, 0}})));
    // The same overlap and the same spot at 900 pass now, since bits 1 and 3 take those two balls
    // out of play.
    REQUIRE(table.init(spotsOf({{-100, 0}, {0, 0}, {0, 0}, {900, 0}}), 0b1010));
    // Bits 1 and 3 were given. Bits 4 to 15 are added for the balls that got no spot.
    CHECK(table.getMapFlag() == 0xfffa);
    CHECK(table.sight(ONE, 0).id == 2);

    table.updateMapFlag(0xfffe);
    CHECK(table.sight(ONE, 0).id == -1);
    // Number 2 comes back where it lay, number 1 as near to that as it can.
    table.updateMapFlag(0xfff8);
    CHECK(table.isOnTable(1));
    // Both last lay at (0, 0), so one has to give way by a ball's width, which is just under 26.
    CHECK(distance(at(table, 1), at(table, 2)) > 25.9);
    CHECK(distance(at(table, 1), {0, 0}) < 45);
}

TEST_CASE("A state from elsewhere is imposed whole, whatever lies there") {
    Physics table = laid({{-100, 0}, {0, 0}, {100, 0}});
    REQUIRE(strike(table, 80, 0));
    Contacts contacts;
    table.run(contacts, 20);
    // The balls change places, which one by one they could not.
    const auto spots = spotsOf({{100, 0}, {-100, 0}, {0, 0}, {424, 208}});
    REQUIRE(table.impose(spots, 0xfff0));
    CHECK_FALSE(table.isMoving());
    for (int i = 0; i < 4; ++i) {
        CHECK(table.getPosition(i).x == spots[i * 2]);
        CHECK(table.getPosition(i).y == spots[i * 2 + 1]);
    }
    // A spot beyond the rails is refused, and the state imposed before stays as it was.
    CHECK_FALSE(table.impose(spotsOf({{0, 0}, {0, 300}}), 0));
    CHECK(table.getPosition(0).x == spots[0]);
    // Balls that overlap are no ground for refusal here: they are moved apart until each lies
    // free.
    REQUIRE(table.impose(spotsOf({{0, 0}, {5, 0}, {0, 5}}), 0));
    for (int i = 0; i < 3; ++i) CHECK(table.isFree(table.getPosition(i).x, table.getPosition(i).y, i));
}

TEST_CASE("Contacts are told once, in their order, and none with the last answer") {
    Physics table = laid({{-200, 0}, {0, 0}, {26, 0}, {52, 0}});
    // The three balls in line touch one another, so the blow must be told as 0-1, 1-2, 2-3
    // although it passes through them almost at once.
    REQUIRE(strike(table, 50, 0, 0, -1));
    Contacts contacts, all;
    while (table.update(contacts)) all.insert(all.end(), contacts.begin(), contacts.end());
    // The loop drops whatever comes with the final false, so contacts told there would be lost to
    // callers that loop like this.
    CHECK(contacts.empty());
    REQUIRE(all.size() > 3);
    for (int i = 0; i < 3; ++i) {
        CHECK(all[i].kind == Contact::ball);
        CHECK(all[i].a == i);
        CHECK(all[i].b == i + 1);
        CHECK(all[i].speed > 0);
    }
    const auto cushion =
        std::find_if(all.begin(), all.end(), [](const Contact& c) { return c.kind == Contact::cushion; });
    REQUIRE(cushion != all.end());
    CHECK(cushion->a == 3);
    CHECK(cushion->b == 4);
}

TEST_CASE("A ball that grazes its cushion isn't told as one that bangs into it") {
    for (const double aim : {2.0, 90.0}) {
        Physics table = laid({{-200, 200}});
        REQUIRE(strike(table, 80, aim));
        const int speed = table.getPosition(0).speed;
        Contacts contacts;
        while (table.update(contacts) && contacts.empty()) {
        }
        REQUIRE(contacts.size() == 1);
        // Only the part of the speed that points into the cushion counts: at 2 degrees about 3.5
        // percent of it, at 90 degrees all. The ball starts a few pixels from the rail, so it
        // hardly slows on the way.
        CHECK(contacts[0].speed ==
              doctest::Approx(speed * std::sin(aim * std::numbers::pi / 180)).epsilon(0.05));
    }
}

TEST_CASE("A ball that touches another can leave it without meeting it") {
    for (const double aim : {90.0, 91.0, 180.0, 270.0}) {
        CAPTURE(aim);
        Physics table = laid({{0, 0}});
        // At exactly two radii the balls touch without overlapping. Ball 1 lies towards +x, so
        // none of the four aims brings ball 0 nearer to it.
        REQUIRE(table.freeBall(2 * 1770, 0, 1));
        REQUIRE(strike(table, 20, aim));
        Contacts contacts;
        table.run(contacts, 20);
        CHECK(contacts.empty());
        CHECK(table.getPosition(1).x == 2 * 1770);
    }
}

TEST_CASE("A ball that lies against a cushion is only pressed into it, until it has left it") {
    struct Row {
        std::string name;
        double y, power, aim;
        bool pressed;
    };
    for (const Row& row : {Row{"against it", 202.9, 40, 90, true}, Row{"before it", 200, 40, 90, false}}) {
        CAPTURE(row.name);
        Physics table = laid({{-200, row.y - 40}, {-200, row.y}});
        REQUIRE(strike(table, row.power, row.aim));
        Contacts contacts;
        table.run(contacts);
        int met = 0;
        for (const Contact& c : contacts) {
            // Ball 1 may come back to a cushion later in the run. Just its first meeting can be a
            // press, and just where it lay against the rail from the start.
            if (c.kind != Contact::cushion || c.a != 1) continue;
            CHECK(c.pressed == (row.pressed && met == 0));
            ++met;
        }
        CHECK(met >= 1);
    }
}

TEST_CASE("Two balls that the cue ball meets at once are told so") {
    for (const double aside : {0.0, 4.0}) {
        CAPTURE(aside);
        Physics table = laid({{-200, 0}, {0, 13.1}, {aside, -13.1}});
        REQUIRE(strike(table, 60, 0));
        Contacts contacts;
        table.run(contacts);
        REQUIRE(contacts.size() > 1);
        // Ball numbers here aren't negative, so a sum of zero means that the cue ball made both
        // contacts.
        CHECK(contacts[0].a + contacts[1].a == 0);
        CHECK_FALSE(contacts[0].together);
        // The mark sits on the later contact and ties it to the one before. With the second ball 4
        // pixels further on, the two moments differ.
        CHECK(contacts[1].together == (aside == 0));
    }
}

TEST_CASE("A ball that fell last turns on while it is seen falling") {
    Physics table = laid({{0, 0}, {0, 180}});
    REQUIRE(strike(table, 15, 90));
    Contacts contacts;
    while (table.update(contacts)) {
    }
    REQUIRE_FALSE(table.isOnTable(1));
    const Quaternion fallen = table.getRotate(1), lying = table.getRotate(0);
    // The answer is still false, as nothing on the table moves, yet the call turns the fallen ball
    // on and leaves the lying one alone.
    CHECK_FALSE(table.update(contacts));
    CHECK(std::abs(table.getRotate(1).x - fallen.x) > 100);
    CHECK(table.getRotate(0).x == lying.x);
}

TEST_CASE("Tables are made of their own constants") {
    Constants large;
    large.BALL_R = 4850;
    Physics small = newPhysics(), big = newPhysics(large);
    const auto spots = spotsOf({{-200, 0}, {100, 30}});
    REQUIRE(small.init(spots));
    REQUIRE(big.init(spots));
    // Ball 1 is 30 beside the line of aim. Ordinary balls meet within 26 and pass it by, while the
    // larger radius closes the gap.
    CHECK(small.sight(ONE, 0).id == -1);
    CHECK(big.sight(ONE, 0).id == 1);
}
