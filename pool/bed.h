// The bed's outline: rails, jaws and pockets, and where a straight way meets them.
#pragma once

#include "pool/fixed.h"

#include <array>
#include <limits>

namespace pool {

constexpr int32_t NEVER = std::numeric_limits<int32_t>::max();

// Table pixels as inner places.
constexpr int32_t pixels(int64_t n) {
    return static_cast<int32_t>(n * (1 << 24) / 480);
}

constexpr int32_t HALF_LENGTH = pixels(432); // from the middle to the rails
constexpr int32_t HALF_WIDTH = pixels(216);

// A straight piece of a cushion. The bed lies to its left.
struct Edge {
    int cushion;
    int rail; // jaws: 1 when it runs towards its rail, -1 when away from it; rails: 0
    int32_t x1, y1, x2, y2;
    Heading along;
    int32_t nx() const { return -along.y; } // into the bed
    int32_t ny() const { return along.x; }
};
extern const std::array<Edge, 18> EDGES;

struct Pocket {
    int32_t x, y, radius;
};
extern const std::array<Pocket, 6> HOLES;

// The straight way of a ball's centre.
struct Way {
    int32_t x, y, ux, uy;
};

// How far along its way a centre comes within a radius of a point; NEVER when it misses or leads away.
int32_t wayToPoint(const Way& way, int32_t x, int32_t y, int32_t radius);
// How far to where a ball of that radius touches the piece; its ends aren't part of it, they are points.
int32_t wayToEdge(const Way& way, const Edge& edge, int32_t radius);

// From where a ball at (x, y) touches the piece to the ball. Jaws give way at their far end: the faster
// (vx, vy) the ball drives into one, the more it is turned back to the table.
Heading faceOf(const Edge& edge, int32_t x, int32_t y, int32_t vx, int32_t vy);

// The pieces of cushions within that reach of a place, as bits.
uint32_t edgesWithin(int32_t x, int32_t y, int32_t reach);

// Whether a ball may lie there as far as cushions and pockets go.
bool onBed(int32_t x, int32_t y, int32_t radius);

} // namespace pool
