/*
 * Plays a stage's scoring by hand and checks which shots count as fouls. Pots are entered one by
 * one and earn at once; endShot then judges the whole list of contacts and takes the foul's part
 * from the total. Bonuses for runs and for order are counted separately, and the numbers below
 * show where each one ends.
 */
#include "game/rules/stage_score.h"

#include "tests/game/rules/packaged.h"

#include <doctest/doctest.h>

using pool::Contact;

namespace {
pool::Contacts shotOf(std::initializer_list<Contact> contacts) {
    return contacts;
}
// The cue ball meets ball 4, which then meets a cushion: no foul, but no pot either, so it ends a
// run.
const pool::Contacts fair = shotOf({{Contact::ball, 0, 4, 9}, {Contact::cushion, 4, 1, 9}});
} // namespace

// With 1000 points for a ball, 20 n² + 200 n for the nth after the first without a miss, 40 n² + 300 n in order.
TEST_CASE_FIXTURE(Packaged,
                  "Runs bring more with each ball, and fouls take their part of all that was earned") {
    StageRecord stage;
    stage.specialFoul = 0.1;
    stage.commonFoul = 0.05;
    stage.targets = {1000, 3700, 9000};
    StageScore score(stage, WornCue(Value()));
    CHECK(score.pot(1) == 1000);
    CHECK(score.stars() == 1);
    // Ball 2 is the first after the first in both counts: 20 + 200 = 220 for the run and 40 + 300
    // = 340 for the order.
    CHECK(score.pot(2) == 1000 + 220 + 340);
    CHECK(score.pot(4) == 1000 + 480); // the order begins anew
    CHECK(score.total() == 4040);
    CHECK(score.stars() == 2);
    CHECK(score.endShot(fair) == 0);
    CHECK(score.pot(5) == 1000 + 340); // no miss ends an order
    CHECK(score.pot(0) == 0);
    // The cue ball's fall has ended the run, so the 220 is missing. The order 4, 5, 6 goes on with
    // n = 2: 40 * 4 + 300 * 2 = 760.
    CHECK(score.pot(6) == 1000 + 760);
    // The total is 4040 + 1340 + 1760 = 7140, and the special foul takes a tenth. The 5 percent
    // below come from the remaining 6426: 321.3, cut to 321.
    CHECK(score.endShot(shotOf({{Contact::pocket, 6, 1, 9}, {Contact::pocket, 0, 2, 9}})) == 714);
    CHECK(score.endTime() == 321); // of what is left
    CHECK(score.total() == 4040 + 1340 + 1760 - 714 - 321);
    CHECK(score.runs().numbers == std::vector<pool::Runs::Run>{{1, 2}, {4, 5, 6}});
}

TEST_CASE("What is a foul in a stage") {
    struct Row {
        const char* what;
        pool::Contacts shot;
        StageFoul foul;
    };
    // A shot is fair with both a ball and a cushion met, or with a pot; the cue ball's fall is a
    // foul even beside a pot.
    const Row rows[] = {
        {"nothing met", {}, StageFoul::empty},
        {"a cushion only", shotOf({{Contact::cushion, 0, 1, 9}}), StageFoul::empty},
        {"a ball only", shotOf({{Contact::ball, 0, 4, 9}}), StageFoul::empty},
        {"both, in any order", shotOf({{Contact::cushion, 0, 1, 9}, {Contact::ball, 0, 4, 9}}),
         StageFoul::none},
        {"a pot", shotOf({{Contact::ball, 0, 4, 9}, {Contact::pocket, 4, 1, 9}}), StageFoul::none},
        {"a pot and the cue ball", shotOf({{Contact::pocket, 4, 1, 9}, {Contact::pocket, 0, 1, 9}}),
         StageFoul::cueBall},
    };
    for (const Row& row : rows) {
        CAPTURE(row.what);
        CHECK(stageFoul(row.shot) == row.foul);
    }
}
