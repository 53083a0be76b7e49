/*
 * Tries the rulings on shots written as short texts instead of played on a table. shotOf turns a
 * text into contacts and playing builds the match they fall into; judge then answers with a
 * ruling, whose next match is compared or fed into the following call. As judge leaves the match
 * it is given unchanged, one match can be judged several ways. The later cases leave the rulings
 * and check racks and returned balls on a real table, then the limits of cue and hand.
 */
#include "pool/rules.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <random>
#include <sstream>
#include <string>

using namespace pool;

namespace {

// "0-3 3| 3>5": the cue ball meets ball 3, ball 3 meets a cushion, ball 3 falls into pocket 5. "0-3 0=9" meets
// both at the same moment; "3!" is pushed into the cushion that it lies against.
Contacts shotOf(const std::string& text) {
    Contacts shot;
    std::istringstream words(text);
    int ball, other;
    char what;
    // Reading a number stops at the sign, so "0-3" gives 0, '-' and then 3 below. The loop ends
    // with the text.
    while (words >> ball >> what) {
        if (what == '|' || what == '!') {
            // The texts don't say which cushion or how fast, so both are zero and no ruling tested
            // here can depend on them.
            shot.push_back({.kind = Contact::cushion, .a = ball, .b = 0, .speed = 0, .pressed = what == '!'});
            continue;
        }
        words >> other;
        // A sign other than '>' makes a contact of two balls, and '=' also marks it as
        // simultaneous with the contact before it.
        shot.push_back({what == '>' ? Contact::pocket : Contact::ball, ball, other, 0, what == '='});
    }
    return shot;
}

Balls ballsIn(const std::string& text) {
    Balls mask = 0;
    std::istringstream words(text);
    // Ball n is bit n, so "0 8" becomes 0x101.
    for (int ball; words >> ball;) mask |= 1u << ball;
    return mask;
}

// The match after the break, player 0 to shoot.
Match playing(Group group, const std::string& off) {
    Match match;
    // A fresh match counts as one before its break. Both flags must go, or the shot would be
    // judged by the rules of the break.
    match.untouched = match.opening = false;
    match.hand = Hand::none;
    match.off = ballsIn(off);
    if (group != Group::open) match.groups = {group, group == Group::solids ? Group::stripes : Group::solids};
    return match;
}

// The fields after the shot are what the ruling must say: why, who is next, with what freedom to
// place the cue ball, which balls come back, and who has won, with -1 for nobody yet.
struct Case {
    const char* what;
    Match match;
    const char* shot;
    Reason reason;
    int player;
    Hand hand;
    const char* spotted;
    int winner;
};

void check(const Case& row) {
    CAPTURE(row.what);
    const Ruling ruling = judge(row.match, shotOf(row.shot));
    // Names are compared instead of values so that a failure reads as words.
    CHECK(nameOf(ruling.reason) == nameOf(row.reason));
    CHECK(ruling.next.player == row.player);
    CHECK(ruling.next.hand == row.hand);
    CHECK(ruling.spotted == ballsIn(row.spotted));
    CHECK(ruling.next.winner == row.winner);
    // The cue ball may fall but is never left off the table for the next shot.
    CHECK((ruling.next.off & ballsIn("0")) == 0);
}

const Group open = Group::open;
const Group solids = Group::solids;
const Group stripes = Group::stripes;

} // namespace

TEST_CASE("the break") {
    const Match rack;
    // Without a pot, four different numbered balls must reach a cushion after the contact. In the
    // third row ball 4 counts once and the cue ball not at all, which leaves three. A black that
    // falls comes back and costs nothing by itself.
    const Case cases[] = {
        {"a pot plays on", rack, "0-1 1-2 2>3", Reason::potted, 0, Hand::none, "", -1},
        {"four balls to the cushions", rack, "0-1 1-2 2| 3| 4| 5|", Reason::missed, 1, Hand::none, "", -1},
        {"three, and the cue ball", rack, "0-1 1-2 2| 3| 4| 4| 0|", Reason::weakBreak, 1, Hand::behindLine,
         "", -1},
        {"cushions before the contact", rack, "0| 0-1", Reason::weakBreak, 1, Hand::behindLine, "", -1},
        {"the cue ball falls too", rack, "0-1 1-2 2>3 0>1", Reason::scratch, 1, Hand::behindLine, "0", -1},
        {"the black comes back", rack, "0-1 1-8 8>0", Reason::blackSpotted, 0, Hand::none, "8", -1},
        {"the black and the cue ball", rack, "0-1 8>0 0>1", Reason::scratch, 1, Hand::behindLine, "0 8", -1},
        {"the black may be met first", rack, "0-8 8| 1| 2| 3|", Reason::missed, 1, Hand::none, "", -1},
    };
    for (const Case& row : cases) check(row);
}

TEST_CASE("a table that is open, or the players' own") {
    // The first ball met must be an own one, unless an own one is met at the same moment: "0-3
    // 0=9" is fair for stripes. In "0-3 3=4 0-9" the mark belongs to another pair, so 3 was met
    // first. After that contact a ball must fall or reach a cushion, and neither a cushion touched
    // earlier nor one the ball was merely pressed into will do.
    const Case cases[] = {
        {"the first pot decides", playing(open, ""), "0-9 9>1", Reason::grouped, 0, Hand::none, "", -1},
        {"nothing falls", playing(open, ""), "0-9 0|", Reason::missed, 1, Hand::none, "", -1},
        {"the black may be met first", playing(open, ""), "0-8 8-1 1>2", Reason::grouped, 0, Hand::none, "",
         -1},
        {"but not potted", playing(open, ""), "0-1 1>2 8>3", Reason::blackEarly, 0, Hand::none, "", 1},
        {"a foul decides no groups", playing(open, ""), "0-9 9>1 0>2", Reason::scratch, 1, Hand::anywhere,
         "0", -1},

        {"an own ball falls", playing(solids, "9"), "0-3 3>1", Reason::potted, 0, Hand::none, "", -1},
        {"both players' fall", playing(solids, ""), "0-3 3-9 9>1 3>2", Reason::potted, 0, Hand::none, "", -1},
        {"only the other's falls", playing(solids, ""), "0-3 3-9 9>1", Reason::missed, 1, Hand::none, "", -1},
        {"the other's met first", playing(solids, ""), "0-9 9-3 3>1", Reason::wrongBall, 1, Hand::anywhere,
         "", -1},
        {"the black met first", playing(stripes, ""), "0-8 8|", Reason::wrongBall, 1, Hand::anywhere, "", -1},
        {"no ball met", playing(stripes, ""), "0| 0|", Reason::noContact, 1, Hand::anywhere, "", -1},
        {"no cushion after it", playing(stripes, ""), "0| 0-9", Reason::noCushion, 1, Hand::anywhere, "", -1},
        {"the cue ball's own cushion will do", playing(stripes, ""), "0-9 0|", Reason::missed, 1, Hand::none,
         "", -1},
        {"a pot for a cushion", playing(stripes, ""), "0-9 9-1 1>0", Reason::missed, 1, Hand::none, "", -1},
        {"only pushed into its cushion", playing(stripes, ""), "0-9 9!", Reason::noCushion, 1, Hand::anywhere,
         "", -1},
        {"and then into another", playing(stripes, ""), "0-9 9! 9|", Reason::missed, 1, Hand::none, "", -1},
        {"both met at the same moment", playing(stripes, ""), "0-3 0=9 3|", Reason::missed, 1, Hand::none, "",
         -1},
        {"the own one a moment later", playing(stripes, ""), "0-3 3=4 0-9 3|", Reason::wrongBall, 1,
         Hand::anywhere, "", -1},
    };
    for (const Case& row : cases) check(row);
}

TEST_CASE("the black decides") {
    const std::string allSolids = "1 2 3 4 5 6 7";
    // The group must have been cleared before the shot: potting 7 and then 8 in one stroke loses.
    // A foul on the winning stroke loses as well. Once someone has won, the player stays the same
    // and nobody gets the cue ball in hand.
    const Case cases[] = {
        {"after the whole group", playing(solids, allSolids), "0-8 8>3", Reason::blackPotted, 0, Hand::none,
         "", 0},
        {"with the last of the group", playing(solids, "1 2 3 4 5 6"), "0-7 7>1 8>3", Reason::blackEarly, 0,
         Hand::none, "", 1},
        {"too early", playing(stripes, allSolids), "0-9 9-8 8>3", Reason::blackEarly, 0, Hand::none, "", 1},
        {"and the cue ball", playing(solids, allSolids), "0-8 8>3 0>1", Reason::blackFoul, 0, Hand::none, "0",
         1},
        {"over another ball", playing(solids, allSolids), "0-9 9-8 8>3", Reason::blackFoul, 0, Hand::none, "",
         1},
        {"a scratch without it", playing(solids, allSolids), "0-8 8| 0>1", Reason::scratch, 1, Hand::anywhere,
         "0", -1},
        {"missed", playing(solids, allSolids), "0-8 8|", Reason::missed, 1, Hand::none, "", -1},
    };
    for (const Case& row : cases) check(row);
}

TEST_CASE("groups go to both players, and a cleared group leaves the black") {
    Match match = playing(open, "");
    match.player = 1;
    // Both groups lose a ball in this shot, and 12 falls before 3, so the shooter, player 1, gets
    // the stripes.
    const Match next = judge(match, shotOf("0-8 8-9 8| 12>1 3>2")).next;
    CHECK(next.groups[1] == Group::stripes);
    CHECK(next.groups[0] == Group::solids);
    CHECK(next.off == ballsIn("3 12"));
    CHECK(target(next, 0) == ballsIn("1 2 4 5 6 7"));

    CHECK(target(playing(solids, "1 2 3 4 5 6 7"), 0) == ballsIn("8"));
    // On an open table the black is among the targets, as it may be met first there.
    CHECK(target(playing(open, "4"), 0) == ballsIn("1 2 3 5 6 7 8 9 10 11 12 13 14 15"));
}

TEST_CASE("a break that misses the rack is broken again, from behind the line until a shot has followed it") {
    // The cue ball reaches cushions but no ball, so the rack still counts as unbroken for the
    // other player.
    Match match = judge(Match{}, shotOf("0| 0|")).next;
    CHECK(match.untouched);
    CHECK(match.hand == Hand::behindLine);

    match = judgeTimeOut(match).next;
    CHECK(match.untouched);
    CHECK(match.hand == Hand::behindLine);

    match = judge(match, shotOf("0-1 1| 2| 3| 4|")).next;
    CHECK_FALSE(match.untouched);
    CHECK(match.hand == Hand::none);
    // This ruling is thrown away and match stays as the break left it. It shows that a foul on the
    // very next shot still gives the ball behind the line only.
    CHECK(judgeTimeOut(match).next.hand == Hand::behindLine);
    match = judge(match, shotOf("0-1 1|")).next;
    CHECK(judgeTimeOut(match).next.hand == Hand::anywhere);
}

TEST_CASE("fouls in a row lose where the mode counts them") {
    const Rules three{3};
    Match match = playing(solids, "");
    for (int round = 0; round < 2; ++round) {
        // Player 0 runs out of time, then player 1 plays a fair shot that brings the turn back. It
        // must not wipe out player 0's count.
        match = judgeTimeOut(match, three).next;
        match = judge(match, shotOf("0-9 9|"), three).next;
    }
    CHECK(match.fouls == std::array<int, 2>{2, 0});
    CHECK(match.winner == -1);

    const Ruling third = judge(match, shotOf("0|"), three);
    CHECK(third.reason == Reason::tooManyFouls);
    CHECK(third.next.winner == 1);
    // Under the default rules the same third foul costs no more than the turn.
    CHECK(judge(match, shotOf("0|")).next.winner == -1);

    // A fair shot clears the shooter's own count even though nothing falls.
    CHECK(judge(match, shotOf("0-3 3|"), three).next.fouls[0] == 0);
}

TEST_CASE("who leaves loses, also on the other's turn") {
    // The second argument is the one who leaves. Player 0 is to shoot in both lines, so the turn
    // has no say.
    CHECK(judgeGaveUp(playing(solids, ""), 1).next.winner == 0);
    CHECK(judgeGaveUp(playing(solids, ""), 0).next.winner == 1);
}

TEST_CASE("a rack has the black amid it and both groups in its rear corners") {
    std::mt19937_64 dice(1);
    // By reference, so that copies of chance all draw from one engine and go on instead of
    // repeating its numbers. The fixed seed keeps the racks the same in each run.
    const Chance chance = std::ref(dice);
    std::array<int, 2 * BALLS> last{};
    for (int round = 0; round < 50; ++round) {
        const std::array<int, 2 * BALLS> spots = rack(chance);
        CHECK(spots != last);
        last = spots;
        Physics table;
        REQUIRE(table.init(spots));

        std::vector<int> rear;
        for (int ball = 1; ball < BALLS; ++ball)
            if (spots[2 * ball] > 29491 + 11000) rear.push_back(ball);
        REQUIRE(rear.size() == 5);
        std::sort(rear.begin(), rear.end(),
                  [&](int a, int b) { return spots[2 * a + 1] < spots[2 * b + 1]; });
        // Sorted across the table, the first and last are the corners. Exactly one of them may be
        // below 8.
        CHECK((rear.front() < 8) != (rear.back() < 8));
        CHECK(std::abs(spots[2 * 8 + 1]) < 10);
        CHECK(std::abs(spots[2 * 8] - 29491 - 6150) < 30);
    }
}

TEST_CASE("balls come back to their spots, or behind what lies there") {
    const int head = -29491, foot = 29491;
    Physics table;
    // Ball 0 gets a spot only to fill its place, as the mask takes it off. Balls 1 and 2 touch on
    // and behind the foot spot, and ball 3 blocks the head spot.
    const int spots[] = {0, 0, foot, 0, foot + 3540, 0, head, 0};
    REQUIRE(table.init(spots, 1));
    putBack(table, ballsIn("0 8"));
    CHECK(table.isOnTable(0));
    CHECK(table.isOnTable(8));
    // Behind means away from the middle of the table, by at least the 3540 at which two balls
    // touch.
    CHECK(table.getPosition(0).x < head - 3500);
    CHECK(table.getPosition(0).x > head - 4500);
    // Two balls are in the way here, so the black lands beyond 2 * 3540 = 7080.
    CHECK(table.getPosition(8).x > foot + 7000);
    CHECK(table.getPosition(8).x < foot + 8000);
    CHECK(table.getPosition(8).y == 0);
}

TEST_CASE("A cue plays as hard as it can, and from where the hand may put the ball") {
    struct Row {
        std::string name;
        CueLimits cue;
        Hit hit;
        bool plays;
    };
    // The cue scales the greatest force: 52429 * 11 / 10 is 57671.9, so 57671 still plays. Spin is
    // limited by its distance from the middle, not by each part: 46341 both ways is about 65536
    // away and passes, while ONE both ways is off the ball.
    for (const Row& row :
         {Row{"full power", {}, {52429, ONE, 0, 0, 0}, true}, Row{"more", {}, {52500, ONE, 0, 0, 0}, false},
          Row{"more with a strong cue", {ONE * 11 / 10, ONE}, {57671, ONE, 0, 0, 0}, true},
          Row{"nothing", {}, {0, ONE, 0, 0, 0}, false}, Row{"nowhere", {}, {5000, 0, 0, 0, 0}, false},
          Row{"full spin", {}, {5000, ONE, 0, 46341, -46341}, true},
          Row{"off the ball", {}, {5000, ONE, 0, ONE, ONE}, false},
          Row{"boundless", {}, {5000, ONE, 0, INT_MIN, INT_MAX}, false}}) {
        CAPTURE(row.name);
        CHECK(canPlay(row.cue, row.hit) == row.plays);
    }
    CHECK(isAllowed(Hand::behindLine, {-29491, 500}));
    // The line itself belongs to the area, and a single unit past it doesn't.
    CHECK_FALSE(isAllowed(Hand::behindLine, {-29490, 500}));
    CHECK(isAllowed(Hand::anywhere, {29491, 0}));
    CHECK_FALSE(isAllowed(Hand::none, {-29491, 0}));
}
