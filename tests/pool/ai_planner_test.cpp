/*
 * Checks the planner by playing its ideas on real tables. Pots that a Layout offers are struck at
 * the middle and towards both ends of their slack, the tries of a Planner are counted after breaks
 * of rising force, and opposite styles are compared over the same sixteen tables.
 */
#include "pool/ai_planner.h"

#include "tests/pool/table.h"

#include <doctest/doctest.h>

#include <cmath>
#include <random>

using namespace pool;

TEST_CASE("a pot that the planner sees falls, anywhere within its slack") {
    std::mt19937_64 dice(1);
    const auto drawn = [&](double reach) {
        // Gives -reach to reach: a remainder of 500 becomes 0.5 * reach - reach, half the reach to
        // the left.
        return static_cast<int>(static_cast<double>(dice() % 2001) / 1000 * reach - reach);
    };
    int seen = 0, fallen = 0;
    Contacts contacts;
    while (seen < 1000) {
        const int spots[] = {drawn(reachX), drawn(reachY), drawn(reachX), drawn(reachY)};
        Physics table;
        // Spots that the table refuses are drawn again.
        if (!table.init(spots)) continue;
        const Layout layout(table);
        for (const Pot& pot : layout.pots(layout.at(0), ballsOf(Group::solids))) {
            if (std::abs(pot.cut) > 1.1) continue;
            // Each pot is struck three times, so the count may end somewhat above 1000.
            for (const double off : {-0.8, 0.0, 0.8}) {
                Physics copy = table;
                REQUIRE(copy.hit(hitOf({pot.aim + off * pot.slack, 40000}, table.getConstants())));
                copy.run(contacts);
                ++seen;
                for (const Contact& c : contacts)
                    fallen += c.kind == Contact::pocket && c.a == 1 && c.b == pot.pocket;
            }
        }
    }
    // With 1000 strokes seen, at least 951 must have fallen.
    CHECK(fallen > seen * 95 / 100);
}

TEST_CASE("a decision on a crowded table takes a bounded number of tries") {
    std::mt19937_64 dice(1);
    const Skill skill(1);
    Contacts contacts;
    for (int round = 0; round < 12; ++round) {
        Physics table;
        REQUIRE(table.init(rack(std::ref(dice))));
        // Forces from 12000 to 45000.
        REQUIRE(table.hit(12000 + 3000 * round, ONE, 0, 0, 0));
        table.run(contacts);
        Planner planner(table, ballsOf(Group::open), skill);
        planner.best();
        CHECK(planner.tried() <= 230);
    }
}

TEST_CASE("a style is seen at the table") {
    struct Habits {
        double force = 0;
        int tricks = 0, pots = 0;
    };
    // Two balls are left to a player of middling strength.
    const auto habitsOf = [](const Style& style) {
        Habits habits;
        Contacts contacts;
        for (unsigned number = 0; number < 16; ++number) {
            Physics table = racked(number);
            REQUIRE(table.freeBall(places(-216), places(5.0 * number - 40), 0));
            REQUIRE(strike(table, 100, 0));
            table.run(contacts);
            // A cue ball lost in the break comes back, as the planner needs it.
            if (!table.isOnTable(0)) REQUIRE(table.freeBall(places(-216), 0, 0));
            // A set bit means off the table: this brings back 6 and 7 and takes away 1 to 5.
            table.updateMapFlag((table.getMapFlag() & ~0xc0u) | 0x3eu);
            const Skill skill({0.4, style});
            const Idea idea = Planner(table, ballsOf(Group::solids), skill).best();
            habits.force += idea.force;
            habits.tricks += idea.pleasure > 0;
            REQUIRE(table.hit(hitOf(idea, table.getConstants())));
            table.run(contacts);
            // Counts a table once, even if both balls fall.
            habits.pots += !table.isOnTable(6) || !table.isOnTable(7);
        }
        return habits;
    };
    CHECK(habitsOf({.banks = 1}).tricks > habitsOf({.banks = 0.1}).tricks + 2);
    CHECK(habitsOf({.safety = 0}).pots > habitsOf({.safety = 0.95}).pots + 1);
    CHECK(habitsOf({.power = 1}).force > 1.5 * habitsOf({.power = 0.1}).force);
}
