// The bag, and what comes out of boxes.
#include "framework/gameui/widgets.h"
#include "game/frame/by_key.h"
#include "game/general/config_dialog.h"
#include "game/session/net_newequip.h"
#include "game/session/net_props.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

namespace {
// A place of the bag's first row.
void choose(Journey& player, int place) {
    // Each place is 112 wide and counted from 1, so the tap falls in its middle: place 1 at x =
    // 56, place 2 at 168, place 4 at 392.
    player.tapIn("ver_backPack_in", {112 * place - 56.0, 56});
    player.wait(0.3);
}

// Holds what the game's session believes against the record the server keeps: purse, name, face
// and bag. It can only be called once answers have arrived, hence the waits before each call.
void compare(Journey& player) {
    const Player& known = player.kept();
    for (const char* key : {"chip", "gem"})
        CHECK(userInfo().getCurNumByType(key) == known.info()[key].number());
    for (const char* key : {"nickname", "head"})
        CHECK(userInfo().get(key).text() == known.info()[key].text());
    const Value stacks = known.part("props");
    REQUIRE(net<Net_props>().getPropsList().size() == static_cast<size_t>(stacks.size()));
    // The server's numbers are added and the game's taken away, so zero means equal totals. The
    // order of the two lists doesn't matter, and the number of stacks was compared before.
    int count = 0;
    for (const Value& one : stacks.table()->list()) count += one["num"].whole();
    for (const PropPtr& prop : net<Net_props>().getPropsList()) count -= prop->num;
    CHECK(count == 0);
}
} // namespace

TEST_CASE("an evening with a new face, a new name, open boxes and a line that breaks") {
    Journey player;
    player.open("main");
    player.wait(3);
    compare(player); // whatever the lobby has given at its door
    const auto breaking = [&](const char* button) {
        player.tap(button);
        player.wait(0.015); // the request is under way, or its answer
        player.network->cut();
        player.wait(4);
    };
    openDialog("Dialog_playerInfo");
    player.wait(1);
    player.tap("btn_role_chg_head");
    player.wait(1);
    player.tapIn("scr_popRoleDesc_slt_popRoleHead", {290, 57});
    player.tap("btn_role_changename");
    player.wait(1);
    player.type("nod_createName_name", "Otto");
    breaking("btn_createName_confirm");
    // The new name has to show although the line went right after the confirmation.
    CHECK(player.textOf("txt_role_playername") == "Otto");
    // A tap beside the dialog closes it.
    player.tapAt({10, 300});
    player.wait(1);
    CHECK(!player.sees("txt_role_playername"));

    openDialog("Dialog_backPack");
    player.wait(1);
    player.shoot("bag");
    const double chips = userInfo().getCurNumByType("chip");
    choose(player, 1);
    // The first use is refused by script. Nothing may be gained by it: the loop below starts from
    // the chips counted before this and expects exactly 5000 more after its first pass.
    player.server->scripted = {{"props.useProps", failed(errors::notSaved)}};
    player.tap("btn_backPack_use");
    player.wait(0.5);
    player.server->scripted = {};
    for (int i = 1; i <= 4; ++i) { // the whole stack
        // The first pass goes on with the place chosen before the refusal, which must still be
        // chosen. After a box has been opened the place has to be chosen again.
        if (i > 1) choose(player, 1);
        if (i == 1) player.shoot("bag_chosen");
        breaking("btn_backPack_use");
        // A request repeated after the cut must not open a second box: the gain is 5000 after the
        // first pass and 20000 after the fourth.
        CHECK(userInfo().getCurNumByType("chip") == chips + 5000 * i);
        player.shoot("bag_box");
        player.tap("btn_frameTreasure");
        player.watch(0.1);
        // The gift closes with its frame.
        CHECK(player.find("cont_effect_reward_single")->getNode()->getAlpha() < 1);
        player.wait(1);
        compare(player);
    }
    choose(player, 2); // keys open nothing here
    CHECK(!dynamic_cast<gameui::Button&>(*player.find("btn_backPack_use")).isEnabled());
    player.tap("ckb_backPack_change_equip");
    choose(player, 1);
    player.shoot("bag_equips");
    player.tap("btn_backPack_exit");
    player.wait(1);

    // Starts the game anew, so that the last comparison is made with data loaded afresh and not
    // with what the session had added up by itself.
    player.start();
    player.enter();
    player.wait(2);
    compare(player);
}

TEST_CASE("a phone card asks for a number, and whether it is right") {
    Journey player;
    player.open("main");
    // The card is put straight into the server's record, of which the running game hears nothing.
    // It therefore has to ask for its props again before the bag is opened.
    player.kept().part("props").add(
        Value::of({{"index", 9001}, {"itemID", "15901001"}, {"indexType", "item"}, {"num", 1}}));
    net<Net_props>().getPropses({});
    player.wait(0.5);
    openDialog("Dialog_backPack");
    player.wait(1);
    choose(player, 4);
    player.tap("btn_backPack_use");
    player.wait(1);
    // Both numbers have eleven digits. This one, beginning with 12, is refused and leaves the
    // input open; the one beginning with 133 leads on to the question whether it is right.
    player.write("12345678901");
    player.tap("btn_frameInput_yes");
    player.wait(0.5);
    player.shoot("phone_wrong");
    CHECK(player.sees("txt_frameInput_3"));
    player.type("cont_frameInput_enter", "13345678901");
    player.tap("btn_frameInput_yes");
    player.wait(1);
    player.shoot("phone_sure");
    player.tap("btn_frameIcon_confirm");
    player.wait(1.5);
    player.shoot("phone_used");
    CHECK(player.textOf("txt_pushTips_content") ==
          textkeys::replace(Config_dialog::getPushTipsData("102015").text));
    CHECK(net<Net_props>().getPropsCount("item") == 0);
}

TEST_CASE("thousands of parts lie in the bag as quickly as a few") {
    Journey player;
    player.open("main");
    auto& equips = net<Net_newEquip>();
    const size_t before = equips.getSpareEquips().size();
    // The parts go into the session alone, without the server. Each index is its own, from 100001
    // to 113000, and the stars run through 0 to 4.
    for (int i = 1; i <= 13000; ++i)
        equips.obtainsEquip(Value::of({{"index", 100000 + i}, {"id", "22103000"}, {"star", i % 5}}));
    REQUIRE(equips.getSpareEquips().size() == before + 13000);
    openDialog("Dialog_backPack");
    player.wait(1);
    player.tap("ckb_backPack_change_equip");
    auto& list = dynamic_cast<gameui::ListViewEx&>(*player.find("ver_backPack_in"));
    // Jumps to the far end, back to the start and into the middle, since each jump makes the list
    // show quite different places.
    for (const int place : {13000, 1, 7000}) {
        list.setCurPos(place);
        player.wait(0.1);
        // The list may hold items only for the places around its position; one for each part would
        // make over 13000 here.
        CHECK(list.items().size() < 60);
    }
    player.shoot("bag_full");
    player.tap("btn_backPack_exit");
    player.wait(1);
    CHECK(!equips.getIsHaveNewEquip());
}
