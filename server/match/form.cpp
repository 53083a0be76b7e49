#include "server/match/form.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int firstMatches = 10;    // that say too much, one by one, to hold anybody to them
constexpr double deepest = 0.3;     // below the best of late
constexpr double forgotten = 0.003; // of the best, with each match
} // namespace

void Form::learn(double other, bool won) {
    // The first matches say most.
    const double step = std::max(0.08, 0.5 / (1 + 0.3 * matches));
    const double expected = 1 / (1 + std::exp(4 * (other - strength)));
    strength = std::clamp(strength + step * ((won ? 1 : 0) - expected), -1.0, 1.0);
    best = matches < firstMatches ? strength : std::max(best - forgotten, strength);
    strength = std::max(strength, best - deepest);
    ++matches;
    hasWon |= won;
}
