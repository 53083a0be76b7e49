/*
 * Plays levels of the master road by taps and strokes, and checks the outcome on the screen and in
 * Net_master. A case opens masterNormal with a level's id, ends the level by a stroke or by the
 * bought film, and waits for a control of the result before it reads the stars. The phone's
 * session and the server's record are separate stores: net<Net_master>() reads the first and
 * kept() the second. One helper writes to the server's record alone, which changes what the server
 * accepts while the phone knows nothing of it.
 */
#include "game/session/net_master.h"
#include "game/session/user_info.h"
#include "tests/journeys/events.h"
#include "tests/journeys/pupil.h"

namespace {
// Levels count from 1 and the vector from 0, so level 11 is element 10. Level 0 would wrap round
// to a huge index.
int starsOf(int city, int level) {
    return net<Net_master>().levels(city)[static_cast<size_t>(level) - 1].star;
}

// On the server, as if all levels before this one were passed.
void passAllBefore(const Journey& player, const std::string& levelId) {
    const Value all = Value::list({Value::of()});
    // Value counts from 1, so all[all.size()] is the city being filled. A full city is followed by
    // an empty one: for 10806001 the loop stops with five full cities and an empty sixth, as the
    // next id is then levelID(6, 1). An id that levelID doesn't yield would keep it running for
    // ever.
    for (std::string id = Net_master::levelID(1, 1); id != levelId;) {
        all[all.size()].add(Value::of({{"star", 1}}));
        if (all[all.size()].size() == Net_master::maxLevel) all.add(Value::of());
        id = Net_master::levelID(all.size(), all[all.size()].size() + 1);
    }
    player.kept().part("master").set("masterLevelProgress", all);
}
} // namespace

TEST_CASE_FIXTURE(Pupil, "a level of the master road is lost, played again, and won with the medal") {
    open("masterNormal", {"10803011", true});
    wait(2);
    shoot("level_begin");
    pull(0.2);
    REQUIRE(awaits("btn_resultBg_right", 30));
    wait(2);
    shoot("level_lost");
    tap("btn_resultBg_right");
    playIdeal("10803011");
    takeMedal();
    REQUIRE(awaits("btn_resultBg_right", 30));
    wait(3);
    shoot("level_won");
    CHECK(starsOf(3, 11) == 3);
    CHECK(net<Net_master>().getLevelIsPerfect(3, 11));
    tap("btn_resultBg_right");
    wait(2);
    CHECK(textOf("fnt_titleMaster_stage_num") == "12");
}

TEST_CASE_FIXTURE(Pupil, "a menu or a dialog that is open when the level ends gives way to the medal") {
    open("masterNormal", {"10803011", true});
    // doctest runs the whole case anew for each subcase, so the menu and the friends are not open
    // together.
    playIdeal("10803011", [this] {
        SUBCASE("the menu") {
            tap("btn_menuGame_r");
        }
        SUBCASE("the friends") {
            openDialog("Dialog_friend", {"inGame"});
        }
    });
    takeMedal();
    CHECK(awaits("btn_resultBg_right", 30));
}

TEST_CASE_FIXTURE(Pupil, "the ideal shot is bought and passes the level; later it is shown above it") {
    open("masterNormal", {"10803011", true});
    tap("btn_menuGame_l");
    REQUIRE(awaits("btn_buyVideo_stage_buy"));
    wait(1);
    shoot("video_offer");
    tap("btn_buyVideo_stage_buy");
    wait(2);
    shoot("video_first");
    wait(3);
    shoot("video_second");
    REQUIRE(awaits("btn_resultBg_left", 60));
    wait(3);
    shoot("video_result");
    CHECK(starsOf(3, 11) == 3);
    // The film is paid for by now, so the same button leads to it without an offer.
    open("masterNormal", {"10803011", true});
    tap("btn_menuGame_l");
    wait(4);
    shoot("video_review");
    tap("btn_masterVideo_exit");
    wait(2);
    CHECK(!sees("btn_masterVideo_exit"));
    playIdeal("10803011");
    CHECK(awaits("btn_mastericonFX", 30));
}

TEST_CASE_FIXTURE(Pupil, "an ideal shot that was paid for as the game ended still passes the level") {
    open("masterNormal", {"10803011", true});
    tap("btn_menuGame_l");
    tap("btn_buyVideo_stage_buy");
    // The game ends when the server has heard of it, and before the phone has heard its answer.
    const auto isPaid = [this] { return kept().part("masterVideos")["10803011"].truth(); };
    // Steps of a millisecond, one second at most, so that no single frame covers both the server's
    // record and its answer.
    for (int i = 0; i < 1000 && !isPaid(); ++i) program->app.frame(0.001);
    REQUIRE(isPaid());
    open("masterNormal", {"10803011", true});
    tap("btn_menuGame_l");
    REQUIRE(awaits("btn_resultBg_left", 60));
    wait(3);
    CHECK(starsOf(3, 11) == 3);
}

TEST_CASE_FIXTURE(Pupil, "a film that is left before its end has opened the next level") {
    open("masterNormal", {"10803011", true});
    tap("btn_menuGame_l");
    tap("btn_buyVideo_stage_buy");
    wait(5);
    leaveFor("masterReady");
    wait(1);
    CHECK(net<Net_master>().getCurLevel() == 12);
}

TEST_CASE_FIXTURE(Pupil, "who goes on from a film isn't counted as leaving its level") {
    open("masterNormal", {"10801001", true});
    REQUIRE(awaits("btn_menuGame_l"));
    // Made after the level has come up, to keep its opening out of the list. The string is
    // compared whole, so an extra, missing or reordered event fails.
    Events events;
    tap("btn_menuGame_l");
    tap("btn_buyVideo_stage_buy");
    REQUIRE(awaits("btn_resultBg_left", 60));
    wait(3);
    tap("btn_resultBg_left");
    wait(2);
    CHECK(events.told == "1401 1415:10801001 1307 ");
}

TEST_CASE_FIXTURE(
    Pupil, "in the kick city a ball is kicked out of its rings; a score that the server refuses is sent "
           "again") {
    open("masterKBall", {"10806001", true});
    wait(2);
    shoot("kick_begin");
    playIdeal("10806001");
    shoot("kick_runs");
    REQUIRE(awaits("btn_frameIcon_confirm", 30));
    wait(1);
    shoot("kick_unsent");
    // Up to here the server knows of no level before 6-1 and refuses the score. Its record must be
    // filled before the confirming tap, which sends the score again.
    passAllBefore(*this, "10806001");
    tap("btn_frameIcon_confirm");
    takeMedal();
    REQUIRE(awaits("btn_resultBg_right", 30));
    wait(3);
    shoot("kick_won");
    CHECK(starsOf(6, 1) == 3);
}
