#include "server/match/form.h"

#include <algorithm>
#include <cmath>

void Form::learn(double other, bool won) {
    // The first matches say most.
    const double step = std::max(0.05, 0.2 / (1 + 0.25 * matches));
    const double expected = 1 / (1 + std::exp(8 * (other - strength)));
    strength = std::clamp(strength + step * ((won ? 1 : 0) - expected), 0.0, 1.0);
    ++matches;
}
