/*
 * Sets up the table, turns a stroke into the cue ball's speed and spin, and carries the shot on
 * step by step. init and impose go through lay, which puts balls down with bringBack, and that
 * asks isFree for room. Callers give places on the table's grid; balls hold them 256 times finer,
 * and outer rounds them back. The bits in off and moving say which balls lie on the table and
 * which still run. A shot starts with hit on a still table, then update or run is called until
 * moving is 0.
 */
#include "pool/physics.h"

#include "pool/bed.h"

#include <cassert>
#include <cstdlib>
#include <type_traits>

namespace pool {

namespace {

constexpr int INNER = 256;               // inner places for each place of the table's own grid
constexpr int32_t HAIR = 1024;           // how far grazes and that grid let balls stand into each other
constexpr int32_t TOUCH = pixels(1) / 3; // a ball so near to a cushion lies against it
constexpr int MOST_FORCE = 2;            // times HIT_MAX: more than any cue gives
constexpr int64_t MOST_SPIN = ONE * 3 / 2;
// A full power bar sends the cue ball off at 4.48 lengths a second, for which the collision sounds are made.
constexpr int STROKE = ONE * 84 / 100;

// To the nearest place of the grid: 127 gives 0, 128 gives 1.
int outer(int32_t place) {
    return (place + INNER / 2) >> 8;
}

bool overlaps(const Ball& ball, int32_t x, int32_t y, int32_t radius) {
    const int64_t dx = ball.x - x, dy = ball.y - y, least = 2 * radius - HAIR;
    return dx * dx + dy * dy < least * least;
}

} // namespace

Version getPoolVersion() {
    return {1, 2, 0};
}

Physics::Physics(const Constants& c) : constants(c), cloth(c) {
    static_assert(std::is_trivially_copyable_v<Physics>);
    // Both are divisors: hit divides by BALL_M, and bringBack by half of BALL_R, which would be 0
    // for a radius of 1.
    assert(c.BALL_R > 1 && c.BALL_M > 0);
}

bool Physics::init(std::span<const int> spots, unsigned mapFlag) {
    if (!lay(spots, mapFlag, false)) return false;
    for (int i = 0; i < BALLS; ++i) {
        turns[i] = Turn::racked(i);
        // stop() leaves balls off the table spinning, so a new rack has to still them here.
        if (!isOnTable(i)) balls[i].rest();
    }
    return true;
}

bool Physics::impose(std::span<const int> spots, unsigned mapFlag) {
    return lay(spots, mapFlag, true);
}

bool Physics::lay(std::span<const int> spots, unsigned mapFlag, bool apart) {
    if (spots.size() % 2 != 0 || spots.size() > 2 * BALLS) return false;
    // All work is done on a copy, so a refusal halfway leaves this table as it was.
    Physics next = *this;
    next.stop();
    // Every ball starts off the table and bringBack clears its bit, so isFree sees only those laid
    // before it. When balls overlap, the lower number keeps its spot and the later one gives way.
    next.off = 0xffff;
    for (int i = 0; i < static_cast<int>(spots.size() / 2); ++i) {
        if (mapFlag >> i & 1) continue;
        const int x = spots[i * 2], y = spots[i * 2 + 1];
        // Has to come before the products with INNER, which larger numbers could overflow.
        if (std::abs(int64_t{x}) > ONE || std::abs(int64_t{y}) > ONE) return false;
        next.balls[i].x = x * INNER;
        next.balls[i].y = y * INNER;
        if (!onBed(x * INNER, y * INNER, cloth.radius)) return false;
        if (!apart && !next.isFree(x, y, i)) return false;
        next.bringBack(i);
    }
    *this = next;
    return true;
}

// Onto the table: where the ball lies, or on the nearest free spot.
void Physics::bringBack(int ball) {
    const int x = outer(balls[ball].x), y = outer(balls[ball].y);
    const int stride = constants.BALL_R / 2;
    Spot best{x, y};
    bool found = isFree(x, y, ball);
    // Searches square rings, half a radius apart, around the wanted place. The first ring with a
    // free spot ends the search, and its nearest spot wins: (3, 0) at 9 goes before (3, 3) at 18.
    // If no ring has one, the ball stays where it was.
    for (int ring = 1; !found && ring < 4 * ONE / stride; ++ring) {
        int64_t nearest = INT64_MAX;
        for (int i = -ring; i <= ring; ++i) {
            for (const Spot side : {Spot{i, ring}, Spot{i, -ring}, Spot{ring, i}, Spot{-ring, i}}) {
                const int64_t away = int64_t{side.x} * side.x + int64_t{side.y} * side.y;
                const Spot spot{x + side.x * stride, y + side.y * stride};
                if (away >= nearest || !isFree(spot.x, spot.y, ball)) continue;
                nearest = away;
                best = spot;
                found = true;
            }
        }
    }
    balls[ball].x = best.x * INNER;
    balls[ball].y = best.y * INNER;
    balls[ball].rest();
    off &= ~(1u << ball);
    calm = 0;
}

void Physics::updateMapFlag(unsigned mapFlag) {
    // Taken before off changes: with off 0110 and mapFlag 0100, only ball 1 comes back.
    const unsigned back = off & ~mapFlag;
    for (int i = 0; i < BALLS; ++i)
        if (isOnTable(i) && mapFlag >> i & 1) balls[i].rest();
    off |= mapFlag & 0xffff;
    // When the last running ball is taken away, no step is left to end the shot, so stop() does. A
    // table already still is left alone.
    const bool ends = moving != 0 && (moving & ~off) == 0;
    moving &= ~off;
    if (ends) stop();
    for (int i = 0; i < BALLS; ++i)
        if (back >> i & 1) bringBack(i);
}

Position Physics::getPosition(int ball) const {
    if (ball < 0 || ball >= BALLS) return {};
    const Ball& b = balls[ball];
    return {outer(b.x), outer(b.y), speedOf(b.vx, b.vy)};
}

Quaternion Physics::getRotate(int ball) const {
    if (ball < 0 || ball >= BALLS) return {ONE, 0, 0, 0};
    const auto part = [](int32_t v) { return (v + (1 << 13)) >> 14; };
    const Turn& t = turns[ball];
    // turns leads from the ball's skin to the table. Negating x, y and z of a unit quaternion
    // inverts it, which gives the direction that a shader needs.
    return {part(t.w), -part(t.x), -part(t.y), -part(t.z)};
}

bool Physics::isFree(int x, int y, int ball) const {
    if (std::abs(int64_t{x}) > ONE || std::abs(int64_t{y}) > ONE) return false;
    const int32_t inX = x * INNER, inY = y * INNER;
    if (!onBed(inX, inY, cloth.radius)) return false;
    for (int i = 0; i < BALLS; ++i)
        if (i != ball && isOnTable(i) && overlaps(balls[i], inX, inY, cloth.radius)) return false;
    return true;
}

bool Physics::freeBall(int x, int y, int ball) {
    if (ball < 0 || ball >= BALLS || isMoving() || !isFree(x, y, ball)) return false;
    balls[ball].x = x * INNER;
    balls[ball].y = y * INNER;
    balls[ball].rest();
    off &= ~(1u << ball);
    return true;
}

bool Physics::hit(int force, int ax, int ay, int sx, int sy) {
    const Heading aim = headingOf(ax, ay);
    const int64_t side = sx, back = sy;
    // The single limits keep the squares small; the sum then keeps the spin in a circle. 70000
    // both ways passes the first two but not the third.
    const bool spins = std::abs(side) <= MOST_SPIN && std::abs(back) <= MOST_SPIN &&
                       side * side + back * back <= MOST_SPIN * MOST_SPIN;
    const bool plays = !isMoving() && isOnTable(0) && force > 0 && force <= constants.HIT_MAX * MOST_FORCE &&
                       aim.length > 0 && spins;
    if (!plays) return false;

    const int64_t aSecond = int64_t{force} * STROKE / constants.BALL_M;
    // From 16.16 lengths a second to 2^-30 of a length a step. With the default constants a full
    // bar gives 293583, and from it some 80 million.
    const auto speed = static_cast<int32_t>(aSecond * 16384 / STEPS_PER_SECOND);
    // Five halves of the speed for each radius off the centre: a solid ball's inertia.
    const auto turned = [&](int offset) {
        return static_cast<int32_t>(int64_t{speed} * constants.HIT_COEFFICIENT / ONE * offset / ONE * 5 / 2);
    };
    for (int i = 0; i < BALLS; ++i) {
        if (!isOnTable(i)) balls[i].rest();
        // Noted before the cue ball sets off, since it tells which cushions each ball lay against
        // when the shot began.
        frozen[i] = isOnTable(i) ? edgesWithin(balls[i].x, balls[i].y, cloth.radius + TOUCH) : 0;
    }
    Ball& cue = balls[0];
    cue.vx = part(speed, aim.x);
    cue.vy = part(speed, aim.y);
    cue.side = turned(sx);
    // sy < 0 is top spin, hence the sign. By default sy = -ONE rolls the ball at 1.425 times its
    // speed, so it slides at first.
    const int32_t roll = turned(-sy);
    cue.spin(part(roll, aim.x), part(roll, aim.y));
    moving = cue.moves() ? 1 : 0;
    calm = 0;
    touching = {};
    leaning = {};
    return true;
}

// What lies still lies on the table's own grid, so that sixteen spots tell the whole state to another phone.
void Physics::stop() {
    moving = 0;
    for (int i = 0; i < BALLS; ++i) {
        Ball& ball = balls[i];
        // Fallen balls keep their spin, so turn() can go on turning them.
        if (isOnTable(i)) ball.rest();
        ball.x = outer(ball.x) * INNER;
        ball.y = outer(ball.y) * INNER;
    }
}

bool Physics::update(Contacts& contacts) {
    contacts.clear();
    // Asked before the step, so the step that brings the balls to rest still returns true and the
    // next call false.
    const bool moves = isMoving();
    if (moves) step(contacts);
    turn();
    return moves;
}

int Physics::run(Contacts& contacts, int steps) {
    contacts.clear();
    int done = 0;
    while (isMoving() && done < steps) {
        step(contacts);
        ++done;
    }
    return done;
}

void Physics::turn() {
    // The new turn stands on the left because it is about the table's axes; on the right it would
    // be about the ball's own.
    for (int i = 0; i < BALLS; ++i)
        if (balls[i].moves()) turns[i] = Turn::of(balls[i], cloth.radius) * turns[i];
}

} // namespace pool
