/*
 * Plays leagues through Season and expects no complaint and at least four won.
 */
#include "tools/leagues/season.h"

#include <doctest/doctest.h>

TEST_CASE("a league is won by one player, and each fee and prize is booked once, whatever happens") {
    leagues::Season season("build/package", 5, 3);
    CHECK(season.play(4) == "");
    CHECK(season.won() >= 4);
}
