/*
 * Plays 2000 knockouts to the end with random quits and results, rebuilding the bracket from
 * kept() now and then, and checks after each step that whoever was out stays out. In the end later
 * matches must hold the winners of earlier ones: match 5 takes those of 2 * (5 - 4) = 2 and 3.
 */
#include "engine/core/random.h"
#include "server/match/bracket.h"

#include <doctest/doctest.h>

TEST_CASE("a bracket has one winner in the end, whoever quits and however often it is kept and read") {
    Random random(7);
    for (int league = 0; league < 2000; ++league) {
        CAPTURE(league);
        Bracket bracket;
        std::array<bool, Bracket::places> wasOut{};
        for (int steps = 0; bracket.winner() == -1; ++steps) {
            // Fails a bracket that never finds its winner, where the loop would otherwise run for
            // ever.
            REQUIRE(steps < 2000);
            const int place = static_cast<int>(random.whole(0, Bracket::places - 1));
            if (random.unit() < 0.1) bracket.quit(place);
            bracket.decide(static_cast<int>(random.whole(0, Bracket::matches - 1)), place);
            if (random.unit() < 0.3) bracket = Bracket(bracket.kept());
            for (int one = 0; one < Bracket::places; ++one) {
                CHECK((bracket.isOut(one) || !wasOut[one])); // nobody comes back
                wasOut[one] = bracket.isOut(one);
            }
        }
        for (int one = 0; one < Bracket::places; ++one)
            CHECK(bracket.isOut(one) == (one != bracket.winner() || bracket.hasQuit(one)));
        // Each match was played by the winners of the two before it.
        for (int number = 4; number < Bracket::matches; ++number)
            for (int side = 0; side < 2; ++side)
                CHECK(bracket.match(number).places[side] == bracket.match(2 * (number - 4) + side).winner);
    }
}
