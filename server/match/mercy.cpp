#include "server/match/mercy.h"

#include <bit>
#include <cmath>

using namespace pool;

namespace {

constexpr int lead = 2;      // so many balls the computer may be ahead
// Strokes before it lets the match end: for who pots hardly anything, and for everybody.
constexpr int soon = 7, late = 13;
constexpr int poor = 5; // balls that are left by then
constexpr int mercyTries = 60;

// Of the player's own balls on the table.
int left(const Match& match, int player) {
    const Group group = match.groups[player];
    return group == Group::open ? 7 : std::popcount(ballsOf(group) & ~match.off);
}

Match after(Referee table, const Placed& turn) {
    if (table.match().hand != Hand::none) table.place(turn.spot);
    table.strike(turn.hit);
    return table.match();
}

void turnBy(Hit& hit, double angle) {
    angle += std::atan2(hit.ay, hit.ax);
    hit.ax = static_cast<int>(std::lround(std::cos(angle) * ONE));
    hit.ay = static_cast<int>(std::lround(std::sin(angle) * ONE));
}

} // namespace

Placed kindStrokeOf(const Referee& referee, const Character& who, Random& random) {
    const Placed turn = strokeOf(referee, who, random);
    const Match& now = referee.match();
    if (now.untouched) return turn;
    const int own = now.player, other = 1 - own;
    const bool isLate = referee.figures(own).strokes >= (left(now, other) >= poor ? soon : late);
    const auto isKind = [&](const Match& next) {
        if (next.winner != -1) return next.winner == other;
        return left(next, own) >= left(now, own) || left(next, own) >= std::max(2, left(next, other) - lead);
    };
    Placed best = turn;
    bool found = isKind(after(referee, turn));
    for (int i = 0; i < mercyTries && (isLate || !found); ++i) {
        Placed next = turn;
        // Ever further off.
        turnBy(next.hit, random.randomf(-1, 1) * (0.01 + 0.15 * i / mercyTries));
        if (isLate) next.hit.force = static_cast<int>(next.hit.force + random.unit() * (T_PHYSICS.HIT_MAX - next.hit.force));
        const Match end = after(referee, next);
        if (isLate && end.winner == other) return next;
        if (!found && isKind(end)) best = next, found = true;
    }
    return best;
}
