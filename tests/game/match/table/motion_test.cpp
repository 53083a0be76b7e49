// Balls on the screen's clock.
#include "engine/core/app.h"
#include "game/frame/formula.h"
#include "game/match/table/table_motion.h"
#include "pool/rules.h"

#include <doctest/doctest.h>

#include <cmath>
#include <random>

using namespace pool;

namespace {
// The app is declared before the motion, which hangs from its root, so it is built first and
// destroyed last. Calling app.frame is what moves the balls on; the two counters note what the
// events told.
struct Table {
    App app;
    TableMotion motion{app.root()};
    int contacts = 0, rests = 0;

    explicit Table(std::vector<int> spots) {
        REQUIRE(motion.physics.init(spots));
        // A step may bring several contacts at once, so their number is added up. The sum can then
        // be compared with the size of the list that an undisturbed run fills.
        motion.evStep.add([this](const Contacts& met) { contacts += static_cast<int>(met.size()); });
        motion.evRest.add([this] { ++rests; });
    }
};

std::vector<int> racked() {
    const auto spots = rack(std::mt19937_64(3));
    return {spots.begin(), spots.end()};
}
} // namespace

TEST_CASE("A break ends alike at any rate of frames, also at an uneven one") {
    Table whole(racked());
    Contacts all;
    // The reference run has no clock: the same stroke goes straight to the physics, which runs to
    // its end in one call. A difference further down can therefore only come from the way frames
    // cut up the time.
    REQUIRE(whole.motion.physics.hit(52429, ONE, 300, 0, 0));
    whole.motion.physics.run(all);
    for (const double rate : {24.0, 60.0, 90.0, 120.0, 0.0}) {
        CAPTURE(rate);
        Table table(racked());
        REQUIRE(table.motion.hit({52429, ONE, 300, 0, 0}));
        // The rate 0 stands for uneven frames: frame % 7 makes them last 4, 9, 14 and so on up to
        // 34 ms, then 4 again.
        for (int frame = 0; table.motion.isMoving(); ++frame)
            table.app.frame(rate > 0 ? 1 / rate : 0.004 + frame % 7 * 0.005);
        CHECK(table.rests == 1);
        CHECK(table.contacts == static_cast<int>(all.size()));
        for (int ball = 0; ball < BALLS; ++ball) {
            // Positions are compared without tolerance, because a single step more or less would
            // carry through every later contact.
            CHECK(table.motion.physics.getPosition(ball).x == whole.motion.physics.getPosition(ball).x);
            CHECK(table.motion.physics.getPosition(ball).y == whole.motion.physics.getPosition(ball).y);
        }
    }
}

TEST_CASE("A ball glides by equal ways in equal times, and none is shown late") {
    for (const double rate : {60.0, 90.0, 120.0, 144.0}) {
        CAPTURE(rate);
        Table table({-29491, 0});
        REQUIRE(table.motion.hit({20000, ONE, 0, 0, 0}));
        const double from = table.motion.poseOf(0).at.x;
        double last = from, way = 0;
        // The copy is taken after the stroke and before the first frame, so it starts with the
        // ball already struck and then runs apart from the app.
        Physics truth = table.motion.physics;
        // A sixth of a second is 10, 15, 20 or 24 frames at these rates, and the copy below runs
        // for the same time.
        for (int frame = 0; frame < std::lround(rate / 6); ++frame) {
            table.app.frame(1 / rate);
            const double now = table.motion.poseOf(0).at.x;
            if (frame > 0) CHECK(now - last == doctest::Approx(way).epsilon(0.04));
            way = now - last;
            last = now;
        }
        Contacts none;
        truth.run(none, STEPS_PER_SECOND / 6);
        CHECK(last - from == doctest::Approx((truth.getPosition(0).x + 29491) * 480.0 / ONE).epsilon(0.001));
    }
}

TEST_CASE("A ball that a hand has laid elsewhere is shown there, however long ago it came to rest") {
    for (const double rate : {59.94, 60.0, 75.0, 90.0, 120.0, 144.0}) {
        CAPTURE(rate);
        Table table({-29491, 0, 10000, 0});
        REQUIRE(table.motion.hit({20000, ONE, 0, 0, 0}));
        while (table.motion.isMoving()) table.app.frame(1 / rate);
        for (const double later : {0.0, 0.5, 2.0}) {
            CAPTURE(later);
            for (double t = 0; t < later; t += 1 / rate) table.app.frame(1 / rate);
            // The ball goes to -40000, then 20000, then -40000 again. Each spot differs from the
            // one before it, so a pose that was kept from the last round can't pass.
            const int x = later == 0.5 ? 20000 : -40000;
            REQUIRE(table.motion.physics.freeBall(x, 12000, 0));
            const Point seen = table.motion.poseOf(0).at, wanted = formula::physics2ccs(x, 12000);
            CHECK(seen.x == doctest::Approx(wanted.x));
            CHECK(seen.y == doctest::Approx(wanted.y));
        }
    }
}

TEST_CASE("Who hears of a contact may end it all") {
    Table table({-29491, 0, 0, 0});
    REQUIRE(table.motion.hit({30000, ONE, 0, 0, 0}));
    // The motion is stopped from within its own event, while the step that told of the contact is
    // still being handled. Being stopped doesn't count as coming to rest, hence no rest below.
    table.motion.evStep.add([&](const Contacts&) { table.motion.stop(); });
    table.app.run(5);
    CHECK(table.contacts == 1);
    CHECK(table.rests == 0);
    CHECK_FALSE(table.motion.isMoving());
}
