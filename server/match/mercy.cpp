#include "server/match/mercy.h"

#include "pool/ai_layout.h"

#include <algorithm>
#include <bit>
#include <cmath>

using namespace pool;

namespace {

constexpr int lead = 2; // so many balls the computer may be ahead
// Strokes before it plays into the player's hands: for who pots hardly anything, and for everybody.
constexpr int soon = 3, late = 7;
constexpr int poor = 5; // balls that are left by then
// Strokes of a player after which the match has to end: of one who has potted nothing, and of anybody.
constexpr int hopeless = 12, endless = 60;
constexpr int mercyTries = 40;
constexpr double poorHand = 0.06; // by how much such a player errs, in radians

// Of the player's own balls on the table.
int left(const Match& match, int player) {
    const Group group = match.groups[player];
    return group == Group::open ? 7 : std::popcount(ballsOf(group) & ~match.off);
}

struct Outcome {
    Referee then;
    Reason reason;
};

Outcome outcomeOf(Referee table, const Placed& turn) {
    if (table.match().hand != Hand::none) table.place(turn.spot);
    const Reason reason = table.strike(turn.hit).reason;
    return {std::move(table), reason};
}

void turnBy(Hit& hit, double angle) {
    angle += std::atan2(hit.ay, hit.ax);
    hit.ax = static_cast<int>(std::lround(std::cos(angle) * ONE));
    hit.ay = static_cast<int>(std::lround(std::sin(angle) * ONE));
}

// How much a miss leaves the player: balls that fell for them by luck, and an easy one to go on with.
double giftOf(const Outcome& miss, const Match& before, int player) {
    const Match& match = miss.then.match();
    if (match.winner != -1 || match.player != player) return -1;
    const Position cue = miss.then.table().getPosition(0);
    const std::vector<Pot> pots =
        Layout(miss.then.table())
            .pots({static_cast<double>(cue.x), static_cast<double>(cue.y)}, target(match));
    double easiest = 0;
    for (const Pot& pot : pots) easiest = std::max(easiest, chanceOf(pot, poorHand));
    return left(before, player) - left(match, player) + easiest - (isFoul(miss.reason) ? 0.5 : 0);
}

} // namespace

Placed kindStrokeOf(const Referee& referee, const Character& who, Random& random) {
    const Placed turn = strokeOf(referee, who, random);
    const Match& now = referee.match();
    const int own = now.player, other = 1 - own;
    const Figures& figures = referee.figures(other);
    if (now.untouched || figures.strokes >= (figures.potted == 0 ? hopeless : endless)) return turn;
    const bool isLate = referee.figures(own).strokes >= (left(now, other) >= poor ? soon : late);
    const auto isKind = [&](const Match& next) {
        if (next.winner != -1) return false;
        return left(next, own) >= left(now, own) || left(next, own) >= std::max(2, left(next, other) - lead);
    };
    if (!isLate && isKind(outcomeOf(referee, turn).then.match())) return turn;
    Placed best = turn;
    double most = -2;
    for (int i = 0; i < mercyTries; ++i) {
        Placed next = turn;
        // Ever further off.
        turnBy(next.hit, random.randomf(-1, 1) * (0.01 + 0.15 * i / mercyTries));
        if (isLate) next.hit.force = static_cast<int>(next.hit.force * random.randomf(0.6, 1.3));
        next.hit.force = std::min(next.hit.force, T_PHYSICS.HIT_MAX);
        const double gift = giftOf(outcomeOf(referee, next), now, other);
        if (gift > most) best = next, most = gift;
    }
    return best;
}
