/*
 * Checks the places of things set out in rows, and the bounds of a day.
 */
#include "game/frame/functions.h"

#include <doctest/doctest.h>

TEST_CASE("rows of things are centred, and a day lies between its midnights") {
    const auto at = publicFuncs::itemPosFactory(5, 3);
    // Five things in rows of three: the full row lies at -10, 0, 10, the remaining two at -5 and
    // 5.
    const double xs[] = {-10, 0, 10, -5, 5}, ys[] = {0, 0, 0, 20, 20};
    for (int i = 0; i < 5; ++i) {
        CHECK(at(i + 1, 10, 20).x == xs[i]);
        CHECK(at(i + 1, 10, 20).y == ys[i]);
    }
    const double start = publicFuncs::getCurDayStartSecs(1.7e9);
    CHECK(start <= 1.7e9);
    CHECK(publicFuncs::getCurDayStartSecs(start) == start);
    CHECK(publicFuncs::getCurDayEndSecs(start + 5) == start + 86400);
}
