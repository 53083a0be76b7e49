#include "pool/rules.h"

#include <bit>

namespace {

constexpr Balls cueBall = 1u << 0;
constexpr Balls black = 1u << 8;
constexpr Balls solids = 0x00fe;
constexpr Balls stripes = 0xfe00;
constexpr Balls objectBalls = solids | black | stripes;
constexpr int breakCushions = 4;

struct ReasonRow {
    Reason reason;
    std::string_view name;
    std::string_view detail;
    bool foul;
};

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

Balls maskOf(const std::vector<Shot::Pot>& potted) {
    Balls mask = 0;
    for (const Shot::Pot& pot : potted) mask |= 1u << pot.ball;
    return mask;
}

// The first fault in the order in which a player would name it; `missed` when the shot was fair.
Reason foulOf(const Match& match, const Shot& shot, Balls fallen) {
    if (fallen & cueBall) return Reason::scratch;
    if (shot.first == 0) return Reason::noContact;
    if (!(target(match) & 1u << shot.first)) return Reason::wrongBall;
    if (fallen) return Reason::missed;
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
    const int count = ++next.fouls[next.player];
    if (rules.maxFouls > 0 && count >= rules.maxFouls) return over(ruling, Reason::tooManyFouls, other);
    ruling.reason = reason;
    next.player = other;
    next.hand = next.opening ? Hand::behindLine : Hand::anywhere;
    return ruling;
}

// A fair shot on an open table gives the shooter the group of the first ball that fell, the black aside.
bool chooseGroups(Match& next, const Shot& shot) {
    for (const Shot::Pot& pot : shot.potted) {
        if (pot.ball == 8) continue;
        const bool solid = pot.ball < 8;
        next.groups[next.player] = solid ? Group::solids : Group::stripes;
        next.groups[1 - next.player] = solid ? Group::stripes : Group::solids;
        return true;
    }
    return false;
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

void Shot::ballMet(int a, int b) {
    if (first == 0 && (a == 0 || b == 0)) first = a + b;
}

void Shot::cushionMet(int ball) {
    if (first != 0) cushioned |= 1u << ball;
}

void Shot::pocketed(int ball, int pocket) {
    potted.push_back({ball, pocket});
}

Balls target(const Match& match, int player) {
    const Balls left = ballsOf(match.groups[player]) & ~match.off;
    return (left & ~black) ? left : black;
}

Ruling judge(const Match& match, const Shot& shot, const Rules& rules) {
    const Balls fallen = maskOf(shot.potted);
    const bool onBlack = target(match) == black;
    const Reason fault = foulOf(match, shot, fallen);
    const bool fair = fault == Reason::missed;

    Ruling ruling{match};
    Match& next = ruling.next;
    next.hand = Hand::none;
    next.untouched = match.untouched && shot.first == 0;
    next.opening = match.untouched;
    ruling.spotted = fallen & (match.untouched ? cueBall | black : cueBall);
    next.off = (match.off | fallen) & ~ruling.spotted;

    if (fallen & black && !match.untouched) {
        if (!fair) return over(ruling, Reason::blackFoul, 1 - match.player);
        return onBlack ? over(ruling, Reason::blackPotted, match.player)
                       : over(ruling, Reason::blackEarly, 1 - match.player);
    }
    if (!fair) return foul(ruling, fault, rules);

    next.fouls[match.player] = 0;
    if (match.untouched) {
        if (fallen) ruling.reason = fallen & black ? Reason::blackSpotted : Reason::potted;
    } else if (match.groups[match.player] == Group::open) {
        if (chooseGroups(next, shot)) ruling.reason = Reason::grouped;
    } else if (fallen & ballsOf(match.groups[match.player])) {
        ruling.reason = Reason::potted;
    }
    if (ruling.reason == Reason::missed) next.player = 1 - match.player;
    return ruling;
}

Ruling judgeTimeOut(const Match& match, const Rules& rules) {
    return foul({match}, Reason::timeOut, rules);
}

Ruling judgeGaveUp(const Match& match, int player) {
    return over({match}, Reason::gaveUp, 1 - player);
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
