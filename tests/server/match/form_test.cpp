/*
 * Lets a clumsy scripted player meet the computer in whole matches and checks how often he wins
 * and how Form follows his results. Before each stroke beginner or the computer chooses a spot and
 * a hit, and the referee takes the spot first if there is a ball in hand. Form closes the circle
 * in the first test: its strength sets the next opponent, and the result goes back through learn.
 */
#include "engine/core/random.h"
#include "pool/ai.h"
#include "pool/ai_layout.h"
#include "server/match/computer.h"
#include "server/match/form.h"
#include "server/match/mercy.h"

#include <doctest/doctest.h>

#include <cstdlib>

using namespace pool;

namespace {

// Plays whatever looks easy, as hard as it comes, and misses by so much (radians). Leaves a ball in hand where it is
// unless something stands in its way.
Placed beginner(const Referee& referee, double error, Random& random) {
    const Physics& table = referee.table();
    const Position cue = table.getPosition(0);
    const Point from{static_cast<double>(cue.x), static_cast<double>(cue.y)};
    const Balls wanted = target(referee.match());
    const std::vector<Pot> pots = Layout(table).pots(from, wanted);
    double aim = 0;
    if (!pots.empty()) {
        // The first pot is taken a little more often than 0.7 says, since the other draw can hit
        // it too: with three pots it is 0.7 + 0.3 / 3 = 0.8.
        aim = pots[random.unit() < 0.7
                       ? 0
                       : static_cast<size_t>(random.whole(0, static_cast<int64_t>(pots.size()) - 1))]
                  .aim;
    } else {
        // Without a pot he aims straight at a wanted ball. Each one found overwrites the aim, so
        // the highest number still on the table decides.
        for (int ball = 1; ball < BALLS; ++ball)
            if (wanted >> ball & 1 && table.isOnTable(ball))
                aim = std::atan2(table.getPosition(ball).y - from.y, table.getPosition(ball).x - from.x);
    }
    // Four even draws less 2 make a bell around 0 with a deviation of sqrt(4 / 12) = 0.577. Times
    // 1.73 that is about 1, so error is the standard deviation in radians, and no slip exceeds
    // 3.46 * error.
    const double slip = random.unit() + random.unit() + random.unit() + random.unit() - 2;
    aim += slip * 1.73 * error;
    const double force = referee.match().untouched ? 0.85 : random.randomf(0.3, 0.8);
    return {{cue.x, cue.y},
            {static_cast<int>(T_PHYSICS.HIT_MAX * force), static_cast<int>(std::lround(std::cos(aim) * ONE)),
             static_cast<int>(std::lround(std::sin(aim) * ONE)), 0, 0}};
}

bool beats(double error, double strength, Random& random) {
    // The referee draws from the same random numbers as both players through a reference, so
    // random has to outlive it.
    Referee referee({}, static_cast<int>(random.whole(0, 1)), [&random] { return random.next(); });
    for (int shots = 0; shots < 400 && !referee.isOver(); ++shots) {
        const bool own = referee.match().player == 0;
        const Placed turn = own ? beginner(referee, error, random) : strokeOf(referee, strength, random);
        if (referee.match().hand != Hand::none) referee.place(turn.spot);
        referee.strike(turn.hit);
    }
    return referee.match().winner == 0;
}

} // namespace

TEST_CASE("beginners win about every other of their first ten matches against the computer") {
    const char* wanted = std::getenv("QUORVEL_BEGINNERS");
    // Players for each of the three errors; more of them smooth the curve in the message but take
    // longer.
    const int each = wanted ? std::atoi(wanted) : 1;
    Random random(7);
    int all = 0, matches = 0;
    for (const double error : {0.008, 0.015, 0.025}) {
        int won = 0;
        std::array<int, 10> at{};
        double strength = 0;
        for (int player = 0; player < each; ++player) {
            Form form;
            for (int match = 0; match < 10; ++match) {
                // Kept before learn changes it: the result has to be judged against the strength
                // that was really played.
                const double other = form.strength;
                const bool wins = beats(error, other, random);
                form.learn(other, wins);
                won += wins;
                at[static_cast<size_t>(match)] += wins;
            }
            strength += form.strength / each;
        }
        std::string curve;
        for (const int one : at) curve += " " + std::to_string(one);
        MESSAGE("error ", error, ": won ", won, " of ", 10 * each, "; by match", curve, "; strength at last ",
                strength);
        all += won;
        matches += 10 * each;
    }
    // With one player for each error there are 30 matches, and whole division makes the bounds 7
    // and 22: from 8 to 21 wins pass.
    CHECK(all > matches * 25 / 100);
    CHECK(all < matches * 75 / 100);
}

TEST_CASE("whoever pots every other easy ball wins the first match more often than not") {
    constexpr int first = 20;
    Random random(5);
    int won = 0;
    // A new Form for every match keeps the computer at its starting strength; nothing is learnt
    // here.
    for (int match = 0; match < first; ++match) won += beats(0.02, Form().strength, random);
    CHECK(won > first / 2);
}

TEST_CASE("even a poor hand wins most first matches, and wins them itself: nobody throws them away") {
    constexpr int matches = 12;
    Random random(9);
    int won = 0, given = 0, shots = 0;
    for (int match = 0; match < matches; ++match) {
        Referee referee({}, match % 2, [&random] { return random.next(); });
        while (!referee.isOver()) {
            const bool isOwn = referee.match().player == 0;
            const Placed turn =
                isOwn ? beginner(referee, 0.1, random) : kindStrokeOf(referee, Form().strength, random);
            if (referee.match().hand != Hand::none) referee.place(turn.spot);
            referee.strike(turn.hit);
            shots += isOwn;
        }
        won += referee.match().winner == 0;
        // Counts wins that came about in any other way than by the black being potted.
        given += referee.match().winner == 0 && referee.ending() != Reason::blackPotted;
    }
    MESSAGE("won ", won, " of ", matches, ", ", shots / matches, " strokes");
    CHECK(won > matches / 2);
    CHECK(given == 0);
    CHECK(shots / matches < 40);
}

TEST_CASE("who loses on purpose still meets somebody who can play") {
    Form form;
    for (int match = 0; match < 60; ++match) form.learn(0.4, match % 2 == 0);
    const double honest = form.strength;
    // Each defeat is against an equal, so 40 of them in a row may cost half a point at most.
    for (int match = 0; match < 40; ++match) form.learn(form.strength, false);
    CHECK(form.strength > honest - 0.5);
    // Who has really grown worse is believed in time.
    for (int match = 0; match < 400; ++match) form.learn(form.strength, false);
    CHECK(form.strength < -0.7);
}
