/*
 * Turns an easing code and a progress into how far a value has come. The curves stand in a
 * constant table indexed by the code; ease looks one up and calls it, and no state is kept between
 * calls.
 */
#include "framework/motion/easing.h"

#include <array>
#include <cmath>
#include <numbers>

namespace {
constexpr double pi = std::numbers::pi;

double identity(double u) {
    return u;
}

// Two square root halves that meet upright at 0.5: 0.32 gives 0.2 and 0.68 gives 0.8. The branch
// keeps the number under the root from going below 0.
double middleSteep(double u) {
    if (u < 0.5) return (1 - std::sqrt(1 - 2 * u)) / 2;
    return (1 + std::sqrt(2 * u - 1)) / 2;
}

// Three parabolas that meet at 0: humps of 0.04 at u = 0.1 and 0.225 at u = 0.35, then the rise to
// 1.
double bounceInwards(double u) {
    if (u <= 0.2) return -4 * u * (u - 0.2);
    if (u <= 0.5) return -10 * (u - 0.2) * (u - 0.5);
    return 1 - 4 * (u - 1) * (u - 1);
}

// The same as 1 - bounceInwards(1 - u), so it reaches 1 at 0.5 and dips to 0.775 and 0.96 after
// that.
double bounceOutwards(double u) {
    if (u <= 0.5) return 4 * u * u;
    if (u <= 0.8) return 10 * (u - 0.5) * (u - 0.8) + 1;
    return 4 * (u - 0.8) * (u - 1) + 1;
}

using Curve = double (*)(double);

constexpr auto curves = [] {
    std::array<Curve, 30> table{};
    // Fills the gaps between the codes, such as 9 to 24, so that no entry is a null pointer.
    table.fill(identity);
    table[easing::sineIn] = [](double u) { return 1 - std::cos(pi * u / 2); };
    table[easing::sineOut] = [](double u) { return std::sin(pi * u / 2); };
    table[easing::sineInOut] = [](double u) { return std::sin(pi * (u - 0.5)) / 2 + 0.5; };
    table[easing::quadIn] = [](double u) { return u * u; };
    table[easing::quadOut] = [](double u) { return 1 - (u - 1) * (u - 1); };
    table[easing::quadInOut] = middleSteep;
    table[easing::cubicIn] = [](double u) { return u * u * u; };
    table[easing::cubicOut] = [](double u) { return (u - 1) * (u - 1) * (u - 1) + 1; };
    // The rounded factors are those of the editor, which shows the same curves.
    table[easing::backIn] = [](double u) { return 1.154 * std::sin(2 * pi / 3 * (u + 2)) + 1; };
    // Overshoots to 1.154 at u = 0.75 and comes back to about 0.9994.
    table[easing::backOut] = [](double u) { return 1.154 * std::sin(2 * pi / 3 * u); };
    // Dips to -0.077 at u = 0.125 and overshoots to 1.077 at u = 0.875.
    table[easing::backInOut] = [](double u) { return 0.577 * std::sin(4 * pi / 3 * (u - 0.5)) + 0.5; };
    table[easing::bounceIn] = bounceInwards;
    table[easing::bounceOut] = bounceOutwards;
    return table;
}();
} // namespace

double easing::ease(int code, double u) {
    // The range is tested before the cast, which would turn a negative code into a huge index.
    return code < 0 || code >= static_cast<int>(curves.size()) ? u : curves[static_cast<size_t>(code)](u);
}
