/*
 * Weighs the praises into points and pays them at the rate of their band.
 */
#include "game/rules/praise.h"

#include <algorithm>
#include <cmath>

int praiseChips(const std::array<int, 4>& levels, const std::vector<double>& bases) {
    const Value& scores = records::table("global.praiseScore.praiseScore");
    double points = 0;
    for (int i = 0; i < 4; ++i)
        points += levels[static_cast<size_t>(i)] * scores["praisePoint"][i + 1].number();
    const Value& ranges = scores["praiseRange"];
    int band = 4;
    // Going down, the lowest range above the points wins: with ranges 0, 10, 20, 30 and 15 points,
    // i = 3 gives band 2.
    for (int i = ranges.size(); i >= 1; --i)
        if (points < ranges[i].number()) band = std::max(1, i - 1);
    // The 1e-9 keeps a product that falls just under a whole chip from losing it.
    return static_cast<size_t>(band) > bases.size()
               ? 0
               : static_cast<int>(std::floor(bases[static_cast<size_t>(band) - 1] * points + 1e-9));
}
