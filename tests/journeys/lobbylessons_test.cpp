// What the host teaches in the lobby.
#include "game/frame/by_key.h"
#include "game/rules/guides.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"
#include "tests/journeys/events.h"
#include "tests/journeys/journey.h"

namespace {
// Somebody who has just taken a name and has a friend, and whom the host teaches.
struct Beginner : Journey {
    Events events;

    // The friend is scripted before arrive(), so that Ann is known from the start; the calls in
    // the last case come from her uid 7. The events of arriving are then dropped, so that the
    // cases compare only what the lessons tell.
    Beginner() {
        const Value ann = Value::of({{"uid", "7"}, {"nickname", "Ann"}});
        server->scripted["friend.getList"] = Value::of({{"data", Value::list({ann})}});
        arrive();
        events.told.clear();
    }

    // Turns one page fewer than there are, as the last is closed and not turned: 3 pages take two
    // taps on next and one on close.
    void read(int pages) {
        REQUIRE_MESSAGE(awaits("btn_systemGuide_next", 20), names());
        for (int page = 1; page < pages; ++page) tap("btn_systemGuide_next");
        tap("btn_systemGuide_close");
    }
    void readTitles() {
        leaveFor("mainLessons");
        wait(3);
        shoot("lessons_title");
        read(2);
    }
    // To the hand on a ball. What the lesson has brought.
    double finish(const std::string& name) {
        // Taken before the rewards are tapped away, so the difference at the end is what this
        // lesson paid and nothing earlier.
        const double before = userInfo().getCurNumByType("chip");
        CHECK(awaits("act_mainBall_tipsFX_moved_1", 30));
        wait(2);
        while (sees("btn_frameTreasure")) tap("btn_frameTreasure"), wait(2);
        shoot(name);
        CHECK(!ui::touches().isLocked());
        checkPurse();
        return userInfo().getCurNumByType("chip") - before;
    }
};
} // namespace

TEST_CASE("the host's lessons lead to the balls, and each pays once") {
    Beginner player;
    player.readTitles();
    player.tap("btn_skipHInt_01");
    player.read(3);
    CHECK(player.finish("lessons_master") == 100);
    CHECK(player.events.told == "1301 1314 1317 1312 1315 ");

    mark(guides::clubPlayed);
    // The rows build on each other and must stay in this order: grandPrix pays 200 the first time,
    // and 0 the second, when it has two pages to read.
    const struct {
        const char* lesson;
        int pages, chips;
        const char* told;
    } cases[] = {
        {guides::grandPrix, 0, 200, "1301 1313 "}, // its pages were those of the titles
        {guides::grandPrix, 2, 0, "1301 1313 1316 "},
        {guides::moreModes, 0, 300, "1301 1319 "},
        {guides::lobbyVisited, 3, 0, "1301 1318 1312 1315 "},
        {"", 3, 0, "1301 1312 1315 "},
    };
    for (const auto& one : cases) {
        CAPTURE(one.told);
        player.events.told.clear();
        leaveFor("mainLessons", {one.lesson});
        // A lesson with 0 pages goes straight to the balls; read() would wait for words that never
        // come.
        if (one.pages > 0) player.read(one.pages);
        CHECK(player.finish(std::string("lessons_") + one.lesson) == one.chips);
        CHECK(player.events.told == one.told);
    }
    player.tap("btn_mainui_ball_02");
    CHECK(player.awaits("btn_mainGrand_start"));
}

TEST_CASE("who knows the way is shown the next ball, and nothing that cuts the host holds the player up") {
    Beginner player;
    leaveFor("mainLessons", {guides::titles});
    player.tap("btn_mainui_cue"); // she is speaking
    player.wait(0.5);
    // Still there, so the tap had no effect: while the host speaks, the lobby's buttons are held
    // back. After the cut by leaveFor() the same tap must work, or the lock would have outlived
    // the lesson.
    CHECK(player.sees("btn_mainui_cue"));
    leaveFor("main");
    player.wait(0.5);
    player.tap("btn_mainui_cue");
    player.wait(0.5);
    CHECK(!player.sees("btn_mainui_cue"));

    leaveFor("mainLessons", {guides::titles});
    // A second lesson is called for in the middle of the first. The two pages read next must still
    // be those of the titles, and the last check makes sure that no hand points at the cue.
    net<Net_newCue>().evCueBoxNewState(guides::advanceCue); // which has a hand, too, and other words
    player.read(2);
    player.tap("btn_skipHInt_02");
    // The sums that the master and grandPrix lessons pay one by one in the case above, here
    // brought together.
    CHECK(player.finish("lessons_known") == 100 + 200);
    CHECK(!player.sees("act_cue_btnFX_moved_1"));
}

TEST_CASE("a friend who calls during the host's lessons is answered at once, and she goes on where she was") {
    Beginner player;
    leaveFor("mainLessons", {guides::titles});
    // Lets Ann call, turns her down and makes sure that the question has gone, so that each call
    // tests one interruption alone.
    const auto call = [&] {
        player.server->push(userInfo().getUid(), "friend.pushApplyFriendBattle",
                            Value::of({{"data", Value::of({{"uid", "7"}, {"number", 0}})}}));
        player.wait(1);
        player.tap("btn_frameIcon_exit");
        player.wait(0.5);
        CHECK(!player.sees("btn_frameIcon_exit"));
    };
    player.wait(1);
    call(); // over her words
    REQUIRE(player.awaits("btn_systemGuide_next"));
    call();
    player.read(2);
    REQUIRE(player.awaits("btn_skipHInt_01"));
    call();
    player.tap("btn_skipHInt_01");
    player.wait(1);
    call(); // while the balls come
    player.read(3);
    // The same 100 as without any call: the four interruptions neither lost the reward nor paid it
    // twice.
    CHECK(player.finish("lessons_called") == 100);
}
