#include "pool/ball.h"

#include "pool/physics.h"

#include <algorithm>

namespace pool {

namespace {

// Two balls or a cushion that touch part at least this fast, so that rounding never leaves them closing.
constexpr int32_t LEAST = 4;
// Cloth on phenolic resin: the part of a push that balls can pass on as spin.
constexpr int32_t RUB_OF_BALLS = UNIT / 100 * 3;
// The same for a cushion, which wraps itself around the ball.
constexpr int32_t RUB_OF_CUSHION = UNIT / 100 * 55;
// The nose of a cushion is higher than the ball's centre and sets it rolling away: part of its speed.
constexpr int32_t NOSE = UNIT / 100 * 60;
// A ball that spins on the spot stops within a second, or the players would wait for it.
constexpr int32_t DULL = 16;

int32_t scaled(int64_t value, int32_t one) {
    return static_cast<int32_t>(value * one / ONE);
}

int32_t towardsZero(int32_t value, int32_t loss) {
    return value > 0 ? std::max(0, value - loss) : std::min(0, value + loss);
}

void rollOn(Ball& ball) {
    const Heading heading = headingOf(ball.vx, ball.vy);
    ball.dx = heading.x;
    ball.dy = heading.y;
    ball.amount = heading.length;
    ball.motion = heading.length > 0 ? Ball::rolling : Ball::resting;
}

} // namespace

Cloth::Cloth(const Constants& c) {
    // 10 six-hundredths a step; speeds a second become speeds a step.
    const auto aStep = [](int amount) { return static_cast<int32_t>(int64_t{amount} * 10 * 16384 / 60); };
    slide = aStep(c.SLIDING_FRICTION);
    // What holds a rolling ball back is a moment, and two sevenths of that go into slowing its spin.
    roll = aStep(c.ROLLING_FRICTION) * 5 / 7;
    turn = aStep(c.ANGE_FRICTION);
    bounce = scaled(ONE + c.CRASH_COEFFICIENT, UNIT / 2);
    back = scaled(int64_t{c.CRASH_COEFFICIENT} * c.CRASH_COEFFICIENT / ONE, UNIT);
    cushion = scaled(-c.LINE_CUT, UNIT);
    grip = scaled(c.LINE_ANGE_CUT, UNIT);
    keep = scaled(c.LINE_FRICTION, UNIT);
    radius = c.BALL_R * 256;
}

void Ball::spin(int32_t rollX, int32_t rollY) {
    const Heading slip = headingOf(vx - rollX, vy - rollY);
    if (slip.length < LEAST) return rollOn(*this);
    dx = slip.x;
    dy = slip.y;
    amount = slip.length;
    motion = sliding;
}

void Ball::rest() {
    vx = vy = dx = dy = amount = side = 0;
    motion = resting;
}

void rub(Ball& ball, const Cloth& cloth, int32_t time) {
    const auto loss = [time](int32_t rate) { return static_cast<int32_t>((int64_t{rate} * time) >> 20); };
    if (ball.motion == Ball::sliding) {
        // A solid ball's lowest point loses seven halves of what its centre loses.
        const int32_t lost = loss(cloth.slide);
        const int32_t slip = lost * 7 / 2;
        const bool rolls = slip >= ball.amount;
        const int32_t change = rolls ? ball.amount * 2 / 7 : lost;
        ball.vx -= part(change, ball.dx);
        ball.vy -= part(change, ball.dy);
        ball.amount -= slip;
        if (rolls) rollOn(ball);
    } else if (ball.motion == Ball::rolling) {
        ball.amount -= loss(cloth.roll);
        if (ball.amount <= 0) {
            ball.vx = ball.vy = ball.amount = 0;
            ball.motion = Ball::resting;
        } else {
            ball.vx = part(ball.amount, ball.dx);
            ball.vy = part(ball.amount, ball.dy);
        }
    }
    if (ball.side != 0)
        ball.side =
            towardsZero(ball.side, loss(ball.motion == Ball::resting ? cloth.turn * DULL : cloth.turn));
}

int32_t collide(Ball& a, Ball& b, const Cloth& cloth, int32_t nx, int32_t ny) {
    const int32_t rolls[] = {a.rollX(), a.rollY(), b.rollX(), b.rollY()};
    const int32_t closing = std::max(LEAST, dot(a.vx - b.vx, a.vy - b.vy, nx, ny));
    const int32_t push = part(closing, cloth.bounce);
    const int32_t pushX = part(push, nx), pushY = part(push, ny);
    a.vx -= pushX;
    a.vy -= pushY;
    b.vx += pushX;
    b.vy += pushY;
    a.spin(rolls[0], rolls[1]);
    b.spin(rolls[2], rolls[3]);
    passSpin(a, b, push, nx, ny);
    return push;
}

// Balls turn each other like cogwheels. They aren't thrown off their line by it: an aim line that knows
// neither force nor spin has to tell the truth.
void passSpin(Ball& a, Ball& b, int32_t push, int32_t nx, int32_t ny) {
    const int32_t most = part(push, RUB_OF_BALLS);
    const auto passed = [most](int32_t spins) { return std::clamp(spins / 5, -most, most) * 5 / 2; };
    const int32_t side = passed(a.side + b.side);
    a.side -= side;
    b.side -= side;
    const int32_t ax = a.rollX(), ay = a.rollY(), bx = b.rollX(), by = b.rollY();
    const int32_t roll = passed(dot(ax + bx, ay + by, nx, ny));
    const int32_t x = part(roll, nx), y = part(roll, ny);
    a.spin(ax - x, ay - y);
    b.spin(bx - x, by - y);
}

int32_t bounce(Ball& ball, const Cloth& cloth, int32_t nx, int32_t ny) {
    const int32_t tx = -ny, ty = nx;
    const int32_t rollX = ball.rollX(), rollY = ball.rollY();
    const int32_t closing = std::max(LEAST, -dot(ball.vx, ball.vy, nx, ny));
    const int32_t away = std::max(LEAST, part(closing, cloth.cushion));
    const int32_t along = dot(ball.vx, ball.vy, tx, ty);

    const int32_t most = part(closing, RUB_OF_CUSHION);
    const int32_t grip = std::clamp(part(along - ball.side, cloth.grip), -most, most);
    ball.side += grip * 5 / 2;
    ball.vx = dot(away, along - grip, nx, tx);
    ball.vy = dot(away, along - grip, ny, ty);

    const int32_t across = part(away, NOSE) + part(dot(rollX, rollY, nx, ny), cloth.keep);
    const int32_t rest = dot(rollX, rollY, tx, ty);
    ball.spin(dot(across, rest, nx, tx), dot(across, rest, ny, ty));
    return closing;
}

} // namespace pool
