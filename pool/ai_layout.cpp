#include "pool/ai_layout.h"

#include <algorithm>
#include <cmath>

namespace pool {

namespace {

constexpr double pi = 3.14159265358979323846;
constexpr double pixel = ONE / 480.0;
constexpr double halfLength = 432 * pixel;
constexpr double halfWidth = 216 * pixel;

// The mouth of a pocket: its two corners, in turn as seen from the bed's middle, and its centre.
struct Mouth {
    Point right, left, centre;
    double radius;
};

constexpr Mouth mouthAt(double rx, double ry, double lx, double ly, double cx, double cy, double radius) {
    return {{rx * pixel, ry * pixel}, {lx * pixel, ly * pixel}, {cx * pixel, cy * pixel}, radius * pixel};
}

constexpr Mouth mouths[POCKETS] = {
    mouthAt(30, 216, -30, 216, 0, 240, 24),          mouthAt(-30, -216, 30, -216, 0, -240, 24),
    mouthAt(432, 186, 399, 216, 446, 232, 28),       mouthAt(399, -216, 432, -186, 446, -232, 28),
    mouthAt(-432, -186, -399, -216, -446, -232, 28), mouthAt(-399, 216, -432, 186, -446, 232, 28),
};

// The angle nearest to 0 that stands for the same direction.
double wrapped(double angle) {
    return std::remainder(angle, 2 * pi);
}

} // namespace

double dot(Point a, Point b) {
    return a.x * b.x + a.y * b.y;
}
double lengthOf(Point a) {
    return std::hypot(a.x, a.y);
}
double angleOf(Point a) {
    return std::atan2(a.y, a.x);
}
Point towards(double angle) {
    return {std::cos(angle), std::sin(angle)};
}

// Between right and left, counted anticlockwise; none when left lies before right.
struct Layout::Opening {
    double right, width;
};

Layout::Layout(const Physics& table)
    : balls(~table.getMapFlag() & 0xffff), ballRadius(table.getConstants().BALL_R) {
    for (int i = 0; i < BALLS; ++i) {
        const Position p = table.getPosition(i);
        spots[i] = {static_cast<double>(p.x), static_cast<double>(p.y)};
    }
}

bool Layout::isClear(Point from, Point to, Balls ignored) const {
    const Point way = to - from;
    const double square = dot(way, way);
    const double least = 4 * ballRadius * ballRadius;
    for (int i = 0; i < BALLS; ++i) {
        if (!((balls & ~ignored) >> i & 1)) continue;
        const Point off = spots[i] - from;
        const double along = square > 0 ? std::clamp(dot(off, way) / square, 0.0, 1.0) : 0;
        const Point gap = off - way * along;
        if (dot(gap, gap) < least) return false;
    }
    return true;
}

// A ball goes in when it clears both corners of the mouth and its centre comes over the hole.
Layout::Opening Layout::opening(Point from, int pocket) const {
    const Mouth& mouth = mouths[pocket];
    const Point toRight = mouth.right - from, toLeft = mouth.left - from, toCentre = mouth.centre - from;
    const auto half = [](double size, double distance) {
        return distance > size ? std::asin(size / distance) : pi / 2;
    };
    const double middle = angleOf(toCentre);
    const double hole = half(mouth.radius, lengthOf(toCentre));
    const double right =
        std::max(wrapped(angleOf(toRight) - middle) + half(ballRadius, lengthOf(toRight)), -hole);
    const double left =
        std::min(wrapped(angleOf(toLeft) - middle) - half(ballRadius, lengthOf(toLeft)), hole);
    return {middle + right, left - right};
}

bool Layout::pot(Point cue, int ball, int pocket, Pot& result) const {
    const Point from = spots[ball];
    const Opening open = opening(from, pocket);
    if (open.width <= 0) return false;

    // Aims at the ball's far side seen from either edge of the opening: between them the ball goes in.
    double aims[2], cuts[2];
    for (int side = 0; side < 2; ++side) {
        const Point way = towards(open.right + side * open.width);
        const Point touch = from - way * (2 * ballRadius) - cue;
        aims[side] = angleOf(touch);
        cuts[side] = wrapped(angleOf(way) - aims[side]);
        if (std::abs(cuts[side]) > pi / 2 * 0.97) return false;
    }
    const double spread = wrapped(aims[1] - aims[0]);
    const Point way = towards(open.right + open.width / 2);
    const Point touch = from - way * (2 * ballRadius);
    if (std::abs(touch.x) > halfLength - ballRadius || std::abs(touch.y) > halfWidth - ballRadius)
        return false;
    const Point goal =
        mouths[pocket].centre - towards(angleOf(mouths[pocket].centre - from)) * mouths[pocket].radius;
    if (!isClear(cue, touch, 1u | 1u << ball) || !isClear(from, goal, 1u | 1u << ball)) return false;

    result = {ball,
              pocket,
              aims[0] + spread / 2,
              std::abs(spread) / 2,
              wrapped(angleOf(way) - aims[0] - spread / 2),
              lengthOf(goal - from),
              lengthOf(touch - cue)};
    return true;
}

std::vector<Pot> Layout::pots(Point cue, Balls wanted) const {
    std::vector<Pot> found;
    Pot one;
    for (int ball = 1; ball < BALLS; ++ball) {
        if (!((balls & wanted) >> ball & 1)) continue;
        for (int pocket = 0; pocket < POCKETS; ++pocket)
            if (pot(cue, ball, pocket, one)) found.push_back(one);
    }
    std::sort(found.begin(), found.end(), [](const Pot& a, const Pot& b) { return a.slack > b.slack; });
    return found;
}

double chanceOf(const Pot& pot, double error) {
    return std::erf(pot.slack / (error * std::sqrt(2.0)));
}

} // namespace pool
