// Rooms that no road enters: each is opened by its key, used and left.
#include "journey.h"

namespace {
struct Visitor : Journey {
    Visitor() {
        server->settings.grown = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        wait(2);
    }
};
} // namespace

TEST_CASE("the coach shows a shot when he is asked, and lets any be skipped") {
    Visitor player;
    CHECK(leaveFor("guideMasterReady"));
    player.wait(4);
    player.shoot("older_guideMasterReady");
    player.tap("btn_guideMaster_start");
    REQUIRE(player.awaits("btn_menuGame_l"));
    player.wait(2);
    player.shoot("older_guideMasterGame_greeting");
    player.wait(12);
    player.shoot("older_guideMasterGame");
    player.tap("btn_menuGame_l");
    player.wait(5);
    player.shoot("older_guideMasterGame_shown");
    player.wait(30);
    for (int shot = 0; shot < 4; ++shot) {
        player.tap("btn_menuGame_r");
        player.wait(15);
    }
    player.shoot("older_guideMasterGame_title");
    CHECK(leaveFor("main"));
    player.wait(2);
}

TEST_CASE("the campaign's coach shows each shot before it is tried") {
    Visitor player;
    CHECK(leaveFor("guideFamousGame"));
    player.wait(25);
    player.shoot("older_guideFamousGame");
    CHECK(leaveFor("main"));
    player.wait(2);
}

TEST_CASE("the first match in the club is led by the coach, and gentle") {
    Visitor player;
    CHECK(leaveFor("guideClub"));
    player.wait(3);
    player.shoot("older_guideClub");
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("btn_menuGame_r", 40));
    player.wait(12);
    player.shoot("older_guideClubGame");
    CHECK(leaveFor("main"));
    player.wait(2);
}
