/*
 * Shots are played against the rules of the peak game without a table, and shares are drawn from a
 * seeded Random, so each run gives the same numbers. The rules object lives through the whole
 * test: runs, lives and a potted colour ball carry over from shot to shot.
 */
#include "game/testers/peak_rules.h"

#include <doctest/doctest.h>

TEST_CASE("runs of pots grow in worth, and misses cost lives") {
    PeakRules rules;
    const auto shot = [&](std::initializer_list<const char*> pots, int onTable = 12) {
        rules.begin();
        for (const char* kind : pots) rules.pot(kind, 100, {1, 10});
        return rules.end(onTable);
    };
    CHECK_FALSE(shot({"red", "red"}));
    CHECK_FALSE(shot({"red", "red"}));
    // The run goes on across both shots: the second, third and fourth red add 100, 200 and 300.
    CHECK(rules.runs == 600);
    CHECK(rules.total() == 600 + 400 + 4 + 30);
    shot({"black"});
    CHECK((rules.life == 12 && rules.run == 0));
    shot({"red", "white", "red"}); // the run breaks as the cue ball falls
    CHECK((rules.life == 10 && rules.run == 1));
    // A colour ball opens the next level, once few enough are left.
    CHECK_FALSE(shot({"colour"}, 11));
    // The colour ball potted with 11 left still counts here, and is used up by the level it opens.
    CHECK(shot({"red"}, 10));
    CHECK_FALSE(shot({"red"}, 9));
    while (rules.life > 2) shot({});
    CHECK_FALSE(shot({"colour", "white"}, 5));
    CHECK(rules.isOver());
}

TEST_CASE("shares are drawn as often as they say") {
    Random random(7);
    std::array<int, 3> drawn{};
    for (int i = 0; i < 10'000; ++i)
        ++drawn[static_cast<size_t>(drawShare(Value::list({0.5, 0.3, 0.2}), random).whole()) - 1];
    CHECK(drawn[0] == doctest::Approx(5000).epsilon(0.05));
    CHECK(drawn[2] == doctest::Approx(2000).epsilon(0.05));
    CHECK(drawShare(Value::list({0.1}), random) == 1);
    CHECK(drawShare({}, random).isNothing());
}
