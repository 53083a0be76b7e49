// The table as a player reads it before a shot: which balls can be potted where, past what, and how exactly
// the aim has to be. Straight lines only; what the balls then do is the physics' to say.
#pragma once

#include "pool/physics.h"
#include "pool/rules.h"

#include <vector>

namespace pool {

// In the table's own units, where ONE is 480 pixels.
struct Point {
    double x = 0, y = 0;
};
inline Point operator+(Point a, Point b) {
    return {a.x + b.x, a.y + b.y};
}
inline Point operator-(Point a, Point b) {
    return {a.x - b.x, a.y - b.y};
}
inline Point operator*(Point a, double k) {
    return {a.x * k, a.y * k};
}
double dot(Point a, Point b);
double lengthOf(Point a);
double angleOf(Point a);
Point towards(double angle);
Point pocketAt(int pocket);

// How far from the middle a ball can lie.
constexpr double reachX = 419.0 / 480 * ONE;
constexpr double reachY = 203.0 / 480 * ONE;

// A way to pot a ball.
struct Pot {
    int ball = 0; // the one that the cue ball has to meet
    int pocket = 0;
    double aim = 0;   // angle of the cue ball's way
    double slack = 0; // by how much the aim may be off to either side, in radians
    double cut = 0;   // angle between the cue ball's way and the ball's
    double way = 0;   // from the ball to the pocket
    double reach = 0; // from the cue ball to where it meets the ball
};

// The chance of a pot for a hand that errs so much (standard deviation, radians).
double chanceOf(const Pot& pot, double error);

class Layout {
  public:
    explicit Layout(const Physics& table);

    Point at(int ball) const { return spots[ball]; }
    Balls onTable() const { return balls; }
    double radius() const { return ballRadius; }
    void take(int ball) { balls &= ~(1u << ball); }
    void put(int ball) { balls |= 1u << ball; }

    // Whether a ball can roll from one spot to another without touching any but those ignored.
    bool isClear(Point from, Point to, Balls ignored) const;

    // What a cue ball there can pot; only what lies open. The easiest first.
    std::vector<Pot> pots(Point cue, Balls wanted) const;
    // The same by way of another wanted ball.
    std::vector<Pot> combinations(Point cue, Balls wanted) const;
    // The same off one cushion. How a ball bounces depends on its roll: `bounce` is the tangent of its angle
    // after the cushion, as part of that before it.
    std::vector<Pot> banks(Point cue, Balls wanted, double bounce) const;

    // From how many sides a ball can be potted, wherever the cue ball comes to lie: 0, a problem, to 1.
    double ease(int ball) const;

  private:
    // Directions in which a ball may go, counted anticlockwise. None when the width isn't positive.
    struct Opening {
        double right, width;
        double middle() const { return right + width / 2; }
    };

    Opening mouth(Point from, int pocket) const;
    bool isWayFree(int ball, int pocket) const;
    // Where a ball has to be met so that it goes that way.
    Point touch(Point ball, double way) const { return ball - towards(way) * (2 * ballRadius); }
    bool aimAt(Point cue, int ball, Opening opening, Pot& result) const;

    std::array<Point, BALLS> spots;
    Balls balls;
    double ballRadius;
};

// The aims that send something from a spot to another off each of the four rails.
std::array<double, 4> aimsOffRails(Point from, Point to, double bounce);

} // namespace pool
