// What must hold whatever is played: hundreds of shots by chance.
#include "pool/bed.h"
#include "pool/cluster.h"
#include "tests/pool/table.h"

#include <doctest/doctest.h>

#include <random>

using namespace pool;

namespace {

// Draws shots from a generator with a fixed seed and checks rules that hold for any of them: balls
// keep apart and on the bed, contacts add no energy, equal tables run alike, and orientations keep
// their length. Most tests lay or rack a table, strike it and step it to rest, looking either at
// each step or at the end. Contacts are also tried alone, on balls with made-up motion.
struct Any {
    std::mt19937 source{3};
    // Gives -most to most: for 2, the remainders 0 to 4 become -2 to 2.
    int upTo(int most) { return static_cast<int>(source() % static_cast<unsigned>(2 * most + 1)) - most; }
};

// Draws a place again until the table takes it, so no two balls begin inside each other.
Physics scattered(Any& any, int balls) {
    Physics table;
    for (int i = 0; i < balls; ++i)
        while (!table.freeBall(any.upTo(57000), any.upTo(27000), i)) {
        }
    return table;
}

bool strikeSomehow(Physics& table, Any& any) {
    // Forces run from 500 to 52500. The | 1 makes one part of the direction odd and so never zero,
    // which leaves no shot without a direction. Which argument is drawn first is up to the
    // compiler, so the tests can't count on particular shots.
    return table.hit(26500 + any.upTo(26000), any.upTo(ONE), any.upTo(ONE) | 1, any.upTo(46000),
                     any.upTo(46000));
}

// Moving and turning, as half the mass times this.
double energyOf(const Ball& b) {
    const auto square = [](double x, double y) { return x * x + y * y; };
    // 0.4 is the 2/5 in a solid ball's moment of inertia, with spin given as speed at the surface.
    return square(b.vx, b.vy) + 0.4 * (square(b.rollX(), b.rollY()) + square(b.side, 0));
}

double closestPair(const Physics& table) {
    // Stays the answer when fewer than two balls are on the table.
    double least = 1000;
    for (int i = 0; i < BALLS; ++i)
        for (int j = i + 1; j < BALLS; ++j)
            if (table.isOnTable(i) && table.isOnTable(j))
                least = std::min(least, distance(at(table, i), at(table, j)));
    return least;
}

bool isOnBed(const Physics& table, int ball) {
    const Point p = at(table, ball);
    return std::abs(p.x) < 455 && std::abs(p.y) < 240;
}

} // namespace

TEST_CASE("Balls neither leave the bed nor stand in each other, and come to rest soon") {
    Any any;
    Contacts contacts;
    double least = 1000;
    int longest = 0, away = 0;
    for (int shot = 0; shot < 400; ++shot) {
        // Every eighth shot breaks a full rack; the others have 2 to 16 balls.
        Physics table = shot % 8 == 0 ? racked(shot) : scattered(any, 2 + shot % 15);
        REQUIRE(strikeSomehow(table, any));
        int steps = 0;
        for (; table.update(contacts); ++steps) {
            least = std::min(least, closestPair(table));
            for (int i = 0; i < BALLS; ++i) away += table.isOnTable(i) && !isOnBed(table, i);
            // Without this, balls that never stop would hang the test.
            if (steps > 2000) break;
        }
        longest = std::max(longest, steps);
        for (int i = 0; i < BALLS; ++i) {
            const Position p = table.getPosition(i);
            // At rest the rule is stricter than on the way: the table itself must call each ball's
            // place free.
            if (table.isOnTable(i)) REQUIRE(table.isFree(p.x, p.y, i));
        }
    }
    // Two radii, less a tenth of a pixel that moving balls may overlap.
    CHECK(least > 2 * pixelsOf(1770) - 0.1);
    CHECK(away == 0);
    CHECK(longest < 15 * STEPS_PER_SECOND);
}

TEST_CASE("No contact gives energy, whatever the balls do") {
    Any any;
    const Cloth cloth{T_PHYSICS};
    const auto somehow = [&any] {
        Ball ball;
        ball.vx = any.upTo(80'000'000);
        ball.vy = any.upTo(80'000'000);
        ball.side = any.upTo(100'000'000);
        // Drawn on its own line, as the order of two draws within one call isn't fixed.
        const int32_t rollX = any.upTo(100'000'000);
        ball.spin(rollX, any.upTo(100'000'000));
        return ball;
    };
    // Allows for rounding: a small share of the energy, and a fixed amount for slow balls. That
    // amount is tiny here, where a speed of 80'000'000 squares to 6.4e15.
    const auto grown = [](double before, double after) { return after > before * 1.00001 + 1e6; };
    int grew = 0;
    for (int i = 0; i < 20000; ++i) {
        Ball a = somehow(), b = somehow();
        const Heading n = headingOf(any.upTo(ONE) | 1, any.upTo(ONE));
        // collide is given balls that close in along n. If a falls back from b, swapping them
        // turns the sign of their relative speed.
        if (dot(a.vx - b.vx, a.vy - b.vy, n.x, n.y) < 0) std::swap(a, b);
        double before = energyOf(a) + energyOf(b);
        collide(a, b, cloth, n.x, n.y);
        grew += grown(before, energyOf(a) + energyOf(b));

        // bounce is given a ball that moves against n, so one moving along it is turned round.
        if (dot(a.vx, a.vy, n.x, n.y) > 0) a.vx = -a.vx, a.vy = -a.vy;
        before = energyOf(a);
        bounce(a, cloth, n.x, n.y);
        grew += grown(before, energyOf(a));
        before = energyOf(b);
        rub(b, cloth, STEP);
        grew += grown(before, energyOf(b));
    }
    CHECK(grew == 0);
}

TEST_CASE("A shot runs the same again, from a copy, and all in one go") {
    Any any;
    Contacts contacts;
    for (int shot = 0; shot < 60; ++shot) {
        Physics table = shot % 6 == 0 ? racked(shot) : scattered(any, 3 + shot % 14);
        REQUIRE(strikeSomehow(table, any));
        // The copies are taken up to 59 steps into the shot, so they must carry over motion and
        // spin as well as places.
        for (int i = 0; i < shot; ++i) table.update(contacts);
        Physics copy = table, other = table;
        while (table.update(contacts)) {
        }
        copy.run(contacts);
        // run tells how many steps it made; fewer than 7 means that the balls came to rest.
        while (other.run(contacts, 7) == 7) {
        }
        for (int i = 0; i < BALLS; ++i)
            for (const Physics* same : {&copy, &other}) {
                CHECK(table.getPosition(i).x == same->getPosition(i).x);
                CHECK(table.getPosition(i).y == same->getPosition(i).y);
            }
        CHECK(table.getMapFlag() == copy.getMapFlag());
    }
}

TEST_CASE("Spots and mask tell a table at rest whole: both players go on alike") {
    Any any;
    Contacts contacts;
    Physics here = racked(), there;
    REQUIRE(strike(here, 100, 0.4));
    for (int shot = 0; shot < 30; ++shot) {
        // Plays out the break in the first round, and later the hit of the round before, which
        // only the copy has run so far.
        here.run(contacts);
        // Clearing bit 0 brings a fallen cue ball back for the next hit.
        if (!here.isOnTable(0)) here.updateMapFlag(here.getMapFlag() & ~1u);
        std::vector<int> spots;
        for (int i = 0; i < BALLS; ++i)
            for (const int v : {here.getPosition(i).x, here.getPosition(i).y}) spots.push_back(v);
        // The other table learns just the spots and the mask. Anything else that lasted from shot
        // to shot and swayed the balls would set the two apart.
        REQUIRE(there.impose(spots, here.getMapFlag()));
        const int ax = any.upTo(ONE), ay = any.upTo(ONE) | 1;
        for (Physics* table : {&here, &there}) REQUIRE(table->hit(40000, ax, ay, 9000, 20000));
        Physics copy = here;
        copy.run(contacts);
        there.run(contacts);
        for (int i = 0; i < BALLS; ++i) {
            // Where a fallen ball is said to lie doesn't matter to the play.
            if (!copy.isOnTable(i)) continue;
            CHECK(copy.getPosition(i).x == there.getPosition(i).x);
            CHECK(copy.getPosition(i).y == there.getPosition(i).y);
        }
    }
}

TEST_CASE("Orientations stay unit quaternions") {
    Any any;
    Contacts contacts;
    Physics table = racked();
    // The same table goes on for 20 shots, so small errors in the rotations could add up.
    for (int shot = 0; shot < 20; ++shot) {
        REQUIRE(strikeSomehow(table, any));
        while (table.update(contacts)) {
        }
        if (!table.isOnTable(0)) table.updateMapFlag(table.getMapFlag() & ~1u);
        for (int i = 0; i < BALLS; ++i) {
            const Quaternion q = table.getRotate(i);
            // hypot of two hypots is the length over all four parts, which should be ONE within
            // 0.05 percent.
            const double length = std::hypot(std::hypot(q.w, q.x), std::hypot(q.y, q.z));
            CHECK(length == doctest::Approx(ONE).epsilon(0.0005));
        }
    }
}
