#include "pool/physics.h"

#include "pool/bed.h"

#include <algorithm>
#include <cstdlib>

namespace pool {

namespace {

constexpr int INNER = 256;     // inner places for each place of the table's own grid
constexpr int32_t HAIR = 1024; // how far grazes and that grid let balls stand into each other
constexpr int MOST_FORCE = 2;  // times HIT_MAX: more than any cue gives
constexpr int64_t MOST_SPIN = ONE * 3 / 2;
// A full power bar sends the cue ball off at 4.48 lengths a second, for which the collision sounds are made.
constexpr int STROKE = ONE * 84 / 100;

int outer(int32_t place) {
    return (place + INNER / 2) >> 8;
}

int speedOf(int32_t vx, int32_t vy) {
    return static_cast<int>(int64_t{headingOf(vx, vy).length} * STEPS_PER_SECOND >> 14);
}

bool overlaps(const Ball& ball, int32_t x, int32_t y, int32_t radius) {
    const int64_t dx = ball.x - x, dy = ball.y - y, least = 2 * radius - HAIR;
    return dx * dx + dy * dy < least * least;
}

} // namespace

Version getPoolVersion() {
    return {1, 0, 0};
}

Physics::Physics(const Constants& c) : constants(c), cloth(c) {}

bool Physics::init(std::span<const int> spots, unsigned mapFlag) {
    if (!lay(spots, mapFlag, false)) return false;
    for (int i = 0; i < BALLS; ++i) {
        // A hand that racks balls leaves each a little askew.
        const auto askew = [i](int step) { return (i * step % 17 - 8) * (UNIT / 64); };
        const int32_t x = askew(5), y = askew(7), z = askew(11);
        const int64_t rest = int64_t{UNIT} * UNIT - int64_t{x} * x - int64_t{y} * y - int64_t{z} * z;
        turns[i] = {static_cast<int32_t>(rootOf(static_cast<uint64_t>(rest))), x, y, z};
    }
    return true;
}

bool Physics::impose(std::span<const int> spots, unsigned mapFlag) {
    return lay(spots, mapFlag, true);
}

bool Physics::lay(std::span<const int> spots, unsigned mapFlag, bool apart) {
    if (spots.size() % 2 != 0 || spots.size() > 2 * BALLS) return false;
    Physics next = *this;
    next.off = 0xffff;
    next.stop();
    for (int i = 0; i < static_cast<int>(spots.size() / 2); ++i) {
        if (mapFlag >> i & 1) continue;
        const int x = spots[i * 2], y = spots[i * 2 + 1];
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
    const unsigned back = off & ~mapFlag;
    off |= mapFlag & 0xffff;
    moving &= ~off;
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
    const int64_t spin = int64_t{sx} * sx + int64_t{sy} * sy;
    const bool plays = !isMoving() && isOnTable(0) && force > 0 && force <= constants.HIT_MAX * MOST_FORCE &&
                       aim.length > 0 && std::abs(int64_t{sx}) <= MOST_SPIN &&
                       std::abs(int64_t{sy}) <= MOST_SPIN && spin <= MOST_SPIN * MOST_SPIN;
    if (!plays) return false;

    const int64_t aSecond = int64_t{force} * STROKE / constants.BALL_M;
    const auto speed = static_cast<int32_t>(aSecond * 16384 / STEPS_PER_SECOND);
    // Five halves of the speed for each radius off the centre: a solid ball's inertia.
    const auto turned = [&](int offset) {
        return static_cast<int32_t>(int64_t{speed} * constants.HIT_COEFFICIENT / ONE * offset / ONE * 5 / 2);
    };
    Ball& cue = balls[0];
    cue.vx = part(speed, aim.x);
    cue.vy = part(speed, aim.y);
    cue.side = turned(sx);
    const int32_t roll = turned(-sy);
    cue.spin(part(roll, aim.x), part(roll, aim.y));
    moving = cue.moves() ? 1 : 0;
    calm = 0;
    touching = {};
    leaning = {};
    return true;
}

void Physics::stop() {
    for (Ball& ball : balls) ball.rest();
    settle();
}

// What lies still lies on the table's own grid, so that sixteen spots tell the whole state to another phone.
void Physics::settle() {
    moving = 0;
    for (Ball& ball : balls) {
        ball.x = outer(ball.x) * INNER;
        ball.y = outer(ball.y) * INNER;
    }
}

bool Physics::update(Contacts& contacts) {
    contacts.clear();
    if (!isMoving()) return false;
    step(contacts);
    turn();
    return true;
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
    for (int i = 0; i < BALLS; ++i) {
        const Ball& ball = balls[i];
        if (!ball.moves()) continue;
        // An eighth of the angle, whose sine and cosine need few terms; the turn is then doubled twice. Half
        // the angle is what a quaternion holds.
        const auto eighth = [&](int32_t speed) {
            return static_cast<int32_t>(int64_t{speed} * (UNIT >> 9) / cloth.radius);
        };
        const int32_t x = eighth(-ball.rollY()), y = eighth(ball.rollX()), z = eighth(ball.side);
        const int32_t square = part(x, x) + part(y, y) + part(z, z);
        const int32_t fourth = part(square, square);
        const int32_t sine = UNIT - square / 6 + fourth / 120;
        Turn t{UNIT - square / 2 + fourth / 24 - part(fourth, square) / 720, part(x, sine), part(y, sine),
               part(z, sine)};
        for (int twice = 0; twice < 2; ++twice)
            t = {part(t.w, t.w) - part(t.x, t.x) - part(t.y, t.y) - part(t.z, t.z),
                 part(2 * int64_t{t.w}, t.x), part(2 * int64_t{t.w}, t.y), part(2 * int64_t{t.w}, t.z)};

        const Turn& o = turns[i];
        const auto sum = [](int64_t a, int64_t b, int64_t c, int64_t d) {
            return static_cast<int32_t>((a + b + c + d) >> 30);
        };
        const auto product = [](int32_t a, int32_t b) { return int64_t{a} * b; };
        Turn next{sum(product(t.w, o.w), -product(t.x, o.x), -product(t.y, o.y), -product(t.z, o.z)),
                  sum(product(t.w, o.x), product(t.x, o.w), product(t.y, o.z), -product(t.z, o.y)),
                  sum(product(t.w, o.y), -product(t.x, o.z), product(t.y, o.w), product(t.z, o.x)),
                  sum(product(t.w, o.z), product(t.x, o.y), -product(t.y, o.x), product(t.z, o.w))};
        // Draws the length back to one before rounding can add up.
        const int32_t length =
            part(next.w, next.w) + part(next.x, next.x) + part(next.y, next.y) + part(next.z, next.z);
        const int32_t mend = UNIT + (UNIT - length) / 2;
        turns[i] = {part(next.w, mend), part(next.x, mend), part(next.y, mend), part(next.z, mend)};
    }
}

} // namespace pool
