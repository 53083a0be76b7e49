/*
 * Looks for strokes that fulfil a wish by guided trial and error. A random crowd of strokes is
 * thinned to its best and then varied in ever smaller steps, each stroke being played out on its
 * own copy of the table. Its miss shrinks as it comes nearer to the wish, which gives the search a
 * slope to follow before anything works. Once the miss is 0, the rating becomes the share of
 * slightly shaken strokes that still succeed, and the survivors are shaken more thoroughly before
 * they are returned.
 */
#include "pool/ai_solver.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace pool {

namespace {

constexpr double leastSpin = 0.4; // that is to be felt
// The error of a hand that takes care.
constexpr double aimError = 0.0015; // radians
constexpr double forceError = 0.02; // part of the force
using std::numbers::pi;

bool isMet(const Contact& wanted, const Contact& seen) {
    if (wanted.kind != seen.kind) return false;
    const auto fits = [](int a, int b) { return a == Wish::any || a == b; };
    if (wanted.a == seen.a && fits(wanted.b, seen.b)) return true;
    // Two balls meet in either order, so a wish for 0 with any ball is also met by a contact of 3
    // with 0.
    return wanted.kind == Contact::ball && wanted.a == seen.b && fits(wanted.b, seen.a);
}

double distance(const Physics& table, int ball, double x, double y) {
    const Position p = table.getPosition(ball);
    return std::hypot(p.x - x, p.y - y);
}

// How near a contact is to happening, in the table's lengths. `any` is as near as can be.
double gapOf(const Physics& table, const Contact& wanted) {
    // A fixed middling distance, since there is no single target to measure to or no ball to
    // measure from.
    if (wanted.b == Wish::any || !table.isOnTable(wanted.a)) return 0.5 * ONE;
    const Position a = table.getPosition(wanted.a);
    switch (wanted.kind) {
    case Contact::ball: {
        const Position b = table.getPosition(wanted.b);
        return distance(table, wanted.a, b.x, b.y);
    }
    case Contact::pocket: {
        const Point hole = pocketAt(wanted.b);
        return distance(table, wanted.a, hole.x, hole.y);
    }
    case Contact::cushion:
        break;
    }
    // A jaw is as near as its rail. The long rails have two halves.
    const int rail = wanted.b < 6 ? wanted.b : (wanted.b - 6) / 2;
    // Rails 1 and 4 close the table at its ends, so the distance along x is enough.
    if (rail == 1 || rail == 4) return reachX - (rail == 4 ? a.x : -a.x);
    const bool top = rail == 0 || rail == 5, right = rail == 4 || rail == 5 || rail == 3;
    // A ball beside the other half of a long rail also has to travel to the middle: at x = -300, a
    // right half is 300 further away than its y alone tells.
    return reachY - (top ? a.y : -a.y) + std::max(0, right ? -a.x : a.x);
}

// One stroke, followed step by step: which part of the course came true, and how near the next came.
class Trial {
  public:
    // Each ball that the wish sends to a pocket, in order or at any time, may fall. Any other fall
    // is counted against the stroke.
    Trial(const Physics& start, const Wish& w) : table(start), wish(w) {
        for (const Contacts* wanted : {&wish.course, &wish.also})
            for (const Contact& contact : *wanted)
                if (contact.kind == Contact::pocket) mayFall |= 1u << contact.a;
        left = wish.also;
    }

    // Good for one call only, as it uses up the table and the progress made. Going one step at a
    // time lets the gap be measured between contacts, not just at the end.
    double play(const Hit& hit) {
        if (!table.hit(hit)) return worst();
        Contacts contacts;
        double gap = ONE;
        while (table.isMoving()) {
            table.run(contacts, 1);
            for (const Contact& contact : contacts) {
                if (contact.kind == Contact::pocket && !(mayFall >> contact.a & 1)) ++wrongFalls;
                std::erase_if(left, [&](const Contact& wanted) { return isMet(wanted, contact); });
                // One contact may both strike off a wish for any time and advance the course. The
                // gap starts afresh at ONE, as it now belongs to the next contact.
                if (done < wish.course.size() && isMet(wish.course[done], contact)) {
                    ++done;
                    gap = ONE;
                }
            }
            if (done < wish.course.size()) gap = std::min(gap, gapOf(table, wish.course[done]));
        }
        return miss(gap / ONE);
    }

  private:
    double worst() const {
        return static_cast<double>(wish.course.size() + wish.also.size() + wish.rests.size()) + 2;
    }

    double miss(double gap) const {
        const double undone = static_cast<double>(wish.course.size() - done);
        // Until the course is done, each resting place is charged in full, so finishing it never
        // makes a stroke look worse. With two contacts undone, one rest and a gap of 0.25 the miss
        // is 3.25.
        double sum =
            wrongFalls * 0.5 + (undone > 0 ? undone + static_cast<double>(wish.rests.size()) + gap : 0);
        for (const Contact& contact : left) sum += 0.5 + std::min(0.5, gapOf(table, contact) / ONE);
        if (undone > 0) return sum;
        for (const Wish::Rest& rest : wish.rests) {
            const double away = distance(table, rest.ball, rest.middle.x, rest.middle.y),
                         off = rest.isOutside ? rest.radius - away : away - rest.radius;
            if (!table.isOnTable(rest.ball))
                sum += 1;
            else if (off > 0)
                sum += std::min(1.0, 0.01 + off / ONE / 2);
        }
        return sum;
    }

    Physics table;
    const Wish& wish;
    Balls mayFall = 0;
    Contacts left; // of those that may come at any time
    size_t done = 0;
    int wrongFalls = 0;
};

class Search {
  public:
    Search(const Physics& t, const Wish& w, const Chance& c) : table(t), wish(w), chance(c), layout(t) {}

    std::vector<Idea> run(int strokes) {
        constexpr int children = 6, rounds = 16;
        // For 20000 strokes this means 40 parents and 6666 scouts. The limit is checked between
        // rounds only, so a search may overrun it.
        const auto parents = static_cast<size_t>(std::max(10, strokes / 500));
        std::vector<Idea> ideas;
        const int scouts = std::max(200, strokes / 3);
        for (int i = 0; i < scouts; ++i) ideas.push_back(rated(anything()));
        for (int round = 0; round < rounds && tried < strokes; ++round) {
            keepBest(ideas, parents);
            const double size = std::pow(0.65, round);
            // The count is fixed first because children are added to the same list. Parents stay
            // in it and compete with them, so the best stroke is never lost.
            const size_t count = ideas.size();
            for (size_t i = 0; i < count; ++i)
                for (int child = 0; child < children; ++child) ideas.push_back(rated(varied(ideas[i], size)));
        }
        keepBest(ideas, parents);
        return ideas;
    }

    // The share of a careful hand's strokes that do it too.
    double steadiness(const Idea& idea, int shakes) {
        int steady = 0;
        for (int i = 0; i < shakes; ++i) {
            Idea shaken = idea;
            shaken.aim += wish.hand * aimError * spread();
            shaken.force *= 1 + wish.hand * forceError * spread();
            // Only a stroke that fulfils the whole wish counts. The number of shakes must be above
            // 0, as it divides the result.
            steady += missOf(table, wish, hitOf(shaken, table.getConstants())) == 0;
        }
        tried += shakes;
        return static_cast<double>(steady) / shakes;
    }

  private:
    // Solutions are worth their steadiness, all else less than nothing.
    Idea rated(Idea idea) {
        ++tried;
        const double miss = missOf(table, wish, hitOf(idea, table.getConstants()));
        // The 0.01 keeps a solution above 0 even if all six shakes fail, since solve() tells
        // solutions by the sign. Three good shakes of six give 0.51.
        idea.value = miss > 0 ? -miss : 0.01 + steadiness(idea, 6);
        return idea;
    }

    // Dropping 11 of 64 bits leaves 53, which a double holds exactly, so the result is at least 0
    // and stays below 1. Picking a ball by it depends on that.
    double unit() { return static_cast<double>(chance() >> 11) * 0x1.0p-53; }
    // The sum of three has a deviation of 0.5, doubled to 1 here, so errors multiplied by it are
    // standard deviations. It never goes beyond 3 either way.
    double spread() { return (unit() + unit() + unit() - 1.5) * 2; }

    Idea within(Idea idea) const {
        const double most = table.getConstants().HIT_MAX;
        idea.force = std::clamp(idea.force, wish.leastForce * most, wish.mostForce * most);
        // The limit on spin comes after the side and has the last word: with a mostSpin of 0.3, a
        // wished 0.4 of top spin ends at 0.3.
        toSide(idea);
        const double spin = std::hypot(idea.sx, idea.sy);
        if (spin > wish.mostSpin) {
            idea.sx *= wish.mostSpin / spin;
            idea.sy *= wish.mostSpin / spin;
        }
        return idea;
    }

    // Straight to the wished side, where a player finds it.
    void toSide(Idea& idea) const {
        if (wish.side == Wish::Side::any) return;
        const bool isUpright = wish.side == Wish::Side::top || wish.side == Wish::Side::back,
                   isNegative = wish.side == Wish::Side::top || wish.side == Wish::Side::left;
        double &along = isUpright ? idea.sy : idea.sx, &across = isUpright ? idea.sx : idea.sy;
        // Spin on the wrong side is mirrored, not dropped, and weak spin is raised to what can be
        // felt.
        along = std::max(std::abs(along), leastSpin) * (isNegative ? -1 : 1);
        across = 0;
    }

    // Anywhere, but half the time at a ball.
    Idea anything() {
        Idea idea;
        idea.aim = 2 * pi * unit();
        const int ball = 1 + static_cast<int>(unit() * (BALLS - 1));
        if (layout.onTable() >> ball & 1 && unit() < 0.7) {
            const Point way = layout.at(ball) - layout.at(0);
            idea.aim =
                angleOf(way) + spread() * std::asin(std::min(1.0, 2 * layout.radius() / lengthOf(way)));
        }
        // The root spreads the spins evenly over the disc, where a plain random reach would crowd
        // them in the middle. Side spin is left out half the time.
        const double reach = wish.mostSpin * std::sqrt(unit()), turn = 2 * pi * unit();
        idea.sx = unit() < 0.5 ? 0 : reach * std::cos(turn);
        idea.sy = reach * std::sin(turn);
        idea.force =
            table.getConstants().HIT_MAX * (wish.leastForce + (wish.mostForce - wish.leastForce) * unit());
        return within(idea);
    }

    Idea varied(Idea idea, double size) {
        idea.aim += 0.05 * size * spread();
        // The spread ends at 3, so the factor is at least 0.1 and the force can't turn negative.
        idea.force *= 1 + 0.3 * size * spread();
        idea.sx += 0.4 * size * spread() * wish.mostSpin;
        idea.sy += 0.4 * size * spread() * wish.mostSpin;
        return within(idea);
    }

    // Of strokes that are much the same only the best, or the first way found would crowd out all others.
    static void keepBest(std::vector<Idea>& ideas, size_t count) {
        std::stable_sort(ideas.begin(), ideas.end(),
                         [](const Idea& a, const Idea& b) { return a.value > b.value; });
        std::vector<Idea> kept;
        for (const Idea& idea : ideas) {
            const auto same = [&](const Idea& other) {
                // The remainder compares across the full turn, so aims just above 0 and just below
                // 2 * pi count as close. Spin isn't compared, but two alike may stay.
                return std::abs(std::remainder(idea.aim - other.aim, 2 * pi)) < 0.004 &&
                       std::abs(idea.force / other.force - 1) < 0.1;
            };
            if (std::count_if(kept.begin(), kept.end(), same) < 2) kept.push_back(idea);
            if (kept.size() == count) break;
        }
        ideas = std::move(kept);
    }

    const Physics& table;
    const Wish& wish;
    const Chance& chance;
    const Layout layout;
    int tried = 0;
};

} // namespace

double missOf(const Physics& table, const Wish& wish, const Hit& hit) {
    return Trial(table, wish).play(hit);
}

std::vector<Stroke> solve(const Physics& table, const Wish& wish, int strokes, const Chance& chance) {
    Search search(table, wish, chance);
    std::vector<Idea> ideas = search.run(strokes);
    std::vector<Stroke> found;
    for (const Idea& idea : ideas) {
        const Hit hit = hitOf(idea, table.getConstants());
        // The ideas come best first, so if the first is no solution, none is, and it alone is
        // returned with its miss. After a solution, those that miss are passed over.
        if (idea.value > 0)
            found.push_back({hit, search.steadiness(idea, 100), 0});
        else if (found.empty())
            return {{hit, 0, -idea.value}};
    }
    // Six shakes gave only a rough order, so a hundred decide the final one.
    std::stable_sort(found.begin(), found.end(),
                     [](const Stroke& a, const Stroke& b) { return a.steadiness > b.steadiness; });
    return found;
}

} // namespace pool
