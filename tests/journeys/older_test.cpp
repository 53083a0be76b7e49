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

namespace {
// The cue at that place of the older shelf, in the light.
void chooseCue(Visitor& player, int place) {
    player.wait(1);
    const gameui::UIBase& shelf = *player.find("cont_cueList_slt_cueBox");
    player.tapAt(shelf.getNode()->localToScreen({150.0 * place - 80, 200}));
    player.wait(1.5);
}
} // namespace

TEST_CASE("the older door to the cues lets another be taken, and frames it by its quality") {
    Visitor player;
    CHECK(leaveFor("cueChange"));
    player.wait(4);
    CHECK_FALSE(player.sees("btn_cueList_game_equip"));
    const std::string before = userInfo().getCurCue();
    chooseCue(player, 2);
    player.shoot("older_cueChange");
    player.tap("btn_cueDescBtn_ingame");
    player.wait(1);
    CHECK(userInfo().getCurCue() != before);
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("the older cabinet has list, parts and tuning in one room") {
    Visitor player;
    const CuePtr cue = net<Net_newCue>().getCueByID("10401099");
    userInfo().set("currentCue", cue->id);
    net<Net_newCue>().reSortCueList();
    CHECK(leaveFor("olderCue"));
    player.wait(4);
    player.shoot("older_olderCue");
    for (int visit = 0; visit < 2; ++visit) { // the room is as good as new the second time
        player.tap("btn_cueDescBtn_develop");
        REQUIRE(player.awaits("btn_cueSystem_equip_change"));
        player.wait(3);
        player.shoot("older_olderCue_parts");
        player.tap("btn_cueDescBtn_debug");
        player.tap("btn_cueDebug_Slide_add");
        player.shoot("older_olderCue_tuning");
        player.tap("btn_titleGeneral_back");
        player.tap(visit == 0 ? "btn_frameIcon_exit" : "btn_frameIcon_confirm");
        REQUIRE(player.awaits("btn_cueSystem_equip_change"));
        player.wait(3);
        if (visit == 0) {
            player.tap("btn_cueDescBtn_4");
            player.wait(9);
            CHECK(cue->quality == 2);
            player.shoot("older_olderCue_advanced");
        } else {
            player.tap("btn_cueDescBtn_3");
            player.wait(5);
            player.shoot("older_olderCue_whole");
        }
        player.tap("btn_titleGeneral_back"); // from the whole cue to its parts
        player.wait(4);
        player.tap("btn_titleGeneral_back");
        player.wait(4);
        CHECK_FALSE(player.sees("btn_cueSystem_equip_change"));
    }
    for (int place = 2; place < 20 && !player.sees("btn_cueProperty_notice"); ++place) chooseCue(player, place);
    REQUIRE(player.sees("btn_cueProperty_notice")); // one that can't be bought
    const Point notice = Journey::middle(*player.find("btn_cueProperty_notice"));
    player.touch(SDL_FINGERDOWN, notice);
    player.wait(0.5);
    player.shoot("older_olderCue_limited");
    player.touch(SDL_FINGERUP, notice);
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("the older names of cues tell today's") {
    Visitor player;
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
