// The first lessons on cues: hold to level up, fit a part, and the host fits the others.
#include "game/frame/by_key.h"
#include "game/general/config_guide.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

TEST_CASE("a new player is led through the cue screens, also when the server forgets to answer well") {
    Journey player;
    player.arrive();
    const char* room = "cueList";
    // Makes three runs: one where all goes well, and two with refused marks, in the newer and in
    // the older cabinet.
    SUBCASE("all goes well") {}
    SUBCASE("no mark is taken") {
        // The server won't note that a lesson is finished; the lessons still have to lead on to
        // the next one.
        player.server->scripted["guide.finishGameGuide"] = Value::of({{"err", 21003}});
        SUBCASE("") {}
        SUBCASE("in the older cabinet") {
            room = "olderCue";
        }
    }
    const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
    leaveFor(room);
    player.wait(2);
    player.shoot("lesson_level");
    MESSAGE("pieces " << userInfo().getCurNumByType("piece") << " need " << cue->needExp());
    player.touch(SDL_FINGERDOWN, Journey::middle(*player.find("btn_cueDescBtn_LevelUp")));
    // Holds the button for up to 20 seconds and lets go as soon as the level changes. The check
    // for exactly 2 also shows that the hold didn't run on.
    for (int i = 0; i < 200 && cue->lv == 1; ++i) player.watch(0.1);
    player.touch(SDL_FINGERUP, Journey::middle(*player.find("btn_cueDescBtn_LevelUp")));
    REQUIRE(cue->lv == 2);
    player.wait(2);
    player.shoot("lesson_levelled");
    player.wait(15);
    player.tap("btn_cueDescBtn_develop");
    REQUIRE(player.awaits("btn_cueSystem_equip_change"));
    player.wait(4);
    player.shoot("lesson_refit");
    player.wait(12);
    player.shoot("lesson_pages");
    // The number of pages is left open, but bounded, so a page that never ends can't hang the
    // test.
    for (int i = 0; i < 12 && player.sees("btn_systemGuide_next"); ++i) player.tap("btn_systemGuide_next");
    if (player.sees("btn_systemGuide_close")) player.tap("btn_systemGuide_close");
    player.wait(1);
    player.shoot("lesson_change");
    player.tap("btn_cueSystem_equip_change");
    player.wait(1);
    // The newer cabinet opens a list from which a part is picked and confirmed.
    if (player.sees("ver_cueBag_in")) {
        player.tapAt({10, 10}); // beside it, by accident
        player.wait(1);
        player.tap("btn_cueSystem_equip_change");
        player.wait(1);
        const Point list = Journey::middle(*player.find("ver_cueBag_in"), -0.3);
        player.tapAt({list.x, list.y - 150});
        player.tap("btn_cueBag_confim");
    } else { // the older cabinet offers one part
        player.tap("btn_equipDesc_confirm");
    }
    std::string said;
    // Listens for 50 seconds. The same words may be added many times over, which doesn't matter,
    // as they are only searched for.
    for (int i = 0; i < 100; ++i) {
        player.watch(0.5); // `wait` passes over her words where the line is slow
        if (i == 19) player.shoot("lesson_fitting");
        if (player.sees("txt_talkEnemy_content")) said += player.textOf("txt_talkEnemy_content");
    }
    const std::string& praise = Config_guide::getGuideData("17107010")["basicData"]["tips"][1].text();
    // The praise has to be heard in the older cabinet and must not be heard in the newer one; both
    // sides of the comparison are truth values.
    CHECK((said.find(format(praise, {})) != said.npos) == (room == std::string("olderCue")));
    player.shoot("lesson_done");
    // The player fitted one part, so the other places must have been filled by the host.
    for (int part = 1; part <= 6; ++part) CHECK(cue->getEquipByPos(part));
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_cueList_game_equip"));
}

TEST_CASE("the hand that leads to the refit stays there, also when another cue was looked at") {
    Journey player;
    player.arrive();
    userInfo().setFinishGuides("17107001");
    // Set in the game's memory alone, so that the cue tapped below counts as the player's own.
    net<Net_newCue>().getCueByID("10401001")->isOwned = true;
    leaveFor("cueList");
    player.wait(2);
    // The hand is a child of this node, so a node without children means that nothing is pointed
    // at.
    const auto points = [&] {
        return !player.find("cont_cueDescBtn_develop_act_cue_advanceFX")->getNode()->children().empty();
    };
    CHECK(points());
    player.tapAt(player.find("cont_cueList_slt_cueBox")->getNode()->localToScreen({220, 200}));
    player.wait(1);
    CHECK(points());
}

TEST_CASE("the hand that teaches to level a cue never points at the button that buys one") {
    Journey player;
    player.arrive();
    leaveFor("cueList");
    player.wait(2);
    const auto points = [&] {
        return !player.find("cont_cueDescBtn_develop_act_cue_lvUpFX")->getNode()->children().empty();
    };
    CHECK(points());
    player.tapAt(player.find("cont_cueList_slt_cueBox")->getNode()->localToScreen({220, 200}));
    player.wait(1);
    // Makes sure that the tapped cue really has no level button; otherwise the check after it
    // would prove nothing.
    REQUIRE(!player.sees("btn_cueDescBtn_LevelUp"));
    CHECK(!points());
}
