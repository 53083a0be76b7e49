// How the table plays: what people who play billiards expect of it.
#include "tests/pool/table.h"

#include <doctest/doctest.h>

using namespace pool;

namespace {

// Zero points along +x and 90 along +y, within -180 to 180. With {} as the start it gives the
// direction of a plain vector.
double degreesOf(Point from, Point to) {
    return std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi;
}

bool has(const Contacts& contacts, Contact::Kind kind, int ball) {
    for (const Contact& c : contacts)
        if (c.kind == kind && (c.a == ball || (kind == Contact::ball && c.b == ball))) return true;
    return false;
}

// Runs until the ball has had such a contact; where it was then.
Point runTo(Physics& table, Contact::Kind kind, int ball) {
    Contacts contacts;
    // This also ends when the table comes to rest without such a contact, and then gives the
    // resting place, so callers must pick strokes that do meet something.
    while (table.update(contacts) && !has(contacts, kind, ball)) {
    }
    return at(table, ball);
}

void run(Physics& table, int steps) {
    Contacts contacts;
    table.run(contacts, steps);
}

// The way is summed step by step, since the ball runs up and down the table and the distance
// between its ends would hide the turns. 864 pixels count as one length.
double lengthsOf(double power) {
    Physics table = laid({{-216, 0}});
    REQUIRE(strike(table, power, 0));
    Contacts contacts;
    double way = 0;
    for (Point last = at(table, 0); table.update(contacts); last = at(table, 0))
        way += distance(last, at(table, 0));
    return way / 864;
}

} // namespace

TEST_CASE("A full hit: stop, follow and draw") {
    struct Row {
        std::string name;
        double power, back, least, most;
    };
    // The bounds are pixels along the line of aim from the place of contact, so draw is negative.
    // A negative back makes the cue ball follow, a positive one draws it.
    for (const Row& row : {Row{"stop", 60, 0, -3, 15}, Row{"firm stop", 80, 0, -3, 10},
                           Row{"soft shots roll on", 25, 0, 30, 120}, Row{"follow", 40, -0.7, 150, 450},
                           Row{"draw", 40, 0.7, -250, -50}, Row{"more draw", 40, 1, -600, -120}}) {
        CAPTURE(row.name);
        Physics table = laid({{0, 0}, {126, 0}});
        REQUIRE(strike(table, row.power, 0, 0, row.back));
        const Point contact = runTo(table, Contact::ball, 0);
        // Ball 1 has to be well away before it is lifted off, so that the cue ball's contact with
        // it is over.
        runTo(table, Contact::cushion, 1);
        table.updateMapFlag(0xfffe); // or it comes back
        run(table, 2000);
        CHECK(at(table, 0).x - contact.x > row.least);
        CHECK(at(table, 0).x - contact.x < row.most);
        CHECK(std::abs(at(table, 0).y) < 1);
    }
}

TEST_CASE("Frozen balls pass a full hit on, whatever their numbers") {
    for (int a = 1; a < BALLS; ++a) {
        // The neighbour is the next number, and 15 wraps round to 1, so the ball in front has the
        // higher number in all rounds but the last.
        const int b = a % 15 + 1;
        CAPTURE(a);
        // All spots start at zero, which puts ball a in the middle. Ball b touches it from behind,
        // and the mask leaves these two and the cue ball on the table.
        std::vector<int> spots(2 * BALLS);
        spots[0] = places(-100);
        spots[2 * b] = 2 * 1770;
        Physics table;
        REQUIRE(table.init(spots, 0xffff & ~(1u | 1u << a | 1u << b)));
        REQUIRE(strike(table, 60, 0));
        runTo(table, Contact::ball, 0);
        // The three speeds are added after the blow and shares of the sum are compared, so what
        // the collision itself loses doesn't matter.
        const double whole =
            table.getPosition(0).speed + table.getPosition(a).speed + table.getPosition(b).speed;
        CHECK(table.getPosition(b).speed > 0.75 * whole);
        CHECK(table.getPosition(a).speed < 0.15 * whole);
    }
}

TEST_CASE("A stunned cue ball leaves along the tangent, a rolling one at the natural angle") {
    // Aimed 13 aside at a distance of 100, about 7.5 degrees, the cue ball covers half of the
    // other. Centres 26 apart then put the line between them 30 degrees off the path, and the
    // tangent 60 degrees off it.
    const double halfBall = std::asin(13.0 / 100) * 180 / std::numbers::pi;
    {
        Physics table = laid({{-100, 0}, {0, 0}});
        REQUIRE(strike(table, 90, halfBall));
        const Point contact = runTo(table, Contact::ball, 0);
        run(table, 3);
        // The relative tolerance allows about 2.4 degrees here.
        CHECK(degreesOf(contact, at(table, 0)) - halfBall == doctest::Approx(60).epsilon(0.04));
    }
    Physics table = laid({{-100, 0}, {0, 0}});
    REQUIRE(strike(table, 20, halfBall, 0, -0.7));
    runTo(table, Contact::ball, 0);
    // A rolling ball first leaves near the tangent and then curves. The direction is taken only
    // after 30 steps, when the bend is over.
    run(table, 30);
    const Point bent = at(table, 0);
    run(table, 20);
    CHECK(degreesOf(bent, at(table, 0)) - halfBall == doctest::Approx(34).epsilon(0.08));
}

TEST_CASE("Cushions: soft shots come off as they came, hard ones shorter, side opens and closes the angle") {
    struct Row {
        double power, side, least, most; // degrees off the perpendicular, after coming in at 45
    };
    for (const Row& row : {Row{50, 0, 43, 50}, Row{95, 0, 33, 42}, Row{50, 1, 55, 65}, Row{95, 1, 52, 62},
                           Row{50, -1, 32, 38}, Row{95, -1, 26, 38}}) {
        CAPTURE(row.power);
        CAPTURE(row.side);
        Physics table = laid({{-150, -100}});
        REQUIRE(strike(table, row.power, 45, row.side));
        runTo(table, Contact::cushion, 0);
        // One step takes the ball off the cushion before the measuring starts.
        run(table, 1);
        const Point off = at(table, 0);
        run(table, 7);
        // The ball leaves towards +x and -y, so a direction of -45 becomes 45 degrees off the
        // perpendicular, and a larger result means a wider angle.
        const double angle = 90 + degreesOf(off, at(table, 0));
        CHECK(angle > row.least);
        CHECK(angle < row.most);
    }
}

TEST_CASE("Power goes a long way, and soft shots can be measured out") {
    CHECK(lengthsOf(100) > 4);
    CHECK(lengthsOf(100) < 5.2);
    CHECK(lengthsOf(45) == doctest::Approx(2).epsilon(0.1));
    for (int power = 10; power < 100; power += 10) CHECK(lengthsOf(power) < lengthsOf(power + 10));
}

TEST_CASE("A full break spreads the rack and pots about every other time") {
    Contacts contacts;
    int potting = 0, spread = 0, steps = 0;
    constexpr int breaks = 200;
    for (int i = 0; i < breaks; ++i) {
        Physics table = racked(i);
        // The cue ball's place, its height and the aim repeat after 50, 41 and 23 rounds, so the
        // breaks differ in more than the rack. The same i gives the same break in each run of the
        // test.
        REQUIRE(table.freeBall(places(-216 - i % 50), places(i % 41 * 4 - 80), 0));
        const Point cue = at(table, 0);
        const double off = i % 23 * 0.4 - 4.4; // pixels beside the middle of the first ball
        REQUIRE(strike(table, 100, degreesOf(cue, {216, off})));
        // The stroke has set the ball moving but no step has run, so this copy still holds the
        // places before the break.
        const Physics before = table;
        steps += table.run(contacts);
        bool potted = false;
        for (int ball = 1; ball < BALLS; ++ball) {
            potted |= !table.isOnTable(ball);
            spread += distance(at(before, ball), at(table, ball)) > 40;
        }
        potting += potted;
    }
    CHECK(potting > breaks * 35 / 100);
    CHECK(potting < breaks * 65 / 100);
    // On average more than 10 of the 15 balls must end over 40 pixels from where they lay.
    CHECK(spread > breaks * 10);
    CHECK(steps > breaks * 5.5 * STEPS_PER_SECOND);
}

TEST_CASE("Pockets take what is played well and spit out what is driven into their jaws") {
    struct Row {
        std::string name;
        Point from;
        double power, degrees;
        int pocket; // -1: stays out
    };
    for (const Row& row :
         {Row{"straight into the corner", {300, 86}, 50, 45, 2}, Row{"hard, straight", {300, 86}, 100, 45, 2},
          Row{"along the rail", {130, 203}, 35, 0, 2}, Row{"driven along the rail", {130, 203}, 100, 0, -1},
          Row{"middle", {0, 0}, 40, -90, 1}, Row{"past the middle along the rail", {-200, 203}, 15, 0, -1},
          Row{"over the edge with its last breath", {0, 150}, 11.4, 90, 0}}) {
        CAPTURE(row.name);
        Physics table = laid({row.from});
        REQUIRE(strike(table, row.power, row.degrees));
        Contacts contacts;
        int pocket = -1, rails = 0;
        // The first rail ends the attempt, so a ball that rebounds and drops somewhere later
        // doesn't count as potted.
        while (table.update(contacts) && rails == 0)
            for (const Contact& c : contacts) {
                if (c.kind == Contact::pocket) pocket = c.b;
                // Cushions numbered 6 and up are left out, so a ball may touch one of them and
                // still fall.
                rails += c.kind == Contact::cushion && c.b < 6;
            }
        CHECK(pocket == row.pocket);
    }
}

TEST_CASE("The aim line tells the truth") {
    Contacts contacts;
    int met = 0;
    for (int i = 0; i < 200; ++i) {
        Physics table = laid({{-250, i % 90 - 45.0}, {100, 60}, {60, -80}, {-20, 10}, {250, 0}});
        const double aim = i * 0.37 - 37;
        // The sight takes its direction in whole numbers scaled by ONE, while the stroke takes
        // degrees. Both must come from the same aim.
        const auto part = [aim](double (*f)(double)) {
            return static_cast<int>(f(aim * std::numbers::pi / 180) * ONE);
        };
        const Sight sight = table.sight(part(std::cos), part(std::sin));
        REQUIRE(strike(table, 60, aim, 0.5, 0.3));
        while (table.update(contacts) && contacts.empty()) {
        }
        REQUIRE_FALSE(contacts.empty());
        const Contact& first = contacts[0];
        CHECK(sight.id == (first.kind == Contact::ball ? first.b : -1));
        // With several contacts in one step the ball met first may already have been turned aside,
        // so its way proves nothing about the line.
        if (sight.id < 0 || contacts.size() > 1) continue;
        ++met;
        const Point from = at(table, sight.id);
        run(table, 2);
        const double way = degreesOf(from, at(table, sight.id));
        // A plain difference will do: aims stay within 37 degrees of +x and a struck ball leaves
        // within 90 of the aim, far from the jump at 180.
        CHECK(std::abs(way - degreesOf({}, {1.0 * sight.tvx, 1.0 * sight.tvy})) < 0.5);
    }
    // Without this the test could pass on cushions alone.
    CHECK(met > 50);
}

TEST_CASE("The aim line shows how a plain hard stroke leaves the first ball or cushion") {
    Contacts contacts;
    for (int aim = -180; aim < 180; aim += 7) {
        CAPTURE(aim);
        Physics table = laid({{-150, 20}, {-50, 60}, {-40, -80}});
        const double angle = aim * std::numbers::pi / 180;
        const Sight sight =
            table.sight(static_cast<int>(std::cos(angle) * ONE), static_cast<int>(std::sin(angle) * ONE));
        REQUIRE(strike(table, 100, aim));
        const Point contact = runTo(table, sight.id < 0 ? Contact::cushion : Contact::ball, 0);
        // One step only, because the cue ball's way may bend soon after the contact.
        run(table, 1);
        // True for x within 40 of the middle or beyond 380 on either side, where the pockets are.
        const bool jaws = std::abs(std::abs(contact.x) - 210) > 170; // they give way
        if (jaws || distance(contact, at(table, 0)) < 1) continue;   // a full hit stops it
        const double way = degreesOf(contact, at(table, 0));
        // Directions jump at 180: 179 and -179 differ by 358, which the remainder folds to -2.
        CHECK(std::abs(std::remainder(way - degreesOf({}, {1.0 * sight.cvx, 1.0 * sight.cvy}), 360)) < 3);
    }
}

TEST_CASE("A ball's skin turns as the ball rolls") {
    // Where on the skin the place is that shows upwards.
    const auto top = [](const Physics& table) {
        const Quaternion q = table.getRotate(0);
        const double w = 1.0 * q.w / ONE, x = 1.0 * q.x / ONE, y = 1.0 * q.y / ONE, z = 1.0 * q.z / ONE;
        // This is the z axis turned by the quaternion. A ball not yet turned, with w at 1 and the
        // rest at 0, gives {0, 0, 1}.
        return std::array{2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)};
    };
    for (const double aim : {0.0, 90.0, 200.0}) {
        CAPTURE(aim);
        Physics table = laid({{0, 0}});
        // The stroke has follow, so that the ball rolls. One that slides would cover the distance
        // without the quarter turn.
        REQUIRE(strike(table, 10, aim, 0, -0.7));
        Contacts contacts;
        const auto before = top(table);
        const Point from = at(table, 0);
        // A ball of radius 13 makes a quarter turn in 13 * pi / 2, about 20.4 pixels.
        while (table.update(contacts) && distance(from, at(table, 0)) < 13 * std::numbers::pi / 2) {
        }
        // A quarter turn on, the top is what was behind: square to what was on top.
        const auto after = top(table);
        CHECK(std::abs(before[0] * after[0] + before[1] * after[1] + before[2] * after[2]) < 0.15);
        const double angle = aim * std::numbers::pi / 180;
        CHECK(after[0] * std::cos(angle) + after[1] * std::sin(angle) < -0.5);
    }
}
