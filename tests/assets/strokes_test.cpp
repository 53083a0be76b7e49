// The strokes that records keep: lessons, stages and their films are made of them.
#include "tests/game/rules/packaged.h"

#include "pool/pots.h"

#include <doctest/doctest.h>

#include <cmath>

namespace {
// 480 pixels make one pool::ONE, so 240 become half of it. Fractions are rounded up, and the
// recorded strokes are replayed from places rounded this way.
int units(const Value& pixels) {
    return static_cast<int>(std::ceil(pixels.number() / 480 * pool::ONE));
}

// A ball without a place is off the table.
bool lay(pool::Physics& table, const Value& map) {
    // Ball n has its x at 2n and its y at 2n + 1. A missing ball keeps zeros there and sets bit n
    // of off instead: without balls 1 and 3, off is 2 + 8 = 10.
    std::array<int, 2 * pool::BALLS> spots{};
    unsigned off = 0;
    for (size_t ball = 0; ball < pool::BALLS; ++ball) {
        const Value& spot = map[static_cast<int>(ball)];
        if (spot.isTable())
            spots[2 * ball] = units(spot[1]), spots[2 * ball + 1] = units(spot[2]);
        else
            off |= 1u << ball;
    }
    return table.init(spots, off);
}

// Ball 0 is left out, so a pot recorded for it would not be expected.
std::vector<pool::Fall> fallsOf(const Value& pots) {
    std::vector<pool::Fall> falls;
    for (int ball = 1; ball < pool::BALLS; ++ball)
        if (pots[ball].isNumber()) falls.push_back({ball, pots[ball].whole()});
    return falls;
}
} // namespace

TEST_CASE_FIXTURE(Packaged, "every kept stroke pots just the balls that its record names") {
    int strokes = 0;
    for (const std::string& id : records::idsOf("map")) {
        const Value& record = records::byID(id);
        if (!record["rotationStack"].isTable()) continue;
        CAPTURE(id);
        pool::Physics table;
        REQUIRE(lay(table, record["map"]));
        // The table is laid once per record, and a stroke starts from where the one before left
        // the balls. That is why the order counts and why a refused hit ends the test.
        for (int i = 1; i <= record["rotationStack"].size(); ++i, ++strokes) {
            CAPTURE(i);
            const Value &aim = record["rotationStack"][i], &spin = record["spinStack"][i];
            REQUIRE(table.hit(record["powerStack"][i].whole(), aim[1].whole(), aim[2].whole(), spin[1].whole(),
                              spin[2].whole()));
            pool::Contacts shot;
            table.run(shot);
            CHECK(pool::fellExactly(shot, fallsOf(record["potStack"][i])));
        }
    }
    // Guards against records that hold no strokes, with which the loops would pass unused.
    CHECK(strokes > 250);
    for (const std::string& problem : problems) FAIL_CHECK(problem);
}
