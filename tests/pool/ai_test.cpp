#include "pool/ai.h"

#include "table.h"

#include <doctest/doctest.h>

#include <random>

using namespace pool;

namespace {

struct Played {
    Match match;
    int shots = 0;
    int cleared = 0; // 1: the player who met the open table first won in that visit
};

// A whole match by the book: whatever the computer plays has to be taken by the table.
Played play(std::array<double, 2> strengths, uint64_t seed) {
    std::mt19937_64 dice(seed);
    const Chance chance = std::ref(dice);
    Physics table;
    REQUIRE(table.init(rack(chance)));
    Contacts contacts;
    Played played;
    Match& match = played.match;
    int visits = 0;
    for (; match.winner == -1 && played.shots < 300; ++played.shots) {
        const int player = match.player;
        const double strength = strengths[player];
        const Balls wanted = target(match);
        Hit hit;
        if (match.hand == Hand::none) {
            hit = doAI(table, wanted, strength, chance);
        } else {
            const Placed placed = positFreeBall(table, wanted, strength, match.hand, chance);
            if (match.hand == Hand::behindLine) CHECK(placed.spot.x <= places(-216));
            REQUIRE(table.freeBall(placed.spot.x, placed.spot.y, 0));
            hit = placed.hit;
        }
        CHECK(hit.force <= table.getConstants().HIT_MAX);
        REQUIRE(table.hit(hit));
        table.run(contacts);
        const bool breaking = match.untouched;
        const Ruling ruling = judge(match, contacts);
        match = ruling.next;
        putBack(table, ruling.spotted);
        CHECK(table.getMapFlag() == match.off);
        if (!breaking && (match.player != player || match.winner != -1) && ++visits == 1)
            played.cleared = match.winner == player;
    }
    return played;
}

} // namespace

TEST_CASE("the computer plays whole matches against itself, and strength tells") {
    int cleared = 0, won = 0;
    for (uint64_t seed = 1; seed <= 10; ++seed) {
        const Played best = play({1, 1}, seed);
        CHECK(best.match.winner != -1);
        cleared += best.cleared;
        const Played unequal = play({0, 0.6}, seed);
        CHECK(unequal.match.winner != -1);
        won += unequal.match.winner;
    }
    CHECK(cleared > 5);
    CHECK(won > 7);
    CHECK(play({0, 0}, 1).match.winner != -1);
}
