/*
 * Plays the master road with the recorded ideal strokes, first exactly and then with altered
 * force, and checks stars, medals and the judging of single strokes. Each stage record leads
 * through its linkData to a map, whose steps are struck in order on one MasterPlay; that play
 * gathers the total and knows whether all was perfect. The last two tests build a bare step by
 * hand and need no packaged records.
 */
#include "engine/core/random.h"
#include "game/rules/master_level.h"

#include "tests/game/rules/packaged.h"

#include <doctest/doctest.h>

TEST_CASE_FIXTURE(Packaged, "the ideal strokes of every level of the master road earn three stars") {
    int levels = 0;
    for (const std::string& id : records::idsOf("masterStage")) {
        CAPTURE(id);
        const MasterMap& map = record<MasterMap>(records::byID(id)["linkData"]["mapId"][1][1].text());
        const int total = map.idealTotal();
        CHECK(map.starsOf(total) == 3);
        MasterPlay play(map);
        for (const MasterMap::Step& step : map.steps) CHECK(play.strike(step.ideal).isPassed);
        CHECK(play.isPerfect());
        ++levels;
    }
    // The fixed number keeps the test from passing on an empty or shortened list.
    CHECK(levels == 147);
}

// The old way asked for the ideal strokes' total, which some of these miss by a cushion.
TEST_CASE_FIXTURE(Packaged, "a medal asks for the pots and the innermost rings, whatever cushions were met") {
    // The seed is fixed, so the strokes and the three counts are the same in every run; the last
    // two checks rely on that.
    Random random(5);
    int perfect = 0, poorer = 0, rough = 0;
    for (const std::string& id : records::idsOf("masterStage")) {
        const MasterMap& map = record<MasterMap>(records::byID(id)["linkData"]["mapId"][1][1].text());
        const int ideal = map.idealTotal();
        for (int hand = 0; hand < 10; ++hand) {
            MasterPlay play(map);
            bool isInnermost = true, isPassed = true;
            for (const MasterMap::Step& step : map.steps) {
                pool::Hit hit = step.ideal;
                // The force strays by up to 3 percent either way, and the cast drops the fraction.
                hit.force = static_cast<int>(hit.force * random.randomf(0.97, 1.03));
                const MasterPlay::Shot shot = play.strike(hit);
                isPassed = isPassed && shot.isPassed;
                // The best result is ring 0 on a kick map and ring 1 on the others.
                isInnermost = isInnermost && shot.ring == (map.isKick ? 0 : 1);
            }
            CHECK(play.isPerfect() == (isPassed && isInnermost));
            perfect += play.isPerfect();
            poorer += play.isPerfect() && play.total() < ideal;
            rough += isPassed && !isInnermost;
        }
    }
    MESSAGE(perfect, " perfect, ", poorer, " of them below the ideal total, ", rough, " only passed");
    // Without a perfect play below the ideal total, and one that passed but was not perfect, the
    // loop would not have tried the cases that tell the two rules apart.
    CHECK(poorer > 0);
    CHECK(rough > 0);
}

TEST_CASE_FIXTURE(Packaged, "a level's bar stands at its stars' marks when their totals are reached") {
    const MasterMap& map = record<MasterMap>("11501001");
    const std::array<int, 3> goal = map.goal;
    CHECK(map.progressOf(0) == 0);
    // The marks stand at 35 and 60 of 82 parts, about 0.43 and 0.73, whatever the totals are.
    // Beyond the last goal the bar stays at 1.
    CHECK(map.progressOf(goal[0]) == doctest::Approx(35 / 82.0));
    CHECK(map.progressOf(goal[1]) == doctest::Approx(60 / 82.0));
    CHECK(map.progressOf(goal[2]) == 1);
    CHECK(map.progressOf(goal[2] + 50) == 1);
    CHECK(map.starsOf(goal[0] - 1) == 0);
}

TEST_CASE("a stroke is judged by its aim, its power and the side of its spin") {
    MasterMap::Step step;
    step.ideal = {20000, pool::ONE, 0, 0, 0};
    step.rotationRange = 1;
    step.powerRange = 3;
    step.radius = 85;
    // The division drops its remainder, so 1 is added to be sure of a full point. Four times this
    // distance then lies outside a powerRange of 3.
    const int one = 20000 + pool::T_PHYSICS.HIT_MAX / 99 + 1; // a point of the scale more
    CHECK(step.isExact({0, 46341 * 2, 1, 0, 0}));             // of any length
    // 1144 / 65526 is the tangent of slightly more than one degree, just outside a rotationRange
    // of 1.
    CHECK(!step.isExact({0, 65526, 1144, 0, 0}));             // a whole degree
    CHECK(step.isRightPower({one, 0, 0, 0, 0}));
    CHECK(!step.isRightPower({20000 + 4 * (one - 20000), 0, 0, 0, 0}));
    CHECK(step.isRightSpin({0, 0, 0, 0, 21845}));  // too little to count
    CHECK(!step.isRightSpin({0, 0, 0, 0, 30000})); // back spin
    step.ideal.sy = -pool::ONE;
    CHECK(step.isRightSpin({0, 0, 0, 9000, -40000}));
    // The bounds belong to the inner ring: 45 is still ring 1, 65 ring 2 and 85, the radius, ring
    // 3. Anything further out is 0, no ring.
    const std::pair<double, int> rings[] = {{0, 1}, {45, 1}, {45.1, 2}, {65, 2}, {85, 3}, {85.1, 0}};
    for (const auto& [distance, ring] : rings) CHECK(step.ringAt(distance) == ring);
}

TEST_CASE("what ball 2 does is told one by one: the touch first, then the rings that it has left") {
    MasterMap::Step step;
    step.radius = 85;
    KickCount kick;
    CHECK(kick.next(step, 10) == KickCount::none);
    kick.touch();
    CHECK(kick.next(step, 200) == KickCount::touched);
    // A distance of 200 lies outside all three rings at once, yet each call tells of one. The
    // caller has to go on asking until it hears none.
    for (const int ring : {1, 2, 3}) CHECK(kick.next(step, 200) == ring);
    CHECK(kick.next(step, 200) == KickCount::none);
}
