// The refitting of a cue.
#include "game/frame/by_key.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

namespace {
// These tests refit a cue, raise its quality and compare the screen with the server's records.
// Workbench opens the refitting screen for one cue and remembers the part it wears and a spare
// one; fitSpare() goes through the bag as a player would, and reload() fetches cues and parts
// again. Several checks run in a loop that reloads between its two turns, so the same expectation
// is tried first on the client's state and then on the server's.
struct Workbench : Journey {
    const CuePtr cue = (open("cueSystem", {"10401099"}), net<Net_newCue>().getCueByID("10401099"));
    // The members are set up in the order they stand in: cue must come first, since opening the
    // screen and finding the cue happen in its initializer. The spare needs at least one free part
    // in the list.
    const EquipPtr worn = cue->getEquipByPos(1), spare = net<Net_newEquip>().getEquipList(1)[0];

    void fitSpare() {
        wait(2);
        tap("btn_cueSystem_equip_change");
        wait(1);
        const Point list = middle(*find("ver_cueBag_in"), -0.3);
        tapAt({list.x, list.y - 150}); // the first one
        wait(0.3);
        shoot("cue_bag");
        tap("btn_cueBag_confim");
        wait(1);
        shoot("cue_changed");
    }
    // The same as the server has it.
    void reload() {
        net<Net_newCue>().updateMyCues(nullptr);
        net<Net_newEquip>().updateMyEquip(nullptr);
        wait(0.5);
    }
};

int litStars(const gameui::UIBase& in) {
    // Each star is asked for its own visibility, and the search goes on below hidden widgets too.
    int lit = in.name() == "cont_singleStar_star" && in.isVisible();
    for (const gameui::UIPtr& child : in.getChilds()) lit += litStars(*child);
    return lit;
}
} // namespace

TEST_CASE("another part is fitted, and frees the one before") {
    Workbench player;
    player.fitSpare();
    for (int told = 0; told < 2; ++told, player.reload()) {
        // Compared by index, since a reload may bring other objects for the same part.
        CHECK(player.cue->getEquipByPos(1)->index == player.spare->index);
        CHECK(net<Net_newEquip>().getEquipList(1)[0]->index == player.worn->index);
    }
}

TEST_CASE("a part that the server refuses stays in the bag") {
    Workbench player;
    player.server->scripted["equip.wearEquip"] = Value::of({{"err", 21003}});
    player.fitSpare();
    // Nothing has been reloaded, so this can ask for the very same object: a refused change must
    // leave it in place.
    CHECK(player.cue->getEquipByPos(1) == player.worn);
    player.tap("btn_cueSystem_equip_change"); // the screen goes on
    CHECK(player.awaits("btn_cueBag_confim"));
}

TEST_CASE("a cue rises to the next quality, shows what that has brought, and can be seen whole") {
    Workbench player;
    player.spare->setIsNew(true);
    // The screen is opened anew after the mark was set, so that it is built with the hint at the
    // bag.
    leaveFor("cueSystem", {player.cue->id});
    player.film("cue_glimmer", 180, 1.0 / 60);
    CHECK(!player.find("nod_act_cueDescBtn")
               ->getNode()
               ->children()
               .empty()); // the button to advance asks for it
    const auto hintsAtBag = [&] {
        return !player.find("cont_cueSystem_equip_change_act_cue_equipFX")->getNode()->children().empty();
    };
    CHECK(hintsAtBag());
    const double chips = userInfo().getCurNumByType("chip");
    // Power is taken before the advance, as the loop below only asks for more than that, not for a
    // certain number.
    const int power = player.cue->totalPropertyCount(CueProperty::nPow);
    player.tap("btn_cueDescBtn_4");
    player.tap("btn_frameIcon_confirm");
    player.wait(3);
    player.shoot("cue_advanced");
    CHECK(player.sees("txt_cueSystem_base")); // with its parts the cue could do more before
    for (int told = 0; told < 2; ++told, player.reload()) {
        CHECK(player.cue->quality == 2);
        CHECK(player.cue->totalPropertyCount(CueProperty::nPow) > power);
    }
    // The price is checked after the reloads, and taken exactly once: 20,000 chips.
    CHECK(userInfo().getCurNumByType("chip") == chips - 20000);
    player.wait(3);
    player.tapAt({300, 300});
    player.wait(4);
    player.shoot("cue_advanced_parts");
    CHECK(!hintsAtBag()); // the new part is of the quality before
    // On this screen the stars stand for the rarity; the older one further down shows the quality
    // instead.
    CHECK(litStars(*player.find("cont_cueSystem_unit_starCueLogoSmall")) == player.cue->rarityNum());
    player.tap("btn_cueDescBtn_3");
    player.wait(3);
    player.shoot("cue_whole");
    CHECK(!player.sees("txt_cueSystem_base"));
    player.tapAt({300, 300});
    player.wait(4);
    player.tap("btn_titleGeneral_back");
    CHECK(player.awaits("btn_cueList_game_equip"));
}

TEST_CASE(
    "the older cabinet counts stars by the quality, and its shelf leads to the parts before any lesson") {
    Journey player;
    player.open("main");
    const CuePtr cue = net<Net_newCue>().getCueByID("10401099");
    userInfo().set("currentCue", cue->id);
    // The list has to be sorted again, because setting the current cue alone doesn't move it to
    // the front.
    net<Net_newCue>().reSortCueList();
    userInfo().get("guide").set("17107001", false); // the panel's own button waits for it
    userInfo().get("guide").set("17107003", false); // to be taught beside the parts
    leaveFor("olderCue");
    player.wait(4);
    player.shoot("older_shelf");
    const auto starsOn = [&](const char* place) { return litStars(*player.find(place)); };
    // The shelf shows several cues at once, so its lit stars have to equal the sum of all their
    // qualities.
    int all = 0;
    for (const CuePtr& one : net<Net_newCue>().getCueListData()) all += one->quality;
    CHECK(starsOn("cont_cueList_slt_cueBox") == all);
    // The node is looked up on every call, because the screens change in between and a remembered
    // one would be gone.
    const auto lights = [&] { return player.find("nod_act_cueDescBtn")->getNode()->children().size(); };
    const size_t before = lights();
    player.tap("btn_cueList_system_edu");
    REQUIRE(player.awaits("btn_cueSystem_equip_change"));
    player.wait(3);
    player.film("older_mix", 20, 0.1);
    player.shoot("older_bench");
    CHECK(starsOn("cont_cueSystem_unit_starCueLogoSmall") == cue->quality);
    CHECK(!player.find("cont_cueDescBtn_act_cue_advanceFX_mix")->getNode()->children().empty());
    player.tap("btn_systemGuide_close");
    player.wait(1);
    // The button's own effect was held back by the unfinished guide and comes once that is closed.
    CHECK(lights() > before);
    player.tap("btn_titleGeneral_back"); // without a try
    player.wait(5);
    player.shoot("older_shelf_again");
    // The lesson was left without being carried out, so back on the shelf the button must look as
    // it did before.
    CHECK(lights() == before);
}
