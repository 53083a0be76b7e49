// One ball on the cloth: how it slides, rolls and spins, and what a contact does to it.
//
// Inside the table, places are 2^-24 of a length, speeds 2^-30 of a length a step, and directions parts of
// UNIT. A spin is told as the speed of the ball's surface, so a ball rolls when its roll equals its velocity.
#pragma once

#include "pool/fixed.h"

namespace pool {

struct Constants;

constexpr int32_t STEP = 1 << 20; // a step's time

// Where a speed leads in a part of a step.
constexpr int32_t way(int32_t speed, int32_t time) {
    return static_cast<int32_t>((int64_t{speed} * time + (1 << 25)) >> 26);
}

// The speed of a ball as a game knows it: 16.16 lengths a second.
inline int speedOf(int32_t vx, int32_t vy) {
    return static_cast<int>(int64_t{headingOf(vx, vy).length} * 60 >> 14);
}

struct Ball {
    enum Motion : int32_t { resting, rolling, sliding };
    int32_t x = 0, y = 0;
    int32_t vx = 0, vy = 0;
    int32_t dx = 0, dy = 0; // rolling: its heading; sliding: where its lowest point slides
    int32_t amount = 0;     // rolling: its speed; sliding: that of its lowest point
    int32_t side = 0;       // spin about the upright axis; > 0: turns left, seen from above
    Motion motion = resting;

    bool moves() const { return motion != resting || side != 0; }
    int32_t rollX() const { return motion == sliding ? vx - part(amount, dx) : vx; }
    int32_t rollY() const { return motion == sliding ? vy - part(amount, dy) : vy; }
    // Sets off with its present velocity and this roll.
    void spin(int32_t rollX, int32_t rollY);
    void rest();
};

// The constants as the inner units have them.
struct Cloth {
    explicit Cloth(const Constants& constants);

    int32_t slide, roll, turn; // speed and side spin lost in a step
    int32_t bounce;            // of balls: the part of the closing speed that changes hands
    int32_t back;              // of balls: the part of a push that their springing back returns
    int32_t cushion;           // part of the speed that comes back from a cushion
    int32_t grip;              // part of its slip along a cushion that a ball loses
    int32_t keep;              // part of its roll that a ball keeps at a cushion
    int32_t radius;
};

// What the cloth does to a ball in a part of a step.
void rub(Ball& ball, const Cloth& cloth, int32_t time);
// Two balls in contact; (nx, ny) leads from a to b. Returns the speed that changed hands.
int32_t collide(Ball& a, Ball& b, const Cloth& cloth, int32_t nx, int32_t ny);
// The spin that a push between two balls lets them pass on.
void passSpin(Ball& a, Ball& b, int32_t push, int32_t nx, int32_t ny);
// A ball at a cushion; (nx, ny) leads from the cushion to the ball. Returns the speed that went into it.
int32_t bounce(Ball& ball, const Cloth& cloth, int32_t nx, int32_t ny);

} // namespace pool
