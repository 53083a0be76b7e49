/*
 * Feeds pots and misses to Runs and hand-made contacts to fellExactly, and compares what comes
 * out.
 */
#include "pool/pots.h"

#include <doctest/doctest.h>

using namespace pool;

TEST_CASE("Runs of pots end with a miss, those of numbers with another number") {
    Runs runs;
    runs.miss();
    for (const int ball : {3, 4, 9}) runs.pot(ball);
    runs.miss();
    runs.pot(10);
    runs.miss();
    runs.pot(11);
    // 10, alone between two misses, is gone, while 11 stays as the run still open.
    CHECK(runs.shots == std::vector<Runs::Run>{{3, 4, 9}, {11}});
    CHECK(runs.numbers == std::vector<Runs::Run>{{3, 4}, {9, 10, 11}});
}

TEST_CASE("Just the balls wanted fall, each into its pocket") {
    const Contacts shot = {{Contact::ball, 0, 2, 9}, {Contact::pocket, 2, 5, 9}, {Contact::pocket, 7, 1, 9}};
    // The order of the falls doesn't matter, the pocket does.
    const Fall both[] = {{7, 1}, {2, 5}}, one[] = {{2, 5}}, other[] = {{7, 0}, {2, 5}};
    CHECK(fellExactly(shot, both));
    CHECK_FALSE(fellExactly(shot, one));
    CHECK_FALSE(fellExactly(shot, other));
    CHECK(fellExactly({}, {}));
}
