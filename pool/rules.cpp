/*
 * Judges shots, checks what a player asks for, and sets balls on the table. A shot's contacts are
 * boiled down to a Shot, foulOf looks for a fault in it, and judge writes the outcome into a copy
 * of the match, so the caller's match stays as it was. Fouls and lost matches end in foul and
 * over, which time-outs and leaving use too. The caller hands the ruling's spotted balls to
 * putBack, which alone here touches the table.
 */
#include "pool/rules.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace pool {

namespace {

constexpr Balls cueBall = 1u << 0;
constexpr Balls black = 1u << 8;
constexpr Balls solids = 0x00fe;
constexpr Balls stripes = 0xfe00;
constexpr Balls objectBalls = solids | black | stripes;
constexpr int breakCushions = 4;

// Table pixels as the physics has them.
constexpr int length(int pixels) {
    // Multiplied before it is divided, or anything under 480 pixels would come out as 0.
    return pixels * ONE / 480;
}
constexpr int headSpot = -length(216);
constexpr int footSpot = length(216);

struct ReasonRow {
    Reason reason;
    std::string_view name;
    std::string_view detail;
    bool foul;
};

// The rows stand in the order of Reason, since rowOf takes the enum's value as the index.
constexpr ReasonRow reasons[] = {
    {Reason::potted, "potted", "turn", false},
    {Reason::grouped, "grouped", "select", false},
    {Reason::blackSpotted, "blackSpotted", "turn", false},
    {Reason::missed, "missed", "turn", false},
    {Reason::scratch, "scratch", "foul", true},
    {Reason::noContact, "noContact", "foul", true},
    {Reason::wrongBall, "wrongBall", "foul", true},
    {Reason::noCushion, "noCushion", "foul", true},
    {Reason::weakBreak, "weakBreak", "foul", true},
    {Reason::timeOut, "timeOut", "foul", true},
    {Reason::blackPotted, "blackPotted", "", false},
    {Reason::blackEarly, "blackEarly", "", false},
    {Reason::blackFoul, "blackFoul", "", true},
    {Reason::tooManyFouls, "tooManyFouls", "", true},
    {Reason::gaveUp, "gaveUp", "", false},
};

const ReasonRow& rowOf(Reason reason) {
    return reasons[static_cast<size_t>(reason)];
}

// What of a shot the rules ask for.
struct Shot {
    explicit Shot(const Contacts& contacts);

    Balls first = 0;     // the ball that the cue ball met first, or several met at the same moment
    int firstFallen = 0; // of the groups; 0: none
    Balls fallen = 0;
    Balls cushioned = 0; // met a cushion or a jaw after the first contact
};

Shot::Shot(const Contacts& contacts) {
    bool meets = true; // until the moment after the first contact
    for (const Contact& contact : contacts) {
        // Once first is set, a contact that isn't together with the one before ends the moment for
        // good.
        meets = meets && (first == 0 || contact.together);
        switch (contact.kind) {
        case Contact::ball:
            // One of the two is ball 0, so the sum is the other's number: 0 and 9 set bit 9.
            if (meets && (contact.a == 0 || contact.b == 0)) first |= 1u << (contact.a + contact.b);
            break;
        case Contact::cushion:
            // Who pushes a ball into the cushion that it lies against hasn't driven it there.
            if (first != 0 && !contact.pressed) cushioned |= 1u << contact.a;
            break;
        case Contact::pocket:
            fallen |= 1u << contact.a;
            // A fallen cue ball leaves the 0 in place, so a later ball can still be the first.
            if (firstFallen == 0 && contact.a != 8) firstFallen = contact.a;
            break;
        }
    }
}

// The first fault in the order in which a player would name it; `missed` when the shot was fair.
Reason foulOf(const Match& match, const Shot& shot) {
    if (shot.fallen & cueBall) return Reason::scratch;
    if (shot.first == 0) return Reason::noContact;
    if (!(target(match) & shot.first)) return Reason::wrongBall; // a tie is the shooter's
    if (shot.fallen) return Reason::missed;
    // Counts balls, not contacts: one that meets three cushions is a single bit. The cue ball is
    // masked out.
    if (match.untouched && std::popcount(shot.cushioned & objectBalls) < breakCushions)
        return Reason::weakBreak;
    return shot.cushioned ? Reason::missed : Reason::noCushion;
}

Ruling over(Ruling ruling, Reason reason, int winner) {
    ruling.reason = reason;
    ruling.next.winner = winner;
    ruling.next.hand = Hand::none;
    return ruling;
}

Ruling foul(Ruling ruling, Reason reason, const Rules& rules) {
    Match& next = ruling.next;
    const int other = 1 - next.player;
    // The count grows even where maxFouls is 0, but then ends nothing. With 3, the first two fouls
    // pass the turn and the third loses.
    const int count = ++next.fouls[next.player];
    if (rules.maxFouls > 0 && count >= rules.maxFouls) return over(ruling, Reason::tooManyFouls, other);
    ruling.reason = reason;
    next.player = other;
    // After a shot, opening tells whether it was the break. A time-out keeps the old value, so a
    // ball in hand then stays behind the line too.
    next.hand = next.opening ? Hand::behindLine : Hand::anywhere;
    return ruling;
}

// The ball must be neither 0 nor 8: the test would take them for a solid and a stripe.
void choose(Match& next, int ball) {
    const bool solid = ball < 8;
    next.groups[next.player] = solid ? Group::solids : Group::stripes;
    next.groups[1 - next.player] = solid ? Group::stripes : Group::solids;
}

} // namespace

Balls ballsOf(Group group) {
    switch (group) {
    case Group::solids:
        return solids;
    case Group::stripes:
        return stripes;
    case Group::black:
        return black;
    case Group::open:
        break;
    }
    return objectBalls;
}

Balls target(const Match& match, int player) {
    // With solids and off = 0x007e, 0x0080 is left: ball 7. Once that is off too, nothing is left
    // and the black is the target.
    const Balls left = ballsOf(match.groups[player]) & ~match.off;
    return (left & ~black) ? left : black;
}

Ruling judge(const Match& match, const Contacts& contacts, const Rules& rules) {
    const Shot shot(contacts);
    const Balls fallen = shot.fallen;
    // Asked of the match before the shot: whoever pots the last own ball and the black in one fair
    // shot loses by blackEarly.
    const bool onBlack = target(match) == black;
    const Reason fault = foulOf(match, shot);
    const bool fair = fault == Reason::missed;

    Ruling ruling{match};
    Match& next = ruling.next;
    next.hand = Hand::none;
    // A break that met no ball leaves the rack as it was, so the next shot is a break again.
    next.untouched = match.untouched && shot.first == 0;
    next.opening = match.untouched;
    ruling.spotted = fallen & (match.untouched ? cueBall | black : cueBall);
    next.off = (match.off | fallen) & ~ruling.spotted;

    // Must come before the plain foul, which would let the match go on with the black off the
    // table.
    if (fallen & black && !match.untouched) {
        if (!fair) return over(ruling, Reason::blackFoul, 1 - match.player);
        return onBlack ? over(ruling, Reason::blackPotted, match.player)
                       : over(ruling, Reason::blackEarly, 1 - match.player);
    }
    if (!fair) return foul(ruling, fault, rules);

    next.fouls[match.player] = 0;
    // The break decides no groups; what falls there only keeps the turn.
    if (match.untouched) {
        if (fallen) ruling.reason = fallen & black ? Reason::blackSpotted : Reason::potted;
    } else if (match.groups[match.player] == Group::open) {
        // The first of the groups to fall decides, whatever fell after it.
        if (shot.firstFallen != 0) {
            choose(next, shot.firstFallen);
            ruling.reason = Reason::grouped;
        }
    } else if (fallen & ballsOf(match.groups[match.player])) {
        ruling.reason = Reason::potted;
    }
    // The reason is still the default when nothing above gave a ground to play on, as when only
    // the other group's balls fell.
    if (ruling.reason == Reason::missed) next.player = 1 - match.player;
    return ruling;
}

Ruling judgeTimeOut(const Match& match, const Rules& rules) {
    // Nothing else in the match changes: a time-out before the break leaves the break to the other
    // player.
    return foul({match}, Reason::timeOut, rules);
}

Ruling judgeGaveUp(const Match& match, int player) {
    return over({match}, Reason::gaveUp, 1 - player);
}

bool isAllowed(Hand hand, const Spot& spot) {
    // Behind the line means a smaller x, as headSpot is negative; the line itself is allowed.
    return hand == Hand::anywhere || (hand == Hand::behindLine && spot.x <= headSpot);
}

bool canPlay(const CueLimits& cue, const Hit& hit) {
    constexpr int64_t rounding = 2; // phones round up
    // In 64 bits, as the product may outgrow 32. A plain cue may hit with HIT_MAX + 2.
    const int64_t force = int64_t{T_PHYSICS.HIT_MAX} * cue.force / ONE + rounding;
    const int64_t spin = cue.spin + rounding, sx = hit.sx, sy = hit.sy;
    // Spin is bound by a circle, not a square: with a limit of 102, sx = sy = 80 fails, since
    // 12800 is more than 10404.
    return hit.force > 0 && hit.force <= force && (hit.ax != 0 || hit.ay != 0) && std::abs(sx) <= spin &&
           std::abs(sy) <= spin && sx * sx + sy * sy <= spin * spin;
}

bool isFoul(Reason reason) {
    return rowOf(reason).foul;
}
std::string_view turnDetail(Reason reason) {
    return rowOf(reason).detail;
}
std::string_view nameOf(Reason reason) {
    return rowOf(reason).name;
}

std::array<int, 2 * BALLS> rack(const Chance& chance) {
    // By rows from the apex: 4 is the triangle's middle, 10 and 14 are its rear corners.
    std::array<int, 15> order{};
    for (int i = 0; i < 15; ++i) order[i] = i + 1;
    const auto drawn = [&](int count) { return static_cast<int>(chance() % static_cast<uint64_t>(count)); };
    // Each place swaps with one up to and including itself; without the + 1 no ball could stay
    // where it is.
    for (int i = 14; i > 0; --i) std::swap(order[i], order[drawn(i + 1)]);
    const auto bring = [&](int place, auto wanted) {
        std::swap(order[place], *std::find_if(order.begin(), order.end(), wanted));
    };
    bring(4, [](int ball) { return ball == 8; });
    // Only after the black has gone to place 4: in this corner it would count as a stripe.
    const bool solidLeft = order[10] < 8;
    if ((order[14] < 8) == solidLeft) {
        // Can't find the ball in the other corner, which is of the wrong group, nor the black, so
        // both stay in place.
        const auto other = std::find_if(order.begin(), order.end(),
                                        [&](int ball) { return ball != 8 && (ball < 8) != solidLeft; });
        std::swap(order[14], *other);
    }

    const int radius = T_PHYSICS.BALL_R;
    // Balls set by hand never touch all alike, so no break is like the last.
    constexpr int looseness = 12;
    // Neighbours in the next row lie half of across aside and about 0.866 of it along, so they are
    // as far apart as those within a row.
    const int across = 2 * radius + looseness, along = across * 887 / 1024;
    std::array<int, 2 * BALLS> spots{headSpot, 0};
    for (int row = 0, place = 0; row < 5; ++row) {
        for (int i = 0; i <= row; ++i, ++place) {
            const int ball = order[place];
            // Shifts of 0 to 5 bring two neighbours less than 7 nearer, within the 12 that across
            // adds, so none overlap.
            spots[2 * ball] = footSpot + row * along + drawn(looseness / 2);
            // In row 2 the factors are -2, 0 and 2, which puts the balls at -across, 0 and across.
            spots[2 * ball + 1] = (2 * i - row) * across / 2 + drawn(looseness / 2);
        }
    }
    return spots;
}

void putBack(Physics& table, Balls spotted) {
    // Has to be above 0, or the loops below would try a taken spot forever.
    const int stride = table.getConstants().BALL_R / 4;
    const auto place = [&](int ball, int spot, int away) {
        if (!(spotted & 1u << ball)) return;
        for (int x = spot; x < ONE && x > -ONE; x += away)
            if (table.freeBall(x, 0, ball)) return;
        // A row of balls from the spot to the cushion: then before it.
        for (int x = spot; x < ONE && x > -ONE; x -= away)
            if (table.freeBall(x, 0, ball)) return;
    };
    // The sign of the stride is the way behind the spot: towards +x for the black, -x for the cue
    // ball.
    place(8, footSpot, stride);
    place(0, headSpot, -stride);
}

} // namespace pool
