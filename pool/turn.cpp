#include "pool/turn.h"

namespace pool {

Turn Turn::of(const Ball& ball, int32_t radius) {
    // An eighth of the angle, whose sine and cosine need few terms; doubled twice that is half the angle,
    // which is what a quaternion holds.
    const auto eighth = [radius](int32_t speed) {
        return static_cast<int32_t>(int64_t{speed} * (UNIT >> 9) / radius);
    };
    const int32_t x = eighth(-ball.rollY()), y = eighth(ball.rollX()), z = eighth(ball.side);
    const int32_t square = part(x, x) + part(y, y) + part(z, z);
    const int32_t fourth = part(square, square);
    const int32_t sine = UNIT - square / 6 + fourth / 120; // over the angle
    const int32_t cosine = UNIT - square / 2 + fourth / 24 - part(fourth, square) / 720;
    const Turn quarter{cosine, part(x, sine), part(y, sine), part(z, sine)};
    const Turn twice = quarter * quarter;
    return twice * twice;
}

Turn Turn::racked(int number) {
    const auto askew = [number](int step) { return (number * step % 17 - 8) * (UNIT / 64); };
    const int32_t x = askew(5), y = askew(7), z = askew(11);
    const int64_t rest = int64_t{UNIT} * UNIT - int64_t{x} * x - int64_t{y} * y - int64_t{z} * z;
    return {static_cast<int32_t>(rootOf(static_cast<uint64_t>(rest))), x, y, z};
}

Turn Turn::operator*(const Turn& o) const {
    const auto sum = [](int64_t a, int64_t b, int64_t c, int64_t d) {
        return static_cast<int32_t>((a + b + c + d) >> 30);
    };
    const int64_t a = w, b = x, c = y, d = z;
    const Turn t{sum(a * o.w, -b * o.x, -c * o.y, -d * o.z), sum(a * o.x, b * o.w, c * o.z, -d * o.y),
                 sum(a * o.y, -b * o.z, c * o.w, d * o.x), sum(a * o.z, b * o.y, -c * o.x, d * o.w)};
    // Draws the length back to one before rounding can add up.
    const int32_t length = part(t.w, t.w) + part(t.x, t.x) + part(t.y, t.y) + part(t.z, t.z);
    const int32_t mend = UNIT + (UNIT - length) / 2;
    return {part(t.w, mend), part(t.x, mend), part(t.y, mend), part(t.z, mend)};
}

} // namespace pool
