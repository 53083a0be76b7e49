/*
 * Lets the computer play whole matches and single laid positions, with the rules as the judge. A
 * turn goes from takeTurn through freeBall, if the ball is in hand, to hit and run, and the
 * contacts then go to judge, whose ruling is the match for the next turn. Chance comes from seeded
 * generators, so a failure can be repeated.
 */
#include "pool/ai.h"

#include "tests/pool/table.h"

#include <doctest/doctest.h>

#include <random>

using namespace pool;

namespace {

// What is left of a match once it is over or has reached its limit of shots.
struct Played {
    Match match;
    int shots = 0;
    int cleared = 0; // 1: the player who met the open table first won in that visit
};

// A whole match by the book: whatever the computer plays has to be taken by the table.
Played play(std::array<double, 2> strengths, uint64_t seed) {
    std::mt19937_64 dice(seed);
    // A reference, so that the rack and all turns draw on from one generator; copies would each
    // begin with the same numbers.
    const Chance chance = std::ref(dice);
    Physics table;
    REQUIRE(table.init(rack(chance)));
    Contacts contacts;
    Played played;
    Match& match = played.match;
    int visits = 0;
    // A match that isn't won in 300 shots ends with winner -1, which the tests then report.
    for (; match.winner == -1 && played.shots < 300; ++played.shots) {
        const int player = match.player;
        const Placed turn = takeTurn(table, match, strengths[player], chance);
        if (match.hand == Hand::behindLine) CHECK(turn.spot.x <= places(-216));
        // The cue ball must be placed before the hit, which is aimed from that spot.
        if (match.hand != Hand::none) REQUIRE(table.freeBall(turn.spot.x, turn.spot.y, 0));
        CHECK(turn.hit.force <= table.getConstants().HIT_MAX);
        REQUIRE(table.hit(turn.hit));
        table.run(contacts);
        // Kept now, because the ruling replaces the match below.
        const bool breaking = match.untouched;
        const Ruling ruling = judge(match, contacts);
        match = ruling.next;
        // Must come before the masks are compared: the ruling already counts these balls as back.
        putBack(table, ruling.spotted);
        CHECK(table.getMapFlag() == match.off);
        // A visit ends when the turn passes or the match is won, and the break itself doesn't
        // count. Only the first visit to end sets the result: if player 0 breaks and passes, and
        // player 1 then wins without giving up the turn, it is 1.
        if (!breaking && (match.player != player || match.winner != -1) && ++visits == 1)
            played.cleared = match.winner == player;
    }
    return played;
}

} // namespace

TEST_CASE("the computer plays whole matches against itself, and strength tells") {
    int cleared = 0, won = 0;
    for (uint64_t seed = 1; seed <= 14; ++seed) {
        const Played best = play({1, 1}, seed);
        CHECK(best.match.winner != -1);
        cleared += best.cleared;
    }
    CHECK(cleared >= 6);
    for (uint64_t seed = 1; seed <= 6; ++seed) {
        const Played unequal = play({0, 0.6}, seed);
        CHECK(unequal.match.winner != -1);
        // The stronger is player 1, so adding up the winners counts his wins.
        won += unequal.match.winner;
    }
    CHECK(won >= 5);
    CHECK(play({0, 0}, 1).match.winner != -1);
}

TEST_CASE("the same chance gives the same shot") {
    Physics table;
    REQUIRE(table.init(rack(std::mt19937_64(5))));
    // Starts a new generator each time, so equal seeds draw equal numbers.
    const auto turn = [&](uint64_t seed) { return takeTurn(table, {}, 0.5, std::mt19937_64(seed)).hit; };
    CHECK(turn(1).ax == turn(1).ax);
    CHECK(turn(1).force == turn(1).force);
    CHECK(turn(1).ax != turn(2).ax);
}

TEST_CASE("what a good player sees") {
    struct Lying {
        int ball;
        Point at;
    };
    struct Case {
        const char* what;
        std::vector<Lying> balls;
        Hand hand;
        Reason reason;
    };
    const Case cases[] = {
        {"a hanging ball", {{0, {-100, 0}}, {1, {395, 180}}, {9, {0, 100}}}, Hand::none, Reason::potted},
        {"the black, past others",
         {{0, {-100, -50}}, {8, {250, 100}}, {9, {380, 0}}},
         Hand::none,
         Reason::blackPotted},
        {"a ball hidden behind another",
         {{0, {-300, 0}}, {1, {100, 0}}, {9, {-260, 0}}, {10, {-270, 40}}},
         Hand::none,
         Reason::missed},
        {"a ball at the cushion, with ball in hand",
         {{0, {-300, 180}}, {1, {0, 185}}, {9, {0, 0}}},
         Hand::anywhere,
         Reason::potted},
    };
    for (const Case& row : cases) {
        CAPTURE(row.what);
        std::array<int, 2 * BALLS> spots{};
        Match match;
        match.groups = {Group::solids, Group::stripes};
        match.untouched = match.opening = false;
        match.hand = row.hand;
        // All balls start off the table, and each one laid clears its bit: balls 0, 1 and 9 leave
        // 0xfdfc. The others keep the spot 0, 0, which the mask makes harmless.
        match.off = 0xffff;
        for (const Lying& one : row.balls) {
            spots[2 * one.ball] = places(one.at.x);
            spots[2 * one.ball + 1] = places(one.at.y);
            match.off &= ~(1u << one.ball);
        }
        Physics table;
        REQUIRE(table.init(spots, match.off));

        int right = 0;
        // Strength 1 still draws on chance, so one seed in five may go wrong.
        for (uint64_t seed = 1; seed <= 5; ++seed) {
            Physics copy = table;
            const Placed turn = takeTurn(copy, match, 1, std::mt19937_64(seed));
            if (row.hand != Hand::none) REQUIRE(copy.freeBall(turn.spot.x, turn.spot.y, 0));
            REQUIRE(copy.hit(turn.hit));
            Contacts contacts;
            copy.run(contacts);
            const Reason reason = judge(match, contacts).reason;
            // A pot off a cushion is no worse than a fair touch.
            right += reason == row.reason || (row.reason == Reason::missed && reason == Reason::potted);
        }
        CHECK(right >= 4);
    }
}
