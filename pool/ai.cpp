/*
 * Chooses the computer's shot and then spoils it as far as the player's skill demands. A turn with
 * ball in hand first picks a spot and plans from there; otherwise it plans from where the cue ball
 * lies. An untouched triangle gets a fixed break, everything else goes to the Planner. The random
 * errors come last, so planning works with the exact idea, and the tables passed in are left
 * unchanged.
 */
#include "pool/ai.h"

#include "pool/ai_planner.h"

#include <algorithm>
#include <cmath>

namespace pool {

namespace {

constexpr int headLine = -216 * ONE / 480;

// Keeps the upper 53 bits of a 64-bit number, as many as a double holds exactly, so the result
// reaches from 0 to just below 1.
double unit(const Chance& chance) {
    return static_cast<double>(chance() >> 11) * 0x1.0p-53;
}

// Nearly a bell curve of deviation 1, never beyond 3.5: even a poor hand doesn't strike backwards.
double slip(const Chance& chance) {
    // Four draws have the mean 2 and the variance 4/12, so the root of 3 brings the deviation to
    // 1. The limit is 2 * 1.732 = 3.46.
    return (unit(chance) + unit(chance) + unit(chance) + unit(chance) - 2) * std::sqrt(3.0);
}

// The errors of aim and spin are added, that of the force is a share of it. Reordering these lines
// changes which draws go where, and so the shot that a given chance produces.
Hit played(Idea idea, const Skill& skill, const Chance& chance, const Constants& constants) {
    idea.aim += slip(chance) * skill.aim;
    idea.force *= 1 + slip(chance) * skill.force;
    idea.sx += slip(chance) * skill.spin;
    idea.sy += slip(chance) * skill.spin;
    return hitOf(idea, constants);
}

// The nearest ball of an untouched triangle; 0 when the balls have been broken.
int apexOf(const Layout& layout) {
    // The cue ball's bit is filled in, since it may be off the table; the other fifteen must all
    // be there.
    if ((layout.onTable() | 1) != 0xffff) return 0;
    int apex = 1;
    Point least = layout.at(1), most = least;
    for (int ball = 2; ball < BALLS; ++ball) {
        const Point at = layout.at(ball);
        if (at.x < layout.at(apex).x) apex = ball;
        least = {std::min(least.x, at.x), std::min(least.y, at.y)};
        most = {std::max(most.x, at.x), std::max(most.y, at.y)};
    }
    // In a tight triangle the centres span 8 radii across and about 6.9 along, so 9 leaves a
    // little room for gaps.
    const double side = 9 * layout.radius();
    return most.x - least.x < side && most.y - least.y < side ? apex : 0;
}

Idea breakShot(const Layout& layout, int apex, const Constants& constants) {
    return {angleOf(layout.at(apex) - layout.at(0)), static_cast<double>(constants.HIT_MAX), 0, 0};
}

// Somewhere behind the line, as players vary it.
Spot breakSpot(const Physics& table, const Chance& chance) {
    const int reach = ONE / 5;
    for (int attempt = 0; attempt < 8; ++attempt) {
        const Spot spot{headLine, static_cast<int>((2 * unit(chance) - 1) * reach)};
        if (table.isFree(spot.x, spot.y, 0)) return spot;
    }
    return {headLine, 0};
}

// Behind every ball that is wanted, near and far, all around; and all over the area behind the line.
std::vector<Spot> spotsFor(const Physics& table, const Layout& layout, Balls wanted, Hand hand) {
    std::vector<Spot> spots;
    const auto add = [&](Point at) {
        const Spot spot{static_cast<int>(at.x), static_cast<int>(at.y)};
        if (std::abs(at.x) <= reachX && std::abs(at.y) <= reachY && table.isFree(spot.x, spot.y, 0))
            spots.push_back(spot);
    };
    // The columns run from the line back to the end of the bed: the last is headLine - (reachX +
    // headLine) = -reachX.
    for (int column = 0; column < 4; ++column)
        for (int row = -4; row <= 4; ++row)
            add({headLine - column * (reachX + headLine) / 3, row * reachY / 4});
    for (int ball = 1; hand == Hand::anywhere && ball < BALLS; ++ball) {
        if (!(layout.onTable() & wanted & 1u << ball)) continue;
        // Eighteen turns of 0.349, about 20 degrees, make the full circle.
        for (int turn = 0; turn < 18; ++turn)
            for (const double away : {6.0, 12.0})
                add(layout.at(ball) + towards(turn * 0.349) * (away * layout.radius()));
    }
    return spots;
}

} // namespace

Hit doAI(const Physics& table, Balls wanted, const Character& who, const Chance& chance) {
    const Skill skill(who);
    const Constants& constants = table.getConstants();
    const Layout layout(table);
    const int apex = apexOf(layout);
    const Idea idea = apex ? breakShot(layout, apex, constants) : Planner(table, wanted, skill).best();
    return played(idea, skill, chance, constants);
}

Placed positFreeBall(const Physics& table, Balls wanted, const Character& who, Hand hand,
                     const Chance& chance) {
    const Skill skill(who);
    const Layout layout(table);
    const Spot spot = apexOf(layout)
                          ? breakSpot(table, chance)
                          : Planner(table, wanted, skill).bestSpot(spotsFor(table, layout, wanted, hand));
    // The shot has to be planned from the new spot, so the cue ball is put down on a copy.
    Physics placed = table;
    placed.freeBall(spot.x, spot.y, 0);
    return {spot, doAI(placed, wanted, who, chance)};
}

Placed takeTurn(const Physics& table, const Match& match, const Character& who, const Chance& chance) {
    if (match.hand != Hand::none) return positFreeBall(table, target(match), who, match.hand, chance);
    const Position cue = table.getPosition(0);
    return {{cue.x, cue.y}, doAI(table, target(match), who, chance)};
}

} // namespace pool
