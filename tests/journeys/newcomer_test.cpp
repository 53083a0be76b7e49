/*
 * Plays the opening of the game as a newcomer meets it: guest login, loading, the question for a
 * name, the first cue and voice, and the lesson that ends in the first match. Cases tap and type
 * on the screen, then look at what the phone believes, userInfo(), and what the server has stored,
 * kept(). They steer the server by writing into that record or by scripted answers, and a start()
 * afterwards makes the game load the changed state.
 */
#include "framework/gameui/plain_widgets.h"
#include "game/general/config_talk.h"
#include "game/general/message_dialogs.h"
#include "game/session/net_profile.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

TEST_CASE("a new guest finds a name through a lost connection, and is known the next time") {
    Journey player;
    // Otto belongs to somebody else before the newcomer arrives, so the second try below is well
    // formed and refused all the same.
    const Player& other = player.server->players.create(false);
    player.server->players.setName(other, "nickname", "Otto");

    player.shoot("launcher_first");
    player.tap("btn_luncherNotice_confirm");
    REQUIRE(player.awaits("btn_launcher_login_GUEST"));
    player.wait(0.5);
    player.shoot("launcher_login");
    player.tap("btn_launcher_login_GUEST");
    REQUIRE(player.awaits("btn_luncher_startGame"));
    player.wait(0.5);
    player.shoot("launcher_start");
    player.tap("btn_luncher_startGame");
    REQUIRE_MESSAGE(player.awaits("nbar_loading"), player.names());
    player.shoot("loading");

    REQUIRE(player.awaits("btn_createName_start"));
    player.wait(1);
    player.shoot("naming");
    player.type("nod_createName_name", "Ot,to");
    player.tap("btn_createName_start");
    player.wait(1);
    CHECK(player.sees("txt_createName_desc_1"));
    CHECK(userInfo().getNickname().empty());

    player.type("nod_createName_name", "Otto");
    CHECK(!player.sees("txt_createName_desc_1")); // what was wrong is mended
    player.tap("btn_createName_start");
    player.wait(1);
    CHECK(player.sees("txt_createName_desc_1"));
    CHECK(userInfo().getNickname().empty());
    player.shoot("naming_taken");

    // The name is on its way when the line breaks.
    player.type("nod_createName_name", "Ottilie "); // as keyboards finish a suggested word
    player.tap("btn_createName_start");
    // No wait between the tap and the cut, or the answer would be in already and the lost
    // connection would test nothing.
    player.network->cut();
    player.leaveLesson();
    // Two things in one check: the name got through in spite of the cut, and the space at its end
    // was taken off.
    CHECK(userInfo().getNickname() == "Ottilie");
    player.wait(1.5);
    player.shoot("arrived");

    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue"));
    CHECK(userInfo().getNickname() == "Ottilie");
}

TEST_CASE("what opens while the host comes in lies over the field for the name") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    const auto asks = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301007"));
    player.wait(1);
    // The place is worked out beforehand and tapped blindly, so the same tap first lands on the
    // dialog and later, when that is closed, on the field.
    const Point field = player.find("nod_createName_name")->getNode()->localToScreen({100, 20});
    const auto writes = [&] {
        player.tapAt(field);
        return SDL_IsTextInputActive() == SDL_TRUE;
    };
    CHECK(!writes());
    player.tap("btn_frameIcon_confirm");
    player.wait(1);
    CHECK(writes());
}

TEST_CASE("whatever fails in the first loading ends in a message or in the game, never in silence") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    // goesOn tells whether loading may do without this answer. With vip.initVipInfo the name must
    // not come up and exactly one question, LOADING_FAILED, must have been asked; with
    // user.isInnerUser the name comes up and nothing is asked.
    struct Case {
        const char* cmd;
        bool goesOn;
    };
    const Case cases[] = {
        {"newGames.getAllGameUnitState", true},
        {"vip.initVipInfo", false},
        {"user.getInfo", false},
        {"cue.getOwnedCues", false},
        {"equip.getOwnedEquips", false},
        {"master.getLevelProgress", true},
        {"master.getOwnedMasterVideo", false},
        {"famous.getLevelProgress", false},
        {"ladder.getLadderInfo", false},
        {"friend.getList", false},
        {"friend.getApplyList", false},
        {"props.getPropsBackPack", false},
        {"user.isInnerUser", true},
        {"play.getIsGamingStatus", true},
    };
    for (const Case& one : cases) {
        CAPTURE(one.cmd);
        // Assigning the whole map drops the failure of the case before, so just one command fails
        // at a time.
        player.server->scripted = {{one.cmd, Value::of({{"err", 9999}})}};
        player.phone.asked.clear();
        player.start();
        player.enter();
        CHECK(player.awaits("btn_createName_start", 3) == one.goesOn);
        REQUIRE(player.phone.asked.size() == (one.goesOn ? 0 : 1));
        if (!one.goesOn) CHECK(player.wasAsked("${LOADING_FAILED}"));
    }
}

TEST_CASE("a running match that the game can't go back to is left for the lobby; one of an unknown kind is nothing") {
    Journey player;
    // Scripts a running match of the given kind and comes in anew. The id stays 1 in both calls,
    // so the kind alone makes the difference: grand ends in the lobby, though the player has no
    // name yet, and somethingNew goes the way of a player without a match.
    const auto arrives = [&](const char* type, const char* where) {
        player.server->scripted["play.getIsGamingStatus"] =
            Value::of({{"data", Value::of({{"isGaming", true}, {"pvpType", type}, {"pvpTypeId", "1"}})}});
        player.start();
        player.enter();
        return player.awaits(where, 5);
    };
    CHECK(arrives("grand", "btn_mainui_cue"));
    CHECK(arrives("somethingNew", "btn_createName_start"));
}

TEST_CASE("who was asked for a name already gets the first cue, and goes on") {
    Journey player;
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    // The mark is put straight into the server's record, and the game must start again to read it;
    // then the question for a name is passed over.
    player.kept().info()["guide"].set("17097001", true);
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_create_cue_confirm"));
    player.wait(1);
    const auto shown = [&] {
        player.wait(1);
        return player.textOf("txt_create_cue_property_name");
    };
    const std::string first = shown();
    player.shoot("first_cue");
    player.tap("btn_create_arrow_cue_r");
    const std::string second = shown();
    player.shoot("second_cue");
    CHECK(second != first);
    player.tap("btn_create_arrow_cue_l"), player.tap("btn_create_arrow_cue_l"); // round the end
    // From the second, one step back is the first and another the last; that differs from the
    // second, so there must be at least three cues.
    CHECK(shown() != second);
    player.shoot("last_cue");
    const Point cue = player.find("slide_create_slt_cue")->getNode()->localToScreen({0, 0});
    const auto stroke = [&] {
        player.touch(SDL_FINGERDOWN, cue);
        player.touch(SDL_FINGERUP, {cue.x - 100, cue.y});
    };
    // One step on from the last cue is the first. If both strokes counted, the second would be
    // showing.
    stroke();
    stroke(); // while the first one still moves the dots
    CHECK(shown() == first);

    // Nearer, to its parts, and back.
    player.tap("btn_creat_cue_firm_desc");
    player.wait(1);
    player.shoot("maker");
    player.tap("btn_pop_main_close");
    player.wait(1);
    player.tap("swh_creat_cueProperty");
    player.tap("btn_create_talk");
    player.wait(1);
    player.shoot("host_talks");
    player.tap("btn_create_equip_detail");
    player.wait(0.6);
    player.shoot("to_parts");
    REQUIRE(player.awaits("btn_create_last", 3));
    player.wait(1);
    player.shoot("parts");
    const gameui::UIBase& parts = *player.find("hor_create_slt_equip_btn");
    // Six buttons share the row, and the distance from its centre is given as a part of its width:
    // position 3 gives -0.5 / 6, just left of the centre, and position 6 gives 2.5 / 6, near the
    // right end.
    const auto choose = [&](int position) { player.tapAt(player.middle(parts, (position - 3.5) / 6)); };
    choose(3);
    player.wait(2);
    player.shoot("part_joint");
    choose(6);
    player.wait(0.2);
    choose(5); // before it has arrived
    player.wait(4);
    player.shoot("part_ferrule");
    player.tap("btn_create_last");
    REQUIRE(player.awaits("btn_create_equip_detail", 4));

    player.tap("btn_create_arrow_cue_r"); // to look at another one changes nothing
    player.tap("btn_create_cue_confirm");
    CHECK(player.awaits("nod_guide_finger"));
    CHECK(userInfo().getCurCue() == "10401099");
}

namespace {
// Two more voices to begin with, as their author would write them.
struct Voices {
    // Config tables are shared by the whole run, and this handle reaches the table itself; what is
    // added here would be met by later cases if the destructor didn't take it out.
    const Value& table = GameConfig::readData("global.idIndex.initialTalkPack");
    // Initialised before the constructor's body runs, so it counts the rows without the two new
    // ones.
    const int before = table.size();

    Voices() {
        for (const char* id : {"14103001", "14104001"}) table.add(Value::list({id}));
    }
    ~Voices() {
        // Places count from 1, so size() is the last one. Taking rows away from the end never
        // leaves a gap before a row that is still there.
        for (int place = table.size(); place > before; --place) table.set(place, {});
    }
};
} // namespace

TEST_CASE("where several voices are offered, a new player listens to their cities and takes one") {
    Journey player;
    const Voices voices;
    const auto askFor = [&](const char* pack) {
        // Begins as a text, so that no answer at all counts as a refusal; only an answer without
        // an error empties it.
        Value refused = "no answer";
        net<Net_profile>().setInitialTalkPack(pack,
                                              [&](const Value& error, const Value&) { refused = error; });
        player.wait(1);
        return refused.isNothing();
    };
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    CHECK_FALSE(askFor("10201001")); // one that is sold
    player.kept().info()["talkPacks"].set(1, "10201001");
    CHECK_FALSE(askFor("14103001")); // nor in place of one that was bought
    player.kept().info()["talkPacks"].set(1, "10299001");
    player.kept().info()["guide"].set("17097001", true);
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_create_cue_confirm"));
    player.wait(1);
    player.shoot("city_first");
    const auto shown = [&] { return player.textOf("txt_create_talkPack_desc"); };
    const auto descOf = [&](int place) {
        const std::string& id = voices.table[place][1].text();
        return textkeys::replace(Config_talk::getTalkPackData(id)["basicData"]["desc"].text());
    };
    CHECK(shown() == descOf(1));
    const Point city = player.middle(*player.find("cut_create_slt_city"));
    // Ten small steps, for -130 each of -13, and then a rest, so the finger has no speed left when
    // it lifts.
    const auto push = [&](double way) {
        player.touch(SDL_FINGERDOWN, city);
        for (int i = 1; i <= 10; ++i) player.touch(SDL_FINGERMOTION, {city.x + way * i / 10, city.y});
        player.wait(0.3);
        player.touch(SDL_FINGERUP, {city.x + way, city.y});
        player.wait(2);
    };
    push(-130);
    CHECK(shown() == descOf(2));
    player.shoot("city_second");
    push(-130);
    player.tap("btn_create_talk");
    player.wait(1);
    player.shoot("city_talks");
    player.tap("btn_create_equip_detail");
    REQUIRE(player.awaits("btn_create_last", 3));
    player.wait(1);
    player.shoot("city_parts");
    player.tap("btn_create_last");
    REQUIRE(player.awaits("btn_create_equip_detail", 4));
    player.tap("btn_create_cue_confirm");
    CHECK(player.awaits("nod_guide_finger"));
    // Server and phone must both hold exactly one pack: the chosen one takes the place of the
    // first instead of joining it.
    const auto owns = [&](const char* pack) {
        const Value packs = player.kept().info()["talkPacks"];
        return packs.size() == 1 && packs[1].text() == pack && userInfo().get("talkPacks").size() == 1 &&
               userInfo().checkHavedTalkPack(pack);
    };
    CHECK(owns("14104001"));
    CHECK(askFor("14104001"));       // an answer that was lost
    CHECK_FALSE(askFor("14103001")); // once
    CHECK(owns("14104001"));

    player.start(); // the game has ended in the first lesson
    player.enter();
    REQUIRE(player.awaits("btn_create_cue_confirm"));
    // The voice was settled before the restart, so only the cue is asked for again, and the pack
    // must outlast the second confirmation.
    CHECK_FALSE(player.sees("cut_create_slt_city"));
    player.tap("btn_create_talk");
    player.tap("btn_create_cue_confirm");
    CHECK(player.awaits("nod_guide_finger"));
    CHECK(owns("14104001"));
}

TEST_CASE("the first shot: aim, pull, and the ball falls") {
    Journey player;
    player.enter();
    player.tap("btn_createName_start");
    REQUIRE(player.awaits("nod_guide_finger"));
    player.wait(1);
    player.shoot("first_shot_aim");
    // The yellow ball, as seen from the cue ball: a tap there aims at it.
    const Point ball = player.find("nod_guide_finger")->getNode()->localToScreen({0, 0});
    player.tapAt(ball);
    player.wait(0.8);
    player.shoot("first_shot_pull"); // a hand shows how
    player.wait(0.7);
    const Point top = player.middle(*player.find("cut_powerBar_cue"));
    player.tapAt(top); // no pull, no shot
    player.wait(1);
    REQUIRE(player.sees("s9_guide_text_bg_2"));
    player.touch(SDL_FINGERDOWN, top);
    // Ten steps of 12 make a pull of 120, and the finger lifts at that same depth.
    for (int i = 1; i <= 10; ++i) player.touch(SDL_FINGERMOTION, {top.x, top.y + 12 * i});
    player.touch(SDL_FINGERUP, {top.x, top.y + 120});
    player.wait(1.2);
    player.shoot("first_shot_runs");
    REQUIRE(player.awaits("btn_frameTreasure", 20));
    player.wait(2);
    player.shoot("first_shot_reward");
    // The gems must come to the same number on the phone and in the server's record.
    CHECK(userInfo().getCurNumByType("gem") ==
          player.kept().info()["gem"].number());
    player.tap("btn_frameTreasure");
    REQUIRE(player.awaits("btn_grandData", 20)); // the first match
    player.wait(10);
    player.shoot("first_match");
    CHECK(userInfo().getIsGuideEnd("17098003"));
}
