/*
 * Gives the solver wishes and plays its strokes again on a table of its own, so that the result is
 * judged by the physics and not by what the solver says of it. Positions are written in pixels and
 * turned into table units, and contacts are turned into a short text that can be searched.
 */
#include "pool/ai_solver.h"

#include <doctest/doctest.h>

#include <cmath>
#include <random>

using namespace pool;

namespace {

// 480 pixels make ONE, so 240 give ONE / 2. Multiplying first keeps the division from losing the
// fraction early.
constexpr int pixel(int n) {
    return n * ONE / 480;
}

// Takes x and y in turn, the cue ball first.
Physics laid(std::initializer_list<int> pixels) {
    std::vector<int> spots;
    for (const int n : pixels) spots.push_back(pixel(n));
    Physics table;
    REQUIRE(table.init(spots));
    return table;
}

// The kind picks the sign, so ball, cushion and pocket must keep the values 0, 1 and 2. A cue ball
// that meets cushion 0 and then ball 1 gives "0|0 0-1 ". The closing space keeps "0-1 " from
// matching "0-10 ".
std::string courseOf(const Contacts& contacts) {
    std::string text;
    for (const Contact& c : contacts) text += std::to_string(c.a) + "-|>"[c.kind] + std::to_string(c.b) + " ";
    return text;
}

} // namespace

TEST_CASE("found strokes do what was wished") {
    struct Case {
        const char* what;
        Physics table;
        Wish wish;
        const char* has; // contacts of the best stroke, one right after the other
    };
    Wish pot;
    pot.course = {{Contact::ball, 0, 1, 0}, {Contact::pocket, 1, 2, 0}};
    pot.rests = {{0, {pixel(150), pixel(-50)}, pixel(70)}};
    Wish kick;
    kick.course = {{Contact::cushion, 0, 0, 0}, {Contact::ball, 0, 1, 0}, {Contact::pocket, 1, Wish::any, 0}};
    kick.mostSpin = 0;
    // A share of HIT_MAX, as the check on the force below shows.
    kick.mostForce = 0.6;
    const Case cases[] = {
        {"a pot, the cue ball coming back", laid({-100, -50, 200, 60}), pot, "0-1 "},
        {"off a cushion, without spin", laid({-300, -50, -100, -90, -200, -60}), kick, "0|0 0-1 "},
    };
    for (const Case& row : cases) {
        CAPTURE(row.what);
        const std::vector<Stroke> found = solve(row.table, row.wish, 12000, std::mt19937_64(1));
        REQUIRE(!found.empty());
        const Stroke& best = found.front();
        CHECK(best.miss == 0);
        CHECK(best.steadiness > 0.2);
        // The 1 leaves room for rounding to whole numbers.
        CHECK(best.hit.force <= row.wish.mostForce * row.table.getConstants().HIT_MAX + 1);
        CHECK(std::hypot(best.hit.sx, best.hit.sy) <= row.wish.mostSpin * ONE + 1);

        Physics table = row.table;
        REQUIRE(table.hit(best.hit));
        Contacts contacts;
        table.run(contacts);
        CHECK(courseOf(contacts).find(row.has) != std::string::npos);
        CHECK_FALSE(table.isOnTable(1));
        CHECK(table.isOnTable(0));
        // Compared with the table before, since the first case lays no ball 2.
        CHECK(table.isOnTable(2) == row.table.isOnTable(2));
        for (const Wish::Rest& rest : row.wish.rests) {
            const Position p = table.getPosition(rest.ball);
            CHECK(std::hypot(p.x - rest.middle.x, p.y - rest.middle.y) <= rest.radius);
        }
    }
}

TEST_CASE("a wish is a stroke's side of spin, balls in any order, and one that leaves its circle") {
    const Physics table = laid({0, 0, 300, 100, 300, -100});
    Wish wish;
    // These touches may come in either order, unlike the steps of a course.
    wish.also = {{Contact::ball, 0, 2, 0}, {Contact::ball, 0, 1, 0}};
    wish.side = Wish::Side::back;
    // The true turns the circle round: ball 1 must end at least 60 pixels from where it lies.
    wish.rests = {{1, {pixel(300), pixel(100)}, pixel(60), true}};
    const Stroke best = solve(table, wish, 1500, std::mt19937_64(1)).front();
    REQUIRE(best.miss == 0);
    CHECK(best.hit.sy > ONE / 3);
    CHECK(best.hit.sx == 0);
    Physics played = table;
    REQUIRE(played.hit(best.hit));
    Contacts contacts;
    played.run(contacts);
    const std::string course = courseOf(contacts);
    CHECK(course.find("0-1 ") != std::string::npos);
    CHECK(course.find("0-2 ") != std::string::npos);
    CHECK(course.find(">") == std::string::npos); // none was told to fall
    const Position p = played.getPosition(1);
    CHECK(std::hypot(p.x - pixel(300), p.y - pixel(100)) >= pixel(60));
}

TEST_CASE("what can't be done is told as a miss") {
    Wish wish;
    // Ball 5 isn't laid, so it can't fall.
    wish.course = {{Contact::pocket, 5, 0, 0}};
    const std::vector<Stroke> found = solve(laid({0, 0, 100, 0}), wish, 600, std::mt19937_64(1));
    // Even then a stroke comes back, so callers have to look at its miss.
    REQUIRE(found.size() == 1);
    CHECK(found[0].miss > 0);
}
