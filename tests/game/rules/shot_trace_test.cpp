/*
 * Plays whole shots on a physics table and checks how they are praised. The trace is shown the
 * table before the stroke, then gets the contacts as the table is stepped, and gives its verdict
 * when the table moves no more. The shots are written in table units, degrees and power, and
 * converted before play.
 */
#include "game/rules/shot_trace.h"

#include <doctest/doctest.h>

#include <cmath>
#include <numbers>

using namespace pool;

namespace {
struct Shot {
    const char* what;
    std::vector<double> balls; // x, y in table units; balls 0, 1 ...
    double power, degrees, back;
    PraiseKind kind;
    int level; // 0: no praise
    // One bit for each ball that may be met first: 0xfffe has bits 1 to 15, all but the cue ball,
    // and 0b100 means ball 2 alone.
    Balls wanted = 0xfffe;
};

Praise praiseOf(const Shot& shot, bool isBreak = false) {
    std::vector<int> spots;
    // 480 table units make one ONE, so 240 becomes half of it.
    for (const double v : shot.balls) spots.push_back(static_cast<int>(std::ceil(v / 480 * ONE)));
    Physics table;
    REQUIRE(table.init(spots));
    const double angle = shot.degrees * std::numbers::pi / 180;
    // The casts drop fractions: a power of 60 becomes 31457. At -90 degrees the cosine comes to 0
    // and the stroke goes towards negative y.
    const Hit hit{static_cast<int>(shot.power * 524.29), static_cast<int>(std::cos(angle) * ONE),
                  static_cast<int>(std::sin(angle) * ONE), 0, static_cast<int>(shot.back * ONE)};
    ShotTrace trace;
    trace.begin(table, hit, shot.wanted, isBreak);
    REQUIRE(table.hit(hit));
    Contacts contacts;
    while (table.update(contacts))
        for (const Contact& c : contacts) trace.add(table, c.kind, c.a, c.b);
    return trace.end(table);
}
} // namespace

TEST_CASE("Shots are praised for what they are") {
    const Shot shots[] = {
        {"a long pot, straight",
         {-300, -230 + 27, -240, -203 + 0.0, 100, 0},
         60,
         0,
         0,
         PraiseKind::farPraise,
         2},
        {"a stop shot", {0, -60, 0, -140, 200, 100}, 45, -90, 0.1, PraiseKind::stopPraise, 2},
        {"a draw shot", {260, 46, 330, 116, -200, 100}, 50, 45, 0.6, PraiseKind::backSpinPraise, 2},
        {"off a cushion", {-100, -100, -60, 0, -300, -190}, 60, 63, 0.2, PraiseKind::turningPraise, 2},
        {"nothing falls and all is open", {0, 0, 100, 0, 200, 100}, 20, 0, 0, PraiseKind::balkPraise, 0},
        {"another's ball first",
         {0, -60, 0, -140, 200, 100},
         45,
         -90,
         0.35,
         PraiseKind::stopPraise,
         0,
         0b100},
        {"a combination", {0, -20, 0, -80, 0, -140}, 60, -90, 0, PraiseKind::passPraise, 1},
    };
    for (const Shot& shot : shots) {
        CAPTURE(shot.what);
        const Praise praise = praiseOf(shot);
        CHECK(praise.level == shot.level);
        // Without praise the kind means nothing, so it is compared only for a level above 0.
        if (shot.level > 0) CHECK(static_cast<int>(praise.kind) == static_cast<int>(shot.kind));
    }
}
