/*
 * Known points are converted between the table, screen and physics coordinates, and points of spin
 * are sorted into areas, all compared exactly.
 */
#include "game/frame/formula.h"

#include <doctest/doctest.h>

// Lets CHECK compare points; there is no tolerance, so the results must be exact.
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

TEST_CASE("a point of spin lies in one of five areas") {
    // The centre ends before 0.2: 0.19 is still area 5, 0.2 is not. On the right the diagonals
    // belong to the side, area 4; on the left they belong to 3 and 1, and only flatter points such
    // as (-0.5, 0.4) to 2.
    const struct {
        double x, y;
        int area;
    } cases[] = {{0.1, 0, 5},     {0, -0.19, 5}, {0.2, 0, 4},    {0.5, 0.5, 4},
                 {0.5, -0.5, 4},  {0, 0.5, 3},   {0, -0.5, 1},   {-0.5, 0.5, 3},
                 {-0.5, -0.5, 1}, {-0.5, 0, 2},  {-0.5, 0.4, 2}, {-0.5, -0.4, 2}};
    for (const auto& one : cases) {
        CAPTURE(one.x);
        CAPTURE(one.y);
        CHECK(formula::getSpinArea(one.x, one.y) == one.area);
    }
}
