// Rooms that no road enters: each is opened by its key, used and left.
#include "game/older/cues.h"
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

TEST_CASE("the cabinet's older doors lead to today's cues") {
    Visitor player;
    for (const char* room : {"cueChange", "olderCue"}) {
        CAPTURE(room);
        CHECK(leaveFor(room));
        player.wait(4);
        player.shoot(std::string("older_") + room);
        player.tap("btn_titleGeneral_back");
        CHECK(player.awaits("btn_mainui_cue"));
        player.wait(2);
    }
    older::Cue cue = older::Net_cue::getCueByID(userInfo().getCurCue());
    CHECK(cue.ownState() == std::string("equiped"));
    CHECK(cue.total(older::Cue::Property::nScor) == cue.live()->totalPropertyCount(CueProperty::nPlus));
    CHECK(cue.total(older::Cue::Property::sFree) == 0);
    older::Cue plain(Config_newCue::getCueByID("10401002"));
    std::string levels;
    plain.evCueLvUped.add([&](int level) { levels += std::to_string(level) + " "; });
    CHECK(plain.addExp(1 << 28) > 0);
    CHECK(plain.checkIsMaxLv());
    CHECK(levels.starts_with("2 3 4 "));
}
