// The strongroom: what a chest costs and brings, keys, tickets, midnight and lost lines.
#include "engine/core/app.h"
#include "game/frame/by_key.h"
#include "game/rules/chest.h"
#include "game/session/net_props.h"
#include "game/session/user_info.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"

#include <cmath>

namespace {
// A player standing in the strongroom, reached from the lobby by its button. The chests' record on
// the server counts the keys under points.
struct Opener : Journey {
    Opener() {
        open("main");
        wait(3);
        tap("btn_mainui_chestBox");
        REQUIRE(awaits("btn_chestBox_rule"));
        wait(1);
    }
    int keys() { return kept().part("chests")["points"].whole(); }
    // In the stall of that chest, 1 to 3.
    void tapStall(int chest, bool withTicket = false) {
        // A stall has two places to tap: one opens the chest with a ticket, the other for free or
        // for gems.
        const Point at = withTicket ? Point{236, 92} : Point{144, 381};
        constexpr const char* stalls[] = {"cont_chestBox_unit_chestBox_Copper",
                                          "cont_chestBox_unit_chestBox_Silver",
                                          "cont_chestBox_unit_chestBox_Gold"};
        tapIn(stalls[chest - 1], at);
    }
    void takeAll() {
        REQUIRE(awaits("btn_chestBoxReward_confirm", 15));
        tap("btn_chestBoxReward_confirm");
        wait(1.5);
    }
    // Compares the purse and the total number of props with the server's; the difference of the
    // two totals has to be zero.
    void compare() {
        checkPurse();
        int count = 0;
        for (const Value& one : kept().part("props").table()->list()) count += one["num"].whole();
        for (const PropPtr& prop : net<Net_props>().getPropsList()) count -= prop->num;
        CHECK(count == 0);
    }
};
} // namespace

TEST_CASE("chests: free, paid, by ticket, and the one that ten keys open") {
    Opener player;
    player.shoot("chests");
    for (int chest = 1; chest <= 3; ++chest) {
        const double gems = userInfo().getCurNumByType("gem");
        player.tapStall(chest);
        player.tapStall(chest); // a second tap pays nothing
        // Only the third chest has its show photographed, in sixteen pictures 0.15 seconds apart.
        for (int i = 0; chest == 3 && i < 16; ++i)
            player.wait(0.15), player.shoot("chest_" + std::to_string(i));
        player.takeAll();
        CHECK(userInfo().getCurNumByType("gem") >= gems); // the first is free
        player.compare();
    }
    // The chests bring 1, 2 and 3 keys, so 6 together. Had one of the second taps counted, there
    // would be more.
    CHECK(player.keys() == 6);
    player.shoot("chests_paid");

    const std::string shown = player.textOf("fnt_titleGeneral_gem_num");
    const double gems = userInfo().getCurNumByType("gem");
    player.tapStall(3);
    player.wait(0.5);
    // The session has already paid, as the next check shows, but the number at the top keeps the
    // old sum until the reward is taken.
    CHECK(player.textOf("fnt_titleGeneral_gem_num") == shown); // until it is open
    CHECK(userInfo().getCurNumByType("gem") == player.kept().info()["gem"].number());
    player.takeAll();
    CHECK(player.textOf("fnt_titleGeneral_gem_num") != shown);
    CHECK(userInfo().getCurNumByType("gem") < gems);
    CHECK(player.keys() == 9);
}

TEST_CASE("a chest that is refused, cut or left behind is paid and booked once, and ten keys open one more") {
    Opener player;
    // Marks the free first opening of each chest as used, on the server and in the game alike.
    // With only one side changed they would disagree about the price.
    for (int chest = 1; chest <= 3; ++chest)
        player.kept().info()["isFirstOpenRewardBox"].set(chest, true),
            userInfo().setIsFirstOpenChestBox(chest, true);
    const double gems = userInfo().getCurNumByType("gem");
    player.server->scripted = {{"reward.openRewardBox", Value::of({{"err", errors::tooFewPieces}})}};
    player.tapStall(3);
    player.wait(4);
    CHECK(userInfo().getCurNumByType("gem") == gems);
    player.server->scripted = {};
    player.tapStall(3);
    player.wait(0.015);
    player.network->cut();
    player.takeAll();
    player.compare();
    // The refused opening brought no keys and the cut one brought its three only once.
    CHECK(player.keys() == 3);

    player.tapStall(1, true); // with a ticket
    player.takeAll();
    CHECK(net<Net_props>().getPropsCount("bronzeLottery") == 3);
    CHECK(player.keys() == 4);

    player.tapStall(3);
    player.wait(0.3);
    // The chest is paid and booked although nobody sees it open: its keys make 4 into 7, and the
    // lobby shows the purse as it now is.
    leaveFor("main"); // in the middle of the show
    player.wait(2);
    player.compare();
    CHECK(player.textOf("fnt_titleGeneral_gem_num") == format("%'d", {userInfo().getCurNumByType("gem")}));
    CHECK(player.keys() == 7);

    // The gems are added on both sides, or the comparison of the purses further down would fail.
    give(player.kept(), {"gem", "", "", 1000, true});
    userInfo().testAddCurrency("gem", 1000);
    player.tap("btn_mainui_chestBox");
    player.wait(2);
    player.tapStall(3);
    // Three keys make 7 into 10, which open one more chest at once and are used up by it. There
    // are thus two rewards to take, and no key is left.
    player.takeAll(); // ten keys
    player.takeAll(); // and what they open
    CHECK(player.keys() == 0);
    player.compare();

    App& life = player.program->app;
    life.setWallTime(life.wallTime() + 86400 - std::fmod(life.wallTime(), 86400) - 3);
    player.wait(8);
    player.shoot("chests_midnight");
    CHECK(player.sees("btn_chestBox_rule"));
}
