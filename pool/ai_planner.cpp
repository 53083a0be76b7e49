/*
 * Chooses a shot by simulation: ideas of several kinds are listed, each is played on a copy of the
 * table and rated by what it leaves, and the best are played again with slightly wrong aim and
 * force. The ideas gather in one shared list that steadiest() ranks, shakes and empties, so the
 * noting methods have to run before it. Pots, tricks and hiding shots share one scale of value,
 * from about -1 for a lost match to 1 for a won one, and so compete directly. With ball in hand,
 * bestSpot() searches the layout alone, without playing anything.
 */
#include "pool/ai_planner.h"

#include <algorithm>
#include <cmath>

namespace pool {

namespace {

// A pot is called easy when it survives this error of the aim, in radians.
constexpr double comfort = 0.006;

// The match in which these balls are the shooter's.
Match matchOf(const Layout& layout, Balls wanted) {
    Match match;
    match.untouched = match.opening = false;
    match.hand = Hand::none;
    match.off = ~layout.onTable() & 0xffff;
    const Balls solids = ballsOf(Group::solids), stripes = ballsOf(Group::stripes);
    if (wanted & solids && wanted & stripes) return match;
    // When neither group is wanted, the shooter gets the solids if none of them is left on the
    // table, else the stripes. A lone wanted 8 beside the 3 thus makes the shooter stripes, and
    // all stripes are marked off below.
    const bool solid = wanted & solids || !(wanted & stripes || layout.onTable() & solids);
    match.groups = {Group::solids, Group::stripes};
    if (!solid) std::swap(match.groups[0], match.groups[1]);
    // Only the black is wanted, whatever else lies there: as if the group were cleared.
    if (!(wanted & (solids | stripes))) match.off |= ballsOf(match.groups[0]);
    return match;
}

// How likely the shooter runs on from here, each pot followed by one that lies open from where the cue ball
// meets the last: it seldom stays there, but seldom gets far without intent.
double runFrom(Layout& layout, Point cue, Match& match, int depth) {
    constexpr double share = 0.7; // of what follows in a pot's worth
    constexpr size_t breadth = 4;
    const std::vector<Pot> pots = layout.pots(cue, target(match));
    double best = 0;
    for (size_t i = 0; i < pots.size() && i < breadth; ++i) {
        const double chance = chanceOf(pots[i], comfort);
        // This relies on the pots coming best first. What follows can only lower a pot's worth, so
        // once the bare chance is no better than the best so far, no later pot can win.
        if (chance <= best) break;
        double rest = 1;
        const int ball = pots[i].ball;
        if (depth > 1 && ball != 8) {
            // Layout and match are changed in place for the deeper look and put back after it, so
            // the caller finds both as they were.
            match.off |= 1u << ball;
            layout.take(ball);
            rest = runFrom(layout, cue + towards(pots[i].aim) * pots[i].reach, match, depth - 1);
            layout.put(ball);
            match.off &= ~(1u << ball);
        }
        // A chance of 0.8 with 0.5 to follow is worth 0.8 * (0.3 + 0.7 * 0.5) = 0.52. With no pot
        // to follow, 0.3 of the chance remains.
        best = std::max(best, chance * (1 - share + share * rest));
    }
    return best;
}

// Balls of the shooter's that can't be potted as they lie.
double problems(const Layout& layout, const Match& match) {
    if (match.groups[0] == Group::open) return 0;
    const Balls left = (ballsOf(match.groups[0]) | ballsOf(Group::black)) & ~match.off;
    double sum = 0;
    for (int ball = 1; ball < BALLS; ++ball)
        if (left >> ball & 1) sum += 1 - layout.ease(ball);
    return sum;
}

} // namespace

Skill::Skill(const Character& who) {
    const double s = std::clamp(who.strength, 0.0, 1.0);
    // Steps are equal in ratio, not in difference: strength 0.5 gives an aim error of sqrt(0.03 *
    // 0.0004), about 0.0035, where a straight line would give 0.015.
    const auto between = [s](double weakest, double best) { return weakest * std::pow(best / weakest, s); };
    aim = between(0.03, 0.0004);
    force = between(0.25, 0.015);
    spin = between(0.2, 0.02);
    pots = 2 + static_cast<int>(std::lround(4 * s));
    forces = 2 + static_cast<int>(std::lround(2 * s));
    spins = s < 0.3 ? 1 : s < 0.7 ? 3 : 5;
    ahead = s;
    tricks = s > 0.6;

    const Style& style = who.style;
    // A style value below 0 is unset and leaves what strength or the defaults have given.
    if (style.patience >= 0) ahead = style.patience;
    if (style.banks >= 0) {
        tricks = true;
        pleasure = style.banks;
    }
    if (style.safety >= 0) {
        // Safety 0 accepts nearly any pot (-0.7), 0.25 asks for about -0.08, and 1 asks for 0.55,
        // so a careful player looks at hiding shots far more often.
        enough = -0.7 + 1.25 * std::sqrt(style.safety);
        caution = style.safety;
    }
    if (style.power >= 0) {
        push = 0.8 * std::max(0.0, 2 * style.power - 1);
        if (style.power < 0.5) forces = std::max(1, static_cast<int>(std::lround(2 * style.power * forces)));
    }
}

Hit hitOf(const Idea& idea, const Constants& constants) {
    const auto whole = [](double v) { return static_cast<int>(std::lround(v * ONE)); };
    // Spin outside the unit circle is shortened, keeping its direction: (0.8, 0.8) becomes about
    // (0.707, 0.707). The extra 0.0001 leaves room for rounding to whole numbers.
    const double size = std::max(1.0, std::hypot(idea.sx, idea.sy) * 1.0001);
    return {std::clamp(static_cast<int>(std::lround(idea.force)), 1, constants.HIT_MAX),
            whole(std::cos(idea.aim)), whole(std::sin(idea.aim)), whole(idea.sx / size),
            whole(idea.sy / size)};
}

// The match is made from the layout, so layout has to stay declared before match in the class:
// members are set up in that order, whatever this list says.
Planner::Planner(const Physics& t, Balls wanted, const Skill& s)
    : table(t), skill(s), layout(t), match(matchOf(layout, wanted)) {}

// What the table is worth to the shooter after a shot.
double Planner::worth(const Physics& after, const Contacts& seen) const {
    const Ruling ruling = judge(match, seen);
    const Match& next = ruling.next;
    if (next.winner != -1) return next.winner == 0 ? 1 : -1;
    // Ball in hand is taken as the other player's gain, only a little better than losing.
    if (next.hand != Hand::none) return -0.9;
    Layout then(after);
    if (next.player != 0) {
        const std::vector<Pot> pots = then.pots(then.at(0), target(next));
        return pots.empty() ? 0 : -0.7 * chanceOf(pots.front(), comfort);
    }
    // runFrom() works on its match in place, so it gets a copy. It also restores the layout, which
    // is why problems() may be evaluated before or after it.
    Match run = next;
    // Never nothing: who pots can still play safe.
    const double ahead = (runFrom(then, then.at(0), run, 3) + 1 / (1 + problems(then, next))) / 2;
    // Keeping the turn brings 0.2 to 0.9, while passing it on brings 0 at best. With no care for
    // the next balls each such shot gets the same 0.55.
    return 0.2 + 0.7 * (skill.ahead * ahead + (1 - skill.ahead) * 0.5);
}

double Planner::tryOut(const Idea& idea) {
    // Of shots that bring the same, a player takes the plain one.
    constexpr double forceCost = 0.05, spinCost = 0.02, trickCost = 0.3;
    Physics copy = table;
    ++trials;
    // A refused stroke still counts as a trial and rates like a lost match.
    if (!copy.hit(hitOf(idea, table.getConstants()))) return -1;
    copy.run(contacts);
    return worth(copy, contacts) - (idea.pleasure > 0 ? trickCost * (1 - idea.pleasure) : 0) -
           forceCost * idea.force / table.getConstants().HIT_MAX - spinCost * std::hypot(idea.sx, idea.sy);
}

void Planner::note(Idea idea) {
    idea.value = tryOut(idea);
    ideas.push_back(idea);
}

// What carries the ball to the pocket. A struck ball slides first and keeps five sevenths of its speed.
double Planner::leastForce(const Pot& pot) const {
    // Worked backwards from the pocket with v * v = 2 * slowing * way. Dividing by the cosine
    // makes up for a cut, so one of 60 degrees needs twice the speed. The last line takes a speed
    // of 4 * ONE as full force, adds a tenth and stops at HIT_MAX, which also catches the steepest
    // cuts.
    const Constants& c = table.getConstants();
    const double slowing = c.ROLLING_FRICTION * 600.0 * 5 / 7;
    const double ball = std::sqrt(2 * slowing * pot.way) * 7 / 5;
    const double cue = ball / std::cos(pot.cut);
    const double start = std::sqrt(cue * cue + 2 * slowing * pot.reach) * 6 / 5;
    return std::min<double>(c.HIT_MAX, 1.1 * start * c.HIT_MAX / (4.0 * ONE));
}

void Planner::notePots() {
    static constexpr double spins[5][2] = {{0, 0}, {0, -0.7}, {0, 0.7}, {-0.6, 0}, {0.6, 0}};
    const std::vector<Pot> pots = layout.pots(layout.at(0), target(match));
    const double most = table.getConstants().HIT_MAX;
    for (size_t i = 0; i < pots.size() && i < static_cast<size_t>(skill.pots); ++i) {
        // Only the first three pots are tried with side spin. The order of the spin table matters,
        // since a lower count simply takes its first rows.
        const int tried = i < 3 ? skill.spins : std::min(skill.spins, 3);
        const double least = leastForce(pots[i]);
        // Push moves the start between least and most by ratio: from 1000 towards 10000, a push of
        // 0.4 starts at about 2512. Each further step is half as hard again, until full force is
        // passed.
        double force = least * std::pow(most / least, skill.push);
        for (int step = 0; step < skill.forces && force <= most * 1.001; ++step, force *= 1.5)
            for (int spin = 0; spin < tried; ++spin)
                note({pots[i].aim, force, spins[spin][0], spins[spin][1]});
    }
}

void Planner::noteTricks() {
    const Point cue = layout.at(0);
    const std::vector<Pot> combinations = layout.combinations(cue, target(match));
    for (size_t i = 0; i < combinations.size() && i < 4; ++i)
        for (const double force : {1.0, 1.6})
            note({.aim = combinations[i].aim,
                  .force = force * leastForce(combinations[i]),
                  .pleasure = skill.pleasure});
    for (const double bounce : {0.75, 0.9, 1.08}) {
        const std::vector<Pot> banks = layout.banks(cue, target(match), bounce);
        for (size_t i = 0; i < banks.size() && i < 4; ++i)
            note({.aim = banks[i].aim,
                  .force = (bounce > 1 ? 1.0 : 1.8) * leastForce(banks[i]),
                  .pleasure = skill.pleasure});
    }
}

// Ways to meet the own balls, thick and thin, to leave the other player nothing.
void Planner::noteTouches() {
    constexpr size_t most = 14;
    const Point cue = layout.at(0);
    std::vector<double> aims;
    for (int ball = 1; ball < BALLS; ++ball) {
        if (!(target(match) & layout.onTable() & 1u << ball)) continue;
        const Point way = layout.at(ball) - cue;
        // This is the angle at which the cue ball just grazes the other, so a part of 0 hits it
        // full and 0.93 barely. The limit of 1 keeps asin defined when rounding puts touching
        // balls too close.
        const double half = std::asin(std::min(1.0, 2 * layout.radius() / lengthOf(way)));
        for (const double part : {-0.93, -0.75, -0.4, 0.0, 0.4, 0.75, 0.93}) {
            const double aim = angleOf(way) + part * half;
            const Hit hit = hitOf({aim, 1}, table.getConstants());
            // Aims that would meet another ball first are dropped.
            if (table.sight(hit.ax, hit.ay).id == ball) aims.push_back(aim);
        }
    }
    // Rounded up so that at most 14 aims remain: 20 aims give a stride of 2 and 10 aims. Without
    // aims the stride is 0, but then the loop doesn't start.
    const size_t stride = (aims.size() + most - 1) / most;
    for (size_t i = 0; i < aims.size(); i += stride)
        for (const double force : {9000.0, 18000.0, 34000.0}) note({aims[i], force});
}

// Off a cushion, when no ball of one's own can be seen.
void Planner::noteKicks() {
    int balls = 0;
    for (int ball = 1; ball < BALLS; ++ball) {
        // The count rises only for wanted balls on the table, so the first five of those are
        // tried.
        if (!(target(match) & layout.onTable() & 1u << ball) || ++balls > 5) continue;
        for (const double bounce : {0.75, 0.9, 1.08})
            for (const double aim : aimsOffRails(layout.at(0), layout.at(ball), bounce))
                note({aim, bounce > 1 ? 20000.0 : 32000.0});
    }
}

// A shot is worth what it brings on average when the hand errs, misses included.
Idea Planner::steadiest() {
    // Ways to hide the cue ball look poorer at first than pots that may fail.
    const size_t kept = std::min(ideas.size(), static_cast<size_t>(8 + 16 * skill.caution));
    std::partial_sort(ideas.begin(), ideas.begin() + kept, ideas.end(),
                      [](const Idea& a, const Idea& b) { return a.value > b.value; });
    Idea best;
    for (size_t i = 0; i < kept; ++i) {
        Idea idea = ideas[i];
        double sum = idea.value, worst = idea.value;
        for (const double off : {-1.3, -0.6, 0.6, 1.3}) {
            Idea missed = idea;
            // Pleasure shrinks the imagined error of the aim but not that of the force. At 1 a
            // trick is judged as if it were aimed perfectly.
            missed.aim += off * skill.aim * (1 - idea.pleasure);
            missed.force *= 1 - off * skill.force;
            const double value = tryOut(missed);
            sum += value;
            worst = std::min(worst, value);
        }
        // Values of 0.8, 0.6, 0.6, -0.2 and -0.3 average 0.3. With a caution of 0.5 the worst
        // pulls that down to 0.
        idea.value = sum / 5 * (1 - skill.caution) + worst * skill.caution;
        if (idea.value > best.value) best = idea;
    }
    ideas.clear();
    return best;
}

// A pot has to pass the bar twice, first as planned and then shaken. One that fails the second
// time is still kept to compete with the other shots, and wins a tie. If nothing at all was found,
// the result is an idle Idea with a value of -2.
Idea Planner::best() {
    notePots();
    if (skill.pleasure > 0) noteTricks();
    Idea pot;
    if (std::any_of(ideas.begin(), ideas.end(),
                    [this](const Idea& idea) { return idea.value > skill.enough; })) {
        pot = steadiest();
        if (pot.value > skill.enough) return pot;
    }
    noteTouches();
    // Pots that never reached the bar are still in the list here, so kicks are tried only when
    // there are neither pots nor touches.
    if (ideas.empty()) noteKicks();
    if (skill.tricks && skill.pleasure == 0) noteTricks();
    const Idea other = steadiest();
    return other.value > pot.value ? other : pot;
}

Spot Planner::bestSpot(const std::vector<Spot>& spots) const {
    constexpr size_t kept = 16;
    struct Place {
        Spot spot;
        double slack;
    };
    std::vector<Place> places;
    // At most 160 spots are looked at: 500 give a stride of 4 and 125 spots. Only the 16 with the
    // easiest first pot get the costly look ahead.
    const size_t stride = 1 + spots.size() / 160;
    for (size_t i = 0; i < spots.size(); i += stride) {
        const Spot& spot = spots[i];
        const std::vector<Pot> pots =
            layout.pots({static_cast<double>(spot.x), static_cast<double>(spot.y)}, target(match));
        places.push_back({spot, pots.empty() ? 0 : pots.front().slack});
    }
    std::stable_sort(places.begin(), places.end(),
                     [](const Place& a, const Place& b) { return a.slack > b.slack; });
    // This stands when no spot promises a run, as only a value above 0 replaces it.
    Spot best = places.empty() ? Spot{} : places.front().spot;
    double most = 0;
    for (size_t i = 0; i < places.size() && i < kept; ++i) {
        Layout then = layout;
        Match run = match;
        const Spot& spot = places[i].spot;
        const double value =
            runFrom(then, {static_cast<double>(spot.x), static_cast<double>(spot.y)}, run, 3);
        if (value <= most) continue;
        most = value;
        best = spot;
    }
    return best;
}

} // namespace pool
