#include "pool/cluster.h"

#include <algorithm>

namespace pool {

namespace {

// Balls are springs. Time runs in instants, of which two balls need some 35 to push each other off.
constexpr int STIFFNESS = 16; // the force of a dent is its depth times hardness, shifted so far
constexpr int INSTANTS = 600;

constexpr int HARDNESS = 256;

// In a rack some pairs are harder than others, as gaps too small to see make them. So a break depends on who
// stands where, and straight ones don't all end alike. Fewer balls than this have to play the same whatever
// their numbers.
constexpr int RACK = 9;
int hardnessInRack(int a, int b) {
    return HARDNESS + ((a + b) * 7 + a * b * 5) % 13 * 20 - 120;
}

int64_t energyOf(int32_t vx, int32_t vy) {
    return int64_t{vx >> 4} * (vx >> 4) + int64_t{vy >> 4} * (vy >> 4);
}

} // namespace

// One instant. False when all balls are parting.
bool Cluster::press(const Cloth& cloth, int instant) {
    bool goesOn = false;
    for (int i = 0; i < ballCount; ++i) {
        Push& p = pushes[balls[i]];
        p.x += p.vx;
        p.y += p.vy;
    }
    std::array<Push, 16> next = pushes;
    for (int i = 0; i < touchCount; ++i) {
        Touch& t = touches[i];
        const Push &a = pushes[t.a], &b = pushes[t.b];
        const int64_t depth = (((a.x - b.x) >> 8) * t.nx + ((a.y - b.y) >> 8) * t.ny) >> 22;
        const int32_t closing = dot(a.vx - b.vx, a.vy - b.vy, t.nx, t.ny);
        goesOn |= depth > 0 || closing > 0;
        if (depth <= 0) continue;
        const int64_t force = depth * t.hardness >> STIFFNESS;
        const int32_t push = closing > 0 ? static_cast<int32_t>(force) : pool::part(force, cloth.back);
        if (t.push == 0) t.order += instant * MOST;
        t.push += push;
        const int32_t x = pool::part(push, t.nx), y = pool::part(push, t.ny);
        next[t.a].vx -= x;
        next[t.a].vy -= y;
        next[t.b].vx += x;
        next[t.b].vy += y;
    }
    pushes = next;
    return goesOn;
}

void Cluster::part(Ball* table, const Cloth& cloth) {
    if (ballCount == 2) {
        Touch& t = touches[0];
        t.push = collide(table[t.a], table[t.b], cloth, t.nx, t.ny);
        return;
    }
    for (int i = 0; i < touchCount; ++i)
        touches[i].hardness = ballCount < RACK ? HARDNESS : hardnessInRack(touches[i].a, touches[i].b);
    int64_t before = 0, after = 0;
    for (int i = 0; i < ballCount; ++i) {
        const Ball& b = table[balls[i]];
        pushes[balls[i]] = {0, 0, b.vx, b.vy};
        before += energyOf(b.vx, b.vy);
    }
    for (int i = 0; i < INSTANTS && press(cloth, i); ++i) {
    }
    for (int i = 0; i < ballCount; ++i) after += energyOf(pushes[balls[i]].vx, pushes[balls[i]].vy);
    // Instants have a length, from which a hair of speed may come.
    const int32_t excess =
        after > before
            ? static_cast<int32_t>(static_cast<int64_t>(rootOf(before)) * UNIT / (rootOf(after) + 1))
            : UNIT;

    for (int i = 0; i < ballCount; ++i) {
        Ball& b = table[balls[i]];
        const int32_t rollX = b.rollX(), rollY = b.rollY();
        b.vx = pool::part(pushes[balls[i]].vx, excess);
        b.vy = pool::part(pushes[balls[i]].vy, excess);
        b.spin(rollX, rollY);
    }
    std::sort(touches.begin(), touches.begin() + touchCount,
              [](const Touch& a, const Touch& b) { return a.order < b.order; });
    for (const Touch& t : *this)
        if (t.push > 0) passSpin(table[t.a], table[t.b], t.push, t.nx, t.ny);
}

} // namespace pool
