#include "game/frame/formula.h"

#include <doctest/doctest.h>

static bool operator==(Point a, Point b) {
    return a.x == b.x && a.y == b.y;
}

TEST_CASE("the head spot is where every frame says it is") {
    CHECK(formula::table2ccs(-216, 0) == Point{264, -266});
    CHECK(formula::ccs2table(264, -266) == Point{-216, 0});
    CHECK(formula::table2physics(-216, 0) == Point{-29491, 0}); // up, not away from zero
    CHECK(formula::table2dravik(-216, 10) == Point{264, 364});
    CHECK(formula::physics2dravik(65536, -65536) == Point{960, 854});
}
