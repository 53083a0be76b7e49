/*
 * Plays the economy of the built package with simulated players and compares the outcome with what
 * the records promise. Town does the playing, and the results are held against expected values
 * within a tolerance, or against a limit. The roots are set before a Town is made or a record is
 * read.
 */
#include "engine/io/files.h"
#include "tools/economy/town.h"

#include <doctest/doctest.h>

using economy::Town;

TEST_CASE("a month brings what its records say; the slot machine feeds nobody, and keeps nobody from the tables") {
    files::setRoots({"build/package", files::roots().data});
    Town town(40);
    for (const Town::Gain& one : town.pass(30)) {
        CAPTURE(one.currency);
        CHECK(one.gained == doctest::Approx(one.expected).epsilon(0.05));
    }
    // The median of a town without habits is the yardstick against which the habits below are
    // measured.
    const double without = town.outcome(Town::none).median;
    for (const Town::Habit habit : {Town::treat, Town::evening, Town::everything}) {
        CAPTURE(habit);
        const Town::Outcome end = town.outcome(habit, without);
        CHECK(end.richer <= 0.5);
        CHECK(end.missed == 0);
    }
}

TEST_CASE("in the long run a gem brings no more chips with luck than in the shop") {
    files::setRoots({"build/package", files::roots().data});
    const RechargeRecord& lucky = record<RechargeRecord>(goods::luckyChips);
    double times = 0, weights = 0;
    // This is a weighted mean: 2 times with weight 3 and 5 times with weight 1 give 11 / 4 = 2.75.
    for (const auto& [one, weight] : lucky.luck) times += one * weight, weights += weight;
    const double expected = times / weights * lucky.counts[0] / lucky.prices[0].second;
    CHECK(expected <= economy::chipsForGem());
    CHECK(Town(1).luckyChipsForGem(5000) == doctest::Approx(expected).epsilon(0.08));
}

TEST_CASE("chips that go through chests and gems come back fewer") {
    files::setRoots({"build/package", files::roots().data});
    CHECK(Town(1).chipsAfterCircle(20000) < 1);
}
