#include "server/match/form.h"

#include <algorithm>
#include <cmath>

void Form::learn(double other, bool won) {
    // The first matches say most.
    const double step = std::max(0.08, 0.5 / (1 + 0.3 * matches));
    const double expected = 1 / (1 + std::exp(4 * (other - strength)));
    strength = std::clamp(strength + step * ((won ? 1 : 0) - expected), -1.0, 1.0);
    ++matches;
    hasWon |= won;
}
