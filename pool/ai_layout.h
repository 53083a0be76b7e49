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

// A way to pot a ball without a cushion.
struct Pot {
    int ball = 0;
    int pocket = 0;
    double aim = 0;   // angle of the cue ball's way
    double slack = 0; // by how much the aim may be off to either side, in radians
    double cut = 0;   // angle between the cue ball's way and the ball's
    double way = 0;   // of the ball to the pocket
    double reach = 0; // of the cue ball to the ball
};

class Layout {
  public:
    explicit Layout(const Physics& table);

    Point at(int ball) const { return spots[ball]; }
    Balls onTable() const { return balls; }
    double radius() const { return ballRadius; }
    void move(int ball, Point spot) { spots[ball] = spot; }

    // Whether a ball can roll from one spot to another without touching any but those ignored.
    bool isClear(Point from, Point to, Balls ignored) const;
    // The pots that a cue ball has there; those that lie open only. The easiest first.
    std::vector<Pot> pots(Point cue, Balls wanted) const;

  private:
    struct Opening; // the directions that lead a ball into a pocket

    Opening opening(Point from, int pocket) const;
    bool pot(Point cue, int ball, int pocket, Pot& result) const;

    std::array<Point, BALLS> spots;
    Balls balls;
    double ballRadius;
};

// The chance of a pot for a hand that errs so much (standard deviation, radians).
double chanceOf(const Pot& pot, double error);

} // namespace pool
