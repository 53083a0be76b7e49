#include "pool/ai_planner.h"

#include <algorithm>
#include <cmath>

namespace pool {

namespace {

// A pot that a good amateur calls easy is one that survives this error.
constexpr double comfort = 0.004;

// The match in which these balls are the shooter's.
Match matchOf(const Layout& layout, Balls wanted) {
    Match match;
    match.untouched = match.opening = false;
    match.hand = Hand::none;
    match.off = ~layout.onTable() & 0xffff;
    const Balls solids = ballsOf(Group::solids), stripes = ballsOf(Group::stripes);
    if (wanted & solids && wanted & stripes) return match;
    const bool solid = wanted & solids || !(wanted & stripes || layout.onTable() & solids);
    match.groups = {Group::solids, Group::stripes};
    if (!solid) std::swap(match.groups[0], match.groups[1]);
    // Only the black is wanted, whatever else lies there: as if the group were cleared.
    if (!(wanted & (solids | stripes))) match.off |= ballsOf(match.groups[0]);
    return match;
}

double easiest(const Layout& layout, Balls wanted) {
    const std::vector<Pot> pots = layout.pots(layout.at(0), wanted);
    return pots.empty() ? 0 : chanceOf(pots.front(), comfort);
}

} // namespace

Skill::Skill(double strength) {
    const double s = std::clamp(strength, 0.0, 1.0);
    const auto between = [s](double weakest, double best) { return weakest * std::pow(best / weakest, s); };
    aim = between(0.02, 0.0004);
    force = between(0.2, 0.015);
    spin = between(0.2, 0.02);
    pots = 2 + static_cast<int>(std::lround(5 * s));
    forces = 2 + static_cast<int>(std::lround(2 * s));
    spins = s < 0.3 ? 1 : s < 0.7 ? 3 : 5;
    ahead = s;
}

Hit hitOf(const Idea& idea, const Constants& constants) {
    const auto whole = [](double v) { return static_cast<int>(std::lround(v * ONE)); };
    const double size = std::max(1.0, std::hypot(idea.sx, idea.sy) * 1.0001);
    return {std::clamp(static_cast<int>(std::lround(idea.force)), 1, constants.HIT_MAX),
            whole(std::cos(idea.aim)), whole(std::sin(idea.aim)), whole(idea.sx / size),
            whole(idea.sy / size)};
}

Planner::Planner(const Physics& t, Balls wanted, const Skill& s)
    : table(t), skill(s), layout(t), match(matchOf(layout, wanted)) {}

// What the table is worth to the shooter after a shot.
double Planner::worth(const Physics& after, const Contacts& seen) const {
    const Ruling ruling = judge(match, seen);
    const Match& next = ruling.next;
    if (next.winner != -1) return next.winner == 0 ? 1 : -1;
    if (next.hand != Hand::none) return -0.9;
    const double chance = easiest(Layout(after), target(next));
    return next.player == 0 ? 0.2 + 0.7 * (skill.ahead * chance + (1 - skill.ahead) * 0.5) : -0.7 * chance;
}

double Planner::tryOut(const Idea& idea) {
    Physics copy = table;
    ++trials;
    if (!copy.hit(hitOf(idea, table.getConstants()))) return -1;
    copy.run(contacts);
    return worth(copy, contacts);
}

void Planner::note(Idea idea) {
    idea.value = tryOut(idea);
    ideas.push_back(idea);
}

// What carries the ball to the pocket's edge. A struck ball slides first and keeps five sevenths of its
// speed.
double Planner::leastForce(const Pot& pot) const {
    const Constants& c = table.getConstants();
    const double slowing = c.ROLLING_FRICTION * 600.0;
    const double ball = std::sqrt(2 * slowing * pot.way) * 7 / 5;
    const double cue = ball / std::cos(pot.cut);
    const double start = std::sqrt(cue * cue + 2 * slowing * pot.reach) * 6 / 5;
    return start * c.HIT_MAX / (4.0 * ONE);
}

void Planner::potting() {
    static constexpr double spins[5][2] = {{0, 0}, {0, -0.7}, {0, 0.7}, {-0.6, 0}, {0.6, 0}};
    const std::vector<Pot> pots = layout.pots(layout.at(0), target(match));
    const double most = table.getConstants().HIT_MAX;
    for (size_t i = 0; i < pots.size() && i < static_cast<size_t>(skill.pots); ++i) {
        const double least = leastForce(pots[i]);
        for (int step = 0; step < skill.forces; ++step) {
            const double force = least * std::pow(1.5, step) * 1.1;
            if (step > 0 && force > most) break;
            for (int spin = 0; spin < skill.spins; ++spin)
                note({pots[i].aim, std::min(force, most), spins[spin][0], spins[spin][1]});
        }
    }
}

// Every way to meet a ball of one's own, thick and thin: finds safe shots, and banks and combinations on the
// way.
void Planner::touching() {
    const Point cue = layout.at(0);
    for (int ball = 1; ball < BALLS; ++ball) {
        if (!(target(match) >> ball & 1)) continue;
        const Point way = layout.at(ball) - cue;
        const double half = std::asin(std::min(1.0, 2 * layout.radius() / lengthOf(way)));
        for (const double part : {-0.93, -0.75, -0.5, -0.25, 0.0, 0.25, 0.5, 0.75, 0.93}) {
            const double aim = angleOf(way) + part * half;
            const Hit hit = hitOf({aim, 1}, table.getConstants());
            if (table.sight(hit.ax, hit.ay).id != ball) continue;
            for (const double force : {9000.0, 18000.0, 34000.0}) note({aim, force});
        }
    }
}

// Off one cushion, when no ball of one's own can be seen.
void Planner::kicking() {
    const double right = 419.0 / 480 * ONE, top = 203.0 / 480 * ONE;
    const Point cue = layout.at(0);
    for (int ball = 1; ball < BALLS; ++ball) {
        if (!(target(match) >> ball & 1)) continue;
        const Point at = layout.at(ball);
        for (const Point image : {Point{2 * right - at.x, at.y}, Point{-2 * right - at.x, at.y},
                                  Point{at.x, 2 * top - at.y}, Point{at.x, -2 * top - at.y}}) {
            const double aim = angleOf(image - cue);
            for (const double off : {-0.03, 0.0, 0.03})
                for (const double force : {20000.0, 36000.0}) note({aim + off, force});
        }
    }
}

// A shot is worth what it brings on average when the hand errs, misses included.
Idea Planner::steadiest() {
    const size_t kept = std::min<size_t>(ideas.size(), 10);
    std::partial_sort(ideas.begin(), ideas.begin() + kept, ideas.end(),
                      [](const Idea& a, const Idea& b) { return a.value > b.value; });
    Idea best;
    for (size_t i = 0; i < kept; ++i) {
        Idea idea = ideas[i];
        double sum = idea.value;
        for (const double off : {-1.3, -0.6, 0.6, 1.3}) {
            Idea missed = idea;
            missed.aim += off * skill.aim;
            missed.force *= 1 - off * skill.force;
            sum += tryOut(missed);
        }
        idea.value = sum / 5;
        if (idea.value > best.value) best = idea;
    }
    return best;
}

Idea Planner::best() {
    ideas.clear();
    potting();
    Idea found = steadiest();
    if (found.value > 0.2) return found;
    ideas.clear();
    touching();
    if (ideas.empty()) kicking();
    const Idea other = steadiest();
    return other.value > found.value ? other : found;
}

} // namespace pool
