// The master road as a newcomer walks it: the first city with its guides, an exam, and the ring.
#include "game/session/net_master.h"
#include "game/session/user_info.h"
#include "tests/journeys/events.h"
#include "tests/journeys/pupil.h"

namespace {
struct Walker : Pupil {
    // Wins the level that is open, and goes on from its result; with or without a medal on the way.
    void win(const std::string& levelId) {
        playIdeal(levelId);
        for (int t = 0; t < 60 && !sees("btn_resultBg_right"); ++t) {
            wait(0.5);
            if (sees("btn_mastericonFX")) takeMedal();
        }
        REQUIRE(sees("btn_resultBg_right"));
        wait(2);
        tap("btn_resultBg_right");
        wait(1);
    }
};
} // namespace

TEST_CASE_FIXTURE(Walker, "the first levels lead a newcomer by the hand") {
    Events events;
    arrive();
    leaveFor("masterReady");
    wait(1);
    shoot("first_road");
    wait(4);
    tap("btn_readyStart_start");
    REQUIRE(awaits("cut_powerBar_cue", 20));
    wait(1);
    shoot("first_level1");
    win("10801001");
    shoot("first_level2");
    win("10801002");
    wait(1);
    shoot("first_level3");
    tap("btn_menuGame_l");
    wait(1.5);
    shoot("first_offer");
    tap("btn_buyVideo_stage_buy");
    REQUIRE(awaits("btn_resultBg_right", 60));
    shoot("first_seen");
    wait(2);
    tap("btn_resultBg_right");
    wait(2);
    shoot("first_level4");
    wait(5);
    shoot("first_lesson");
    CHECK(net<Net_master>().getCurLevel() == 4);
    // Each step is counted: levels entered, won with their medals and left for the next one, and the film.
    CHECK(events.told ==
          "1002 1001 1006 1007 1101 1301 1307 1401 1415:10801001 1416:10801001 1406 1402 1415:10801002 "
          "1416:10801002 1407 1403 1409 1410 1403 1415:10801003 ");
}

TEST_CASE_FIXTURE(
    Pupil, "the medal that was missing brings the city's ring, over a line that breaks at each request") {
    open("main");
    const Value all = kept().part("master")["masterLevelProgress"];
    for (int level = 2; level <= 15; ++level) all[1][level].set("perfect", true);
    all[1][1].set("perfect", false);
    net<Net_master>().updateMasterData(nullptr);
    wait(1);
    loadAhead();
    leaveThroughLoading("masterNormal", {"10801001"});
    playIdeal("10801001");
    network->cut(); // while the level is told
    takeMedal();
    REQUIRE(awaits("btn_resultBg_left", 20));
    CHECK(net<Net_master>().getRingState(1) == 0);
    net<Net_master>().setSelectedCity(1);
    tap("btn_resultBg_left");
    wait(1);
    network->cut(); // while the ring is
    REQUIRE(awaits("btn_ring_contiune", 20));
    film("ring_medal", 20, 0.05);
    shoot("ring_medal");
    tap("btn_ring_contiune");
    film("ring_won", 40, 0.05);
    shoot("ring_won");
    tap("btn_ring");
    film("ring_flies", 8, 0.05);
    shoot("ring_flies");
    film("ring_worn", 40, 0.05);
    shoot("ring_worn");
    CHECK(net<Net_master>().getRingState(1) == 1);
    CHECK(userInfo().getCurRing() == "12501001");
}

TEST_CASE_FIXTURE(Pupil, "who has just come to a new city can still go back to an older one") {
    open("main");
    const Value all = kept().part("master")["masterLevelProgress"];
    all.set(3, Value::of());
    net<Net_master>().updateMasterData(nullptr);
    wait(1);
    leaveFor("masterReady");
    wait(15); // the words that lead to the new city
    REQUIRE(net<Net_master>().getCurCity() == 3);
    REQUIRE(net<Net_master>().getCurLevel() == 1);
    REQUIRE(net<Net_master>().getSelectedCity() == 3);
    net<Net_master>().setSelectedCity(1);
    leaveFor("masterReady");
    wait(5);
    CHECK(net<Net_master>().getSelectedCity() == 1);
    CHECK_FALSE(sees("spi_gameGuide_npc")); // the host has said it all
}
