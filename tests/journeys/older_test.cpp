// Rooms that no road enters: each is opened by its key, used and left.
#include "engine/core/number.h"
#include "game/base/net_manager.h"
#include "game/general/message_dialogs.h"
#include "game/older/cues.h"
#include "game/older/famous_model.h"
#include "game/session/config_reward.h"
#include "server/game/campaign.h"
#include "tests/journeys/events.h"
#include "tests/journeys/striker.h"

namespace {
struct Visitor : Striker {
    Visitor() { come(); }
};
} // namespace

TEST_CASE("the coach shows a shot when he is asked, and can be skipped at any moment") {
    Visitor player;
    Events events;
    // The marks are held twice, by the server and by the phone. Both are cleared, for with either
    // left true the two would disagree on whether the prize is still due.
    for (const Value& marks : {player.kept().info()["guide"], userInfo().get("guide")})
        marks.set("17098001", false); // the first shot has never paid
    const double chips = player.kept().info()["chip"].number();
    CHECK(leaveFor("guideMasterReady"));
    player.wait(4);
    player.shoot("older_guideMasterReady");
    player.tap("btn_titleGeneral_back"); // nothing but the start button
    player.tap("btn_guideMaster_start");
    REQUIRE(player.awaits("btn_menuGame_l"));
    player.wait(2);
    player.shoot("older_guideMasterGame_greeting");
    player.tap("btn_menuGame_r"); // in the middle of a word
    REQUIRE(player.awaits("btn_frameTreasure"));
    player.wait(3);
    player.tap("btn_frameTreasure");
    player.wait(2);
    CHECK_FALSE(player.sees("btn_frameTreasure"));
    // Skipping in the middle of a word still pays, and exactly once: 200 chips on top of what the
    // server had before.
    CHECK(player.kept().info()["chip"].number() == chips + 200);
    player.wait(10);
    player.shoot("older_guideMasterGame");
    player.tap("btn_menuGame_l");
    player.wait(14);
    player.shoot("older_guideMasterGame_shown");
    player.tap("btn_menuGame_r"); // while he shows the spin
    player.wait(6);
    player.shoot("older_guideMasterGame_third");
    player.tap("btn_menuGame_r");
    player.wait(12);
    // Ids in the order they were told, a blank after each. The whole string is compared, so a step
    // told twice or out of turn fails as well as a missing one.
    CHECK(events.told == "1201 1202 1204 1206 ");
    player.pull(0.7); // too weak
    player.wait(4);
    player.shoot("older_guideMasterGame_weak");
    // In 0xffc0 the six lowest bits are clear. The weak pull must leave it so; after the good one
    // 0xfffe has only bit 0 clear, which means that one stroke has set the five others.
    CHECK(player.table().getMapFlag() == 0xffc0);
    player.pull(1.1);
    player.wait(5);
    CHECK(player.table().getMapFlag() == 0xfffe); // one stroke clears the table
    player.wait(8);
    player.shoot("older_guideMasterGame_title");
    player.tapAt({10, 300}); // beside the card
    CHECK(player.awaits("btn_mainui_cue"));
    CHECK(events.told == "1201 1202 1204 1206 1207 1301 ");
}

TEST_CASE("a coach who is skipped leaves the table alone while the player looks at the prize") {
    Visitor player;
    for (const Value& marks : {player.kept().info()["guide"], userInfo().get("guide")})
        marks.set("17098002", false); // the second shot has never paid
    CHECK(leaveFor("guideMasterGame"));
    REQUIRE(player.awaits("btn_menuGame_l"));
    player.wait(2);
    player.tap("btn_menuGame_r");
    player.wait(10);
    player.tap("btn_menuGame_l");
    REQUIRE(player.awaits("cont_guideFinger", 20));
    player.tapAt(player.middle(*player.find("btn_menuGame_r"))); // while his hand goes to the spin
    // Long enough for the coach to have gone on with his showing, had the skip not stopped him
    // behind the prize.
    player.wait(14);
    player.shoot("older_guideMasterGame_prize");
    player.tap("btn_frameTreasure");
    player.wait(2);
    CHECK_FALSE(player.sees("btn_frameTreasure"));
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
    const double chips = player.kept().info()["chip"].number();
    CHECK(leaveFor("guideClub"));
    player.wait(3);
    player.shoot("older_guideClub");
    player.tap("btn_titleGeneral_back"); // no way but the start
    player.tap("btn_readyStart_info");
    player.wait(1);
    CHECK_FALSE(player.sees("btn_pop_main_close"));
    // A dialog opened by code is one that the coach didn't bring. His hold on the taps must let
    // its close button through, or the player would be stuck behind it.
    openDialog<Dialog_rule>("?");
    player.tap("btn_pop_main_close"); // what comes from outside can be answered
    player.wait(1);
    CHECK_FALSE(player.sees("btn_pop_main_close"));
    player.tap("btn_readyStart_start");
    REQUIRE(player.awaits("btn_menuGame_r", 40));
    player.wait(12);
    player.shoot("older_guideClubGame");
    CHECK(player.textOf("txt_titleEnemy_name") == format("${THE_COACH}", {}));
    REQUIRE(player.playToTheEnd());
    player.wait(6);
    player.shoot("older_guideClubGame_result");
    player.tap("btn_resultBg_left");
    CHECK(player.awaits("btn_mainui_cue"));
    player.checkPurse();
    // Not less, rather than equal: the match may be won or lost, and even a lost one mustn't cost
    // anything.
    CHECK(player.kept().info()["chip"].number() >= chips); // he asks for no stake
}

namespace {
// The cue at that place of the older shelf, in the light.
void chooseCue(Visitor& player, int place) {
    player.wait(1);
    const gameui::UIBase& shelf = *player.find("cont_cueList_slt_cueBox");
    // Cues stand 150 apart on the shelf, and 80 back from the right edge of a place is about its
    // middle: place 2 is tapped at 220, place 5 at 670. Going through localToScreen keeps this
    // right when the shelf has been moved.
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
    CHECK(net<Net_newCue>().getCueListData()[0]->id ==
          userInfo().getCurCue()); // which the next visit begins with
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("the older cabinet has list, parts and tuning in one room") {
    Visitor player;
    const CuePtr cue = net<Net_newCue>().getCueByID("10401099");
    // The cabinet begins with the first cue of the list. Changing the id alone wouldn't move this
    // one there, so the list is sorted again before the room is entered.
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
        CHECK(player.textOf("txt_cueSystem_equip_desc").ends_with(" +5\n")); // in place of what is said of it
        player.tap("btn_cueDescBtn_debug");
        player.tap("btn_cueDebug_Slide_add");
        player.shoot("older_olderCue_tuning");
        player.tap("btn_titleGeneral_back");
        // Going back after a change to the tuning asks first. The first visit answers with exit,
        // the second with confirm, and both must lead to the parts.
        player.tap(visit == 0 ? "btn_frameIcon_exit" : "btn_frameIcon_confirm");
        REQUIRE(player.awaits("btn_cueSystem_equip_change"));
        player.wait(3);
        // The visits try different buttons: 4 raises the cue's quality to 2, and 3 is left for the
        // second visit, when the cue has been raised already.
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
    // Looks before it chooses, so the search stops with the wanted cue still in front. Which place
    // that is depends on the shelf's order; the REQUIRE below catches a search that found none.
    for (int place = 2; place < 20 && !player.sees("btn_cueProperty_notice"); ++place)
        chooseCue(player, place);
    REQUIRE(player.sees("btn_cueProperty_notice")); // one that can't be bought
    const Point notice = Journey::middle(*player.find("btn_cueProperty_notice"));
    player.touch(SDL_FINGERDOWN, notice);
    player.wait(0.5);
    player.shoot("older_olderCue_limited");
    player.touch(SDL_FINGERUP, notice);
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

namespace {
// A part that the server and the phone know of.
void give(Visitor& player, int index, const std::string& id, int stars) {
    const Value piece = Value::of({{"index", index}, {"id", id}, {"star", stars}, {"isWear", false}});
    // The server gets a clone, because a Value shares its content with its copies; otherwise a
    // change to the part on the phone would at once be a change on the server too.
    player.kept().part("equips").add(piece.clone());
    net<Net_newEquip>().obtainsEquip(piece);
}
} // namespace

TEST_CASE("the older cabinet offers the next better part, and says where one is won") {
    Visitor player;
    CHECK(leaveFor("olderCue"));
    player.wait(4);
    player.tap("btn_cueDescBtn_develop");
    REQUIRE(player.awaits("btn_cueSystem_equip_change"));
    player.wait(3);
    const Cue& cue = *net<Net_newCue>().getCueByID(userInfo().getCurCue());
    // Names what the dialog offers by the buttons in it. The order matters: the cancel button is
    // also there when a part is needed, as the tap on it below shows, so it decides only after the
    // two others are ruled out.
    const auto offered = [&](const char* picture) {
        player.tap("btn_cueSystem_equip_change");
        player.wait(1);
        player.shoot(picture);
        return player.sees("btn_nod_equipShow_market") ? "needed"
               : player.sees("btn_equipDesc_confirm")  ? "had"
               : player.sees("btn_equipShow_cancel")   ? "useless"
                                                       : "nothing";
    };
    // An id begins with the quality: for a cue of quality 1 the fitting part is 12101000 and the
    // finer one 22101000.
    const std::string quality = std::to_string(cue.quality), finer = std::to_string(cue.quality + 1);
    CHECK(offered("older_part_needed") == std::string("needed"));
    player.tap("btn_equipShow_cancel");
    player.wait(1);
    // A part finer than the cue is owned but can't be put on, so the dialog comes without a
    // confirm button.
    give(player, 900001, finer + "2101000", 1);
    CHECK(offered("older_part_useless") == std::string("useless"));
    player.tap("btn_equipShow_cancel");
    player.wait(1);
    give(player, 900002, quality + "2101000", 5);
    CHECK(offered("older_part_had") == std::string("had"));
    player.tap("btn_equipDesc_confirm");
    player.wait(3);
    CHECK(cue.getEquipByPos(1)->index == 900002);
    CHECK(offered("older_part_worn") == std::string("useless"));
}

TEST_CASE("a cue that was bought in the older cabinet can be worked on at once") {
    Visitor player;
    CHECK(leaveFor("olderCue"));
    player.wait(4);
    // Stops at the first cue that has a buy button and no notice; one with a notice isn't for
    // sale.
    for (int place = 2; place < 20; ++place) {
        chooseCue(player, place);
        if (player.sees("btn_cueDescBtn_2") && !player.sees("btn_cueProperty_notice")) break;
    }
    player.tap("btn_cueDescBtn_2");
    player.tap("btn_frameIcon_confirm");
    player.wait(6);
    player.shoot("older_olderCue_bought");
    CHECK(player.sees("btn_cueDescBtn_develop"));
    CHECK_FALSE(player.sees("btn_cueDescBtn_2"));
}

TEST_CASE("the older cabinet says when chips are too few to go on, and whose cue can't be used") {
    Visitor player;
    // Set on the phone alone. The server's record isn't touched, so it's the phone's own reckoning
    // that must stop the levelling.
    userInfo().set("chip", 5);
    CHECK(leaveFor("olderCue"));
    player.wait(4);
    chooseCue(player, 2);
    // Held, not tapped: the question has to come up while the finger is still on the button. It's
    // lifted at the corner, away from the button, before the dialog is answered.
    player.touch(SDL_FINGERDOWN, Journey::middle(*player.find("btn_cueDescBtn_LevelUp")));
    CHECK(player.awaits("btn_frameIcon_confirm", 4));
    player.shoot("older_olderCue_noChips");
    player.touch(SDL_FINGERUP, {0, 0});
    player.tap("btn_frameIcon_exit");
    player.wait(1);
    chooseCue(player, 5);
    player.tap("btn_cueList_game_equip");
    CHECK(player.awaits("txt_pushTips_content", 2));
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
    // 1 << 28 is 268435456, far past the last level; something is left over, and that is what
    // comes back.
    CHECK(plain.addExp(1 << 28) > 0);
    CHECK(plain.checkIsMaxLv());
    // The event fires for each level passed, not once for the whole leap, and a plain cue starts
    // at 1, so 2 is the first told.
    CHECK(levels.starts_with("2 3 4 "));
}

TEST_CASE(
    "in the older campaign misses cost lives, points fill a box, and a reset leaves the live one alone") {
    Visitor player;
    const Player& self = player.kept();
    // A handle on the server's live record, not a snapshot: later reads see what the journey has
    // changed, and the writes below change what the server knows.
    const Value older = self.part("olderFamous");
    // Taken before anything is played, to be compared after the reset, which must touch the older
    // record only.
    const int live = campaign::passedIn(self, 1), liveLives = campaign::regainLives(self);
    CHECK(leaveFor("olderFamous"));
    REQUIRE(player.awaits("btn_mainFamous_treasure"));
    player.wait(3);
    player.shoot("older_famous");
    CHECK(player.server->session(userInfo().getUid()).presence["type"] == "famousReady"); // for friends
    player.tap("btn_mainFamous_treasure");                                                // too early
    player.wait(1);
    player.shoot("older_famous_early");
    player.tap("swh_mainFamous_info");
    player.wait(4);
    player.shoot("older_famous_rules");
    player.tap("swh_mainFamous_info");
    player.wait(1);

    // A level to its end: the server counts what the phone has counted.
    player.tap("btn_famous_normal"); // any of them leads to the next one
    REQUIRE(player.awaits("fnt_readyTips_target_3"));
    const double chips = self.info()["chip"].number();
    player.tap("btn_famousReadyTips");
    // Runs frame by frame, 600 at most or ten seconds, and stops in the very frame in which the
    // server books the chips. The cut that follows then falls between the payment and its answer.
    for (int frame = 0; frame < 600 && self.info()["chip"].number() == chips; ++frame) player.watch(1.0 / 60);
    player.network->cut(); // the phone never hears that the tip has paid, and asks again
    player.wait(6);
    player.shoot("older_famous_tip");
    // Asked for twice but paid once: 30 chips, not 60.
    CHECK(self.info()["chip"].number() == chips + 30);
    player.checkPurse();
    player.tap("btn_readyTips");
    player.wait(2);
    player.shoot("older_famous_table");
    player.pull(0.05);
    player.wait(8);
    player.shoot("older_famous_missed");
    // Sixty shots are a bound against an endless match, not a rule of the game. The result is
    // looked for again after waiting for the cue ball, because the level may have ended in the
    // meantime, with no table left to play on.
    for (int shot = 0; shot < 60 && !player.sees("btn_resultBg_right"); ++shot) {
        if (player.awaits("nod_contentGame_cueBall", 5) && !player.sees("btn_resultBg_right"))
            player.playOn();
        player.wait(6);
    }
    REQUIRE(player.awaits("btn_resultBg_right", 30));
    player.wait(6);
    player.shoot("older_famous_result");
    CHECK(older["life"].whole() < 14);
    REQUIRE(older["cities"]["10901017"]["levelProgress"].size() == 1);
    player.tap("btn_resultBg_right");
    REQUIRE(player.awaits("btn_mainFamous_treasure"));
    player.wait(1.5);
    player.shoot("older_famous_flows");
    player.wait(4);

    // Two more, and the puzzle that closes the chapter.
    const Value levels = older["cities"]["10901017"]["levelProgress"];
    // Written into the server's record, so the played level and these two make three, and the next
    // to come is the fourth, stage 10901004.
    for (int i = 0; i < 2; ++i) levels.add(Value::of({{"score", 14000}}));
    CHECK(leaveFor("olderFamousTest"));
    player.wait(4);
    player.tap("btn_famous_normal");
    player.tap("btn_pop_main_close");
    player.wait(2);
    player.solve(FamousBox::stageOf("10901004"));
    REQUIRE(player.awaits("btn_resultBg_right", 30));
    player.wait(4);
    player.shoot("older_famous_solved");
    player.tap("btn_resultBg_right");
    REQUIRE(player.awaits("btn_mainFamous_treasure"));
    player.wait(3);
    player.shoot("older_famous_full");
    player.tap("btn_mainFamous_treasure");
    player.wait(4);
    player.shoot("older_famous_opened");
    player.tapAt({100, 300});
    player.wait(5);
    player.shoot("older_famous_next");
    CHECK(older["boxes"]["11001001"].number() > 0);

    // The last box also takes what the others have reached, and opens the way to the next city.
    while (levels.size() < 16) levels.add(Value::of({{"score", 12000}}));
    for (const char* box : {"11001001", "11001002", "11001003"}) older["boxes"].set(box, 35000);
    CHECK(leaveFor("olderFamousTest", {true}));
    player.wait(3);
    player.shoot("older_famous_gathers");
    player.wait(6);
    player.shoot("older_famous_special");
    player.tap("btn_mainFamous_treasure");
    player.wait(4);
    player.tapAt({100, 300});
    player.film("older_famous_shakes", 60, 0.1); // the box stays until the next city comes
    player.shoot("older_famous_city");
    CHECK(older["lastCity"].text() == "10902017");

    player.tap("btn_mainFamous_reset");
    player.wait(1);
    player.shoot("older_famous_reset");
    player.tap("btn_frameIcon_confirm");
    player.wait(3);
    CHECK(older["cities"].table()->empty());
    CHECK(campaign::passedIn(self, 1) == live);
    CHECK(campaign::regainLives(self) == liveLives);
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_mainui_cue"));
}

TEST_CASE("older dialogs open by their keys, and lead back at any moment") {
    Visitor player;
    int gone = 0;
    // Called once for a dialog that has closed, however many pages it had; gone counts these calls
    // for the sum at the end.
    const auto told = [&gone](const Value&) { ++gone; };
    openDialog("Dialog_equipDesc", {"12104000"}, told);
    player.wait(1);
    player.shoot("older_equipDesc");
    CHECK(player.textOf("txt_equipDesc_name") ==
          format(Config_newEquip::getEquipByID("12104000")->name(), {}));
    player.tap("btn_equipDesc_cancel");
    player.wait(1);
    CHECK(gone == 1);

    const Value won = Value::list();
    for (int count = 1; count <= 6; ++count) {
        CAPTURE(count);
        won.add(
            Value::of({{"type", "chip"}, {"itemID", "16102501"}, {"num", 10 * count}, {"isCurrency", true}}));
        if (count == 5) continue;
        openDialog("Dialog_famousReward", {Config_reward::getRewardList(won)}, told);
        player.film("older_prizes_" + std::to_string(count), 25, 0.1);
        player.shoot("older_prizes_" + std::to_string(count));
        player.tapAt({100, 300});
        player.wait(count > 4 ? 2 : 0.8);
        // Only six gets here, as five is left out above. The first tap turns to the prizes that
        // found no place, so a second one is needed to close.
        if (count > 4) { // for some there was no place
            player.shoot("older_prizes_rest");
            REQUIRE(player.sees("btn_frameTreasure"));
            player.tapAt({100, 300});
            player.wait(0.8);
        }
        CHECK_FALSE(player.sees("btn_frameTreasure"));
    }
    openDialog("Dialog_famousReward", {Config_reward::getRewardList(won)}, told);
    player.wait(0.4);
    // Two taps at once, one for each page, while the prizes are still coming in.
    player.tapAt({100, 300}), player.tapAt({100, 300}); // nobody has to look
    player.wait(1);
    // One from the part's description, five from the loop, which leaves out one of its six turns,
    // and one from the hurried dialog.
    CHECK(gone == 7);
}

TEST_CASE("without a life the older campaign sells some, or the stage has come to its end") {
    Visitor player;
    const Value older = player.kept().part("olderFamous");
    CHECK(leaveFor("olderFamousTest"));
    REQUIRE(player.awaits("btn_mainFamous_treasure"));
    // The number is set after a first visit and the room entered again, to begin with just two
    // lives: one goes with the soft pull, the other when the time for a shot runs out.
    older.set("life", 2);
    CHECK(leaveFor("olderFamousTest"));
    player.wait(3);
    player.tap("btn_famous_normal");
    player.tap("btn_readyTips");
    player.wait(2);
    player.pull(0.05);
    player.wait(35); // the second goes with the time
    player.shoot("older_famous_sells");
    player.tap("btn_frameIcon_confirm");
    player.wait(2);
    player.shoot("older_famous_bought");
    // Five were bought on top of the 2 still in the record: the two lost in this stage aren't
    // taken off yet.
    CHECK(older["life"].whole() == 7); // what the stage has cost is booked at its end
    player.pull(0.05);
    player.wait(6);
    player.tap("btn_titleBg_master"); // again from the start, for another life
    player.tap("btn_frameIcon_confirm");
    player.tap("btn_readyTips");
    // Now they are booked: 7 less the three lost in the stage, less one for starting again, is 3.
    CHECK(older["life"].whole() == 3);
    player.wait(2);
    player.pull(0.05);
    player.wait(6);
    // One of the three went with the pull; the remaining two run out with the clock, so the wait
    // is long.
    player.wait(60);
    player.tap("btn_frameIcon_exit");
    REQUIRE(player.awaits("btn_resultBg_right"));
    player.wait(5);
    player.shoot("older_famous_lost");
    CHECK(older["life"].whole() == 0);
    CHECK(older["cities"].table()->empty());
    player.tap("btn_resultBg_right");
    player.wait(5);
    player.tap("btn_famous_normal");
    player.wait(1);
    player.shoot("older_famous_none");
    player.tap("btn_frameIcon_exit");
}

TEST_CASE("the older login lets the same player in again, and its door opens for good") {
    Visitor player;
    const std::string uid = written(userInfo().get("uid"));
    CHECK(leaveFor("login"));
    REQUIRE(player.awaits("btn_luncher_startGame"));
    CHECK_FALSE(player.sees("btn_mainui_cue"));
    player.wait(1);
    CHECK_FALSE(netManager().sid.empty()); // in already, before the start
    for (int knocks = 1; knocks <= 20; ++knocks) {
        // Looked at before each knock, so the flag must still be false after 19 and true after the
        // 20th. It's kept in the cache, which is why the door stays open.
        CHECK_FALSE(cache::getData("clientCfg")["isKlickEnough"].truth());
        player.tap("btn_launcher_door");
    }
    CHECK(cache::getData("clientCfg")["isKlickEnough"].truth());
    player.shoot("older_login");
    player.tap("btn_luncher_startGame");
    player.closeNews();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    CHECK(written(userInfo().get("uid")) == uid);
}

TEST_CASE("at the older login another account comes in after the first has logged out") {
    Journey player("LOGIN");
    const auto logIn = [&](const char* account) {
        player.tap("btn_launcher_login_COOLPAD_2_2");
        player.wait(1);
        player.type("nod_launcherLogin_account_input", account);
        player.type("nod_launcherLogin_account_code_input", "sesame");
        player.tap("btn_launcher_register_confirm");
        player.tap("btn_luncher_startGame");
    };
    // A grown server lets a new account come straight to the lobby, with no question for a name
    // and no first lesson before it.
    player.server->settings.grown = true;
    player.closeNews();
    logIn("otto");
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    player.wait(2);
    const std::string first = written(userInfo().get("uid"));
    CHECK(leaveFor("login"));
    player.tap("btn_luncher_startGame_logout");
    player.wait(1);
    CHECK(player.phone.quits == 1);

    // Before the house opens only the door leads in.
    player.server->scripted["conn.getServerStartRemainTime"] =
        Value::of({{"data", Value::of({{"isServerStart", false}})}});
    player.tap("btn_launcher_login_COOLPAD_2_2");
    player.wait(1);
    CHECK_FALSE(player.sees("btn_launcher_register_confirm"));
    CHECK(player.textOf("txt_pushTips_content") == format("${LAUNCHER_CLOSED_TITLE}", {}));
    player.wait(4);
    // Twenty knocks open the door, though the scripted answer still says that the server hasn't
    // started.
    for (int knocks = 0; knocks < 20; ++knocks) player.tap("btn_launcher_door");
    logIn("anna");
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    CHECK(written(userInfo().get("uid")) != first);
}

// To the older login, on a phone that knows nobody.
static void comeAsStranger() {
    cache::setPath("");
    // Without a stored login the room can't let the last player in by itself and has to show its
    // ways in.
    cache::saveData("loginInfo", Value::of());
    CHECK(leaveFor("login"));
}

TEST_CASE("at the older login a phone number and its code let the player in, and later the phone alone") {
    Journey player;
    player.server->settings.grown = true;
    std::string sent;
    // The code goes out by text message; it's caught here on its way, since it can't be known
    // beforehand.
    player.server->evSms.add([&](const std::string&, const std::string& code) { sent = code; });
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    comeAsStranger();
    // Null means the code that was really sent. It's asked for once only: after the refused 12 the
    // second call finds sent filled, so the first code has to be still good.
    const auto logIn = [&](const char* code) {
        player.tap("btn_olderLogin_phone");
        player.wait(1);
        player.type("nod_launcherLogin_phoneNumber_account_input", "13800000000");
        if (sent.empty()) player.tap("btn_launcherLogin_phoneNumber_getCode");
        player.wait(1);
        const auto& field = *player.find("nod_launcherLogin_phoneNumber_code_input")->getNode();
        player.tapAt(field.localToScreen({60, 30})); // it is a short one
        player.write(code ? code : sent.c_str());
        player.shoot("older_login_phone");
        player.tap("btn_launcher_register_confirm");
        player.wait(1);
    };
    player.awaits("btn_olderLogin_phone");
    player.wait(1);
    player.shoot("older_login_ways");
    logIn("12");
    player.shoot("older_login_refused");
    CHECK(player.textOf("txt_pushTips_content") == format("${OLDER_LOGIN_CODE}", {}));
    player.wait(4);
    logIn(nullptr);
    player.tap("btn_luncher_startGame");
    player.closeNews();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    const std::string uid = userInfo().getUid();
    player.wait(2);
    CHECK(leaveFor("login"));
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    CHECK(userInfo().getUid() == uid);
}

TEST_CASE("at the older login the maker's own account needs its password, and comes in again by itself") {
    Journey player;
    player.server->settings.grown = true;
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    comeAsStranger();
    const auto logIn = [&](const char* password) {
        player.tap("btn_olderLogin_tolvani");
        player.wait(1);
        player.type("nod_launcherLogin_account_input", "otto");
        player.type("nod_launcherLogin_account_code_input", password);
        player.shoot("older_login_maker");
        player.tap("btn_launcher_register_confirm");
        player.wait(2);
    };
    player.awaits("btn_olderLogin_tolvani");
    // The first login with this name settles its password, the one that simsim is measured against
    // later.
    logIn("sesame");
    player.tap("btn_luncher_startGame");
    player.closeNews();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    const std::string uid = userInfo().getUid();
    player.wait(2);
    CHECK(leaveFor("login"));
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    CHECK(userInfo().getUid() == uid);

    player.wait(2);
    comeAsStranger();
    player.awaits("btn_olderLogin_tolvani");
    logIn("simsim"); // the phone knows the right one
    CHECK(player.textOf("txt_pushTips_content") == format("${LOGIN_WRONG}", {}));
    CHECK_FALSE(player.sees("btn_luncher_startGame"));
    // A refusal clears both records, so the right password stored earlier can't let in somebody
    // who has just typed a wrong one.
    for (const char* record : {"loginInfo", "tolvaniLogin"}) CHECK(cache::getData(record).table()->empty());
    player.wait(4);
    logIn("sesame");
    CHECK(player.sees("btn_luncher_startGame"));
}

TEST_CASE("at the older login a store that would let the last player in again is asked for another") {
    Journey player("BAIDU");
    ServerSettings settings;
    settings.trustStores = settings.grown = true;
    player.serve(settings);
    player.program->bridge.sdks = {"BAIDU"};
    // Both calls succeed at once and hand back their own name, so the server takes login and
    // changeAccount for two different players, and the uid tells which of them was called.
    for (const char* call : {"login", "changeAccount"})
        player.program->bridge.answers["BAIDU"][call] = [call](const HostValues& values) {
            values[0].object()->call("onLoginSuccess", {"1", call});
            return HostValue();
        };
    player.start();
    player.closeNews();
    player.tap("btn_launcher_login_BAIDU");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    const std::string first = userInfo().getUid();
    player.wait(2);
    CHECK(leaveFor("login"));
    player.tap("btn_luncher_startGame_logout");
    player.tap("btn_launcher_login_BAIDU");
    player.tap("btn_luncher_startGame");
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    CHECK(userInfo().getUid() != first);
    // The other account was asked of the store directly, without the quit that a logout at the
    // older login counts elsewhere.
    CHECK(player.phone.quits == 0);
}
