/*
 * Plays strokes out on its own table and keeps the match by them. A stroke rolls first, then judge
 * rules on the contacts it gathered, and book brings the figures up to the new state. A time out
 * skips the rolling, and giving up skips the figures too.
 */
#include "server/match/referee.h"

#include <bit>

using namespace pool;

namespace {

bool isPot(Reason reason) {
    return reason == Reason::potted || reason == Reason::grouped || reason == Reason::blackPotted;
}

} // namespace

Referee::Referee(const Rules& rules, int first, const Chance& chance) : rules_(rules) {
    table_.init(rack(chance));
    match_.player = first;
}

bool Referee::mayPlace(const Spot& spot, bool sawFoul) const {
    if (isOver() || match_.hand == Hand::none) return false;
    return isAllowed(sawFoul || match_.untouched ? match_.hand : Hand::anywhere, spot);
}

bool Referee::place(const Spot& spot, bool sawFoul) {
    return mayPlace(spot, sawFoul) && table_.freeBall(spot.x, spot.y, 0);
}

Referee::Shot Referee::strike(const Hit& hit) {
    Shot shot;
    Contacts contacts;
    if (isOver() || (shot.seconds = roll(hit, contacts)) == 0) return shot;
    // Kept now, since the ruling may pass the turn, but the stroke belongs to who played it.
    const int player = match_.player;
    shot.played = true;
    ++figures_[player].strokes;
    const Ruling ruling = judge(match_, contacts, rules_);
    shot.reason = ruling.reason;
    match_ = ruling.next;
    putBack(table_, ruling.spotted);
    book(player, contacts, ruling.reason);
    return shot;
}

double Referee::roll(const Hit& hit, Contacts& contacts) {
    ShotTrace trace;
    trace.begin(table_, hit, target(match_), match_.untouched);
    if (!table_.hit(hit)) return 0;
    int steps = 0;
    // One step at a time, so that the trace sees the table as it is at each contact. Within a step
    // it gets balls, then cushions, then pockets; the judge gets them in the order they came.
    for (Contacts met; table_.run(met, 1) > 0; ++steps) {
        for (const auto kind : {Contact::ball, Contact::cushion, Contact::pocket})
            for (const Contact& c : met)
                if (c.kind == kind) trace.add(table_, kind, c.a, c.b);
        contacts.insert(contacts.end(), met.begin(), met.end());
    }
    const Praise praise = trace.end(table_);
    // The ruling isn't applied yet, so match_.player is still the shooter.
    if (praise.level > 0) figures_[match_.player].praises.push_back(praise);
    return static_cast<double>(steps) / STEPS_PER_SECOND;
}

Reason Referee::timeOut() {
    const int player = match_.player;
    const Ruling ruling = judgeTimeOut(match_, rules_);
    match_ = ruling.next;
    book(player, {}, ruling.reason);
    return ruling.reason;
}

void Referee::giveUp(int player) {
    const Ruling ruling = judgeGaveUp(match_, player);
    match_ = ruling.next;
    ending_ = ruling.reason;
}

// Needs match_ as the ruling left it, so that a stroke that settles the groups is counted by the
// new ones.
void Referee::book(int player, const Contacts& contacts, Reason reason) {
    ending_ = reason;
    Figures& own = figures_[player];
    own.fouls += isFoul(reason);
    const Balls counted = (ballsOf(match_.groups[player]) | ballsOf(Group::black)) & match_.off;
    if (isPot(reason)) {
        for (const Contact& contact : contacts)
            if (contact.kind == Contact::pocket && counted >> contact.a & 1)
                own.runs.pot(contact.a), ++own.potted;
    } else if (reason != Reason::blackSpotted) {
        own.runs.miss();
    }
    // Both are counted anew, as a stroke can pot the other player's balls.
    for (int one = 0; one < 2; ++one) {
        const Group group = match_.groups[one];
        figures_[one].ownBalls = group == Group::open ? 0 : std::popcount(ballsOf(group) & match_.off);
    }
    // Added after the recount, which would overwrite it: seven own balls and the black make eight.
    if (reason == Reason::blackPotted) ++own.ownBalls;
}
