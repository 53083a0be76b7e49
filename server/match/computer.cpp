/*
 * Plans a computer's turn ahead of time: first the stroke, then the gestures that lead up to it,
 * each with its moment. `planTurn` gets the stroke, holds it to what the cue can do, and has a
 * `Finger` write the way there into the turn. Waits and moves push the finger's one clock forward,
 * so the order of calls is the order of what is seen. Harder shots bring longer waits and more
 * tries. Each choice draws from the same `Random`, so one draw more or less changes what follows.
 */
#include "server/match/computer.h"

#include "pool/ai_layout.h"
#include "server/match/mercy.h"

#include <algorithm>
#include <cmath>

using namespace pool;

namespace {

constexpr double beat = 0.1; // phones stream so often

// Writes down a finger's ways.
class Finger {
  public:
    Finger(ComputerTurn& turn, Random& random) : turn_(turn), random_(random) {}

    // Writes no gesture: the pause shows in the later time of the next one.
    void wait(double least, double most) { now_ += random_.randomf(least, most); }
    double now() const { return now_; }

    // Slowly off, fast, slowly there. `at` gives the point for parts of the way from 0 to 1.
    template <class At> void move(Gesture::Kind kind, double seconds, At at) {
        // Time goes in whole beats, at least one: 0.37 seconds become four gestures in 0.4. So
        // each move leaves a gesture behind, which `planTurn` counts on.
        const int steps = std::max(1, static_cast<int>(std::lround(seconds / beat)));
        for (int step = 1; step <= steps; ++step) {
            const double part = static_cast<double>(step) / steps;
            // A quarter of the time brings 0.16 of the way, half brings half, and the last step
            // exactly 1.
            const Spot spot = at(part * part * (3 - 2 * part));
            turn_.gestures.push_back({kind, now_ += beat, spot.x, spot.y});
        }
    }

    // Turns the cue to an angle, the short way round.
    void turnTo(double angle) {
        // From 3 to -3 radians the way is 0.28, not -6.
        const double from = angle_, way = std::remainder(angle - from, 2 * M_PI);
        move(Gesture::aim, 0.2 + 0.35 * std::abs(way), [&](double part) {
            const double a = from + way * part;
            return Spot{static_cast<int>(std::lround(std::cos(a) * ONE)),
                        static_cast<int>(std::lround(std::sin(a) * ONE))};
        });
        angle_ = angle;
    }
    void pointsTo(Spot aim) { angle_ = std::atan2(aim.y, aim.x); }

  private:
    ComputerTurn& turn_;
    Random& random_;
    double now_ = 0, angle_ = 0;
};

void slide(Finger& finger, Gesture::Kind kind, Spot from, Spot to, double seconds) {
    finger.move(kind, seconds, [&](double part) {
        return Spot{from.x + static_cast<int>(std::lround((to.x - from.x) * part)),
                    from.y + static_cast<int>(std::lround((to.y - from.y) * part))};
    });
}

// 0: hanging over a pocket, to 1: nothing can be potted straight.
double hardness(const Physics& table, const Match& match, Spot cue) {
    constexpr double hand = 0.012;
    // The first pot of the list alone decides.
    const std::vector<Pot> pots =
        Layout(table).pots({static_cast<double>(cue.x), static_cast<double>(cue.y)}, target(match));
    return pots.empty() ? 1 : 1 - chanceOf(pots.front(), hand);
}

// Some other ball that one could play.
double otherWay(const Physics& table, const Match& match, Spot cue, double angle, Random& random) {
    for (int tries = 0; tries < 8; ++tries) {
        const int ball = static_cast<int>(random.whole(1, BALLS - 1));
        // `target` has a bit for each ball that may be played. After eight misses the finger just
        // looks up to 0.4 radians aside.
        if (!(target(match) >> ball & 1) || !table.isOnTable(ball)) continue;
        const Position at = table.getPosition(ball);
        return std::atan2(at.y - cue.y, at.x - cue.x);
    }
    return angle + random.randomf(-0.4, 0.4);
}

} // namespace

pool::Placed strokeOf(const Referee& referee, const Character& who, Random& random) {
    Placed turn = takeTurn(referee.table(), referee.match(), who, [&random] { return random.next(); });
    if (who.strength >= 0 || referee.match().untouched) return turn;
    // Weaker than the weakest who plays with care.
    constexpr double worst = 0.12; // radians
    // Four draws between 0 and 1, less their mean of 2, make a bell around 0; 1.73 brings its
    // spread to 1. At strength -1 the aim is thus off by 0.12 radians as a rule, at -0.5 by 0.06.
    const double slip = (random.unit() + random.unit() + random.unit() + random.unit() - 2) * 1.73;
    const double angle = std::atan2(turn.hit.ay, turn.hit.ax) - slip * worst * who.strength;
    turn.hit.ax = static_cast<int>(std::lround(std::cos(angle) * ONE));
    turn.hit.ay = static_cast<int>(std::lround(std::sin(angle) * ONE));
    return turn;
}

ComputerTurn planTurn(const Referee& referee, const Character& who, const CueLimits& cue, Spot aim,
                      Random& random, bool isKind) {
    const Match& match = referee.match();
    const Physics& table = referee.table();
    ComputerTurn turn;
    turn.stroke = isKind ? kindStrokeOf(referee, who, random) : strokeOf(referee, who, random);
    Hit& hit = turn.stroke.hit;
    // In 64 bits, for the product may not fit an int. A cue with half of `ONE` strikes at most
    // half as hard as `HIT_MAX`.
    hit.force = std::min(hit.force, static_cast<int>(int64_t{T_PHYSICS.HIT_MAX} * cue.force / ONE));
    // Shortens the spin but keeps its direction: a limit of 300 turns (300, 400), which is 500
    // long, into (180, 240).
    const double most = cue.spin / std::max<double>(cue.spin, std::hypot(hit.sx, hit.sy));
    hit.sx = static_cast<int>(hit.sx * most);
    hit.sy = static_cast<int>(hit.sy * most);

    const Spot spot = turn.stroke.spot;
    const double hard = match.untouched ? 0.2 : hardness(table, match, spot);
    const double angle = std::atan2(hit.ay, hit.ax);
    Finger finger(turn, random);
    finger.pointsTo(aim);
    finger.wait(0.6, 1.2 + hard);
    if (match.hand != Hand::none) {
        const Position lies = table.getPosition(0);
        slide(finger, Gesture::place, {lies.x, lies.y}, spot, random.randomf(0.5, 1.1));
        finger.wait(0.3, 0.8);
    }
    if (random.unit() < 0.2 + 0.4 * hard) {
        finger.turnTo(otherWay(table, match, spot, angle, random));
        finger.wait(0.3, 0.6 + hard);
    }
    // Past it, back, and ever closer.
    double off = random.randomf(0.03, 0.12) * (random.unit() < 0.5 ? -1 : 1);
    // One try for the easiest shot, two or three for the hardest. An offset of 0.1 goes on to
    // -0.035, then 0.012.
    for (int tries = 1 + static_cast<int>(random.unit() + 1.6 * hard); tries > 0; --tries, off *= -0.35) {
        finger.turnTo(angle + off);
        finger.wait(0.1, 0.3 + 0.4 * hard);
    }
    finger.turnTo(angle);
    // The way through the angle may round differently, and the last aim shown has to be the one
    // that is struck.
    turn.gestures.back().x = hit.ax;
    turn.gestures.back().y = hit.ay;
    if (hit.sx != 0 || hit.sy != 0) {
        finger.wait(0.2, 0.5);
        slide(finger, Gesture::spin, {}, {hit.sx, hit.sy}, random.randomf(0.2, 0.5));
    }
    finger.wait(0.4, 0.9 + 0.6 * hard);
    turn.strikeAt = finger.now();
    return turn;
}
