// The player's cues and equipment, from the login on.
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

// One player's cues and parts are followed through several starts of the program. A grown player
// logs in, marks a free part as new and starts again; then another player takes over, and at last
// the server sends damaged records. Each start loads the session data anew, and the checks look at
// what has survived in it.
TEST_CASE("cues and equipment arrive with the player, and leave with the player") {
    Journey player;
    player.server->settings.grown = true;
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue"));

    std::string order;
    for (const CuePtr& cue : net<Net_newCue>().getCueListData()) order += cue->id + " ";
    CHECK(order.starts_with("10401099 10401001 10401002 10401003 ")); // the current one, then by their ids
    const CuePtr current = net<Net_newCue>().getCueByID(userInfo().getCurCue());
    REQUIRE(current);
    CHECK(current->status() == Cue::current);
    CHECK(current->isCanAdvance());
    const EquipPtr worn = current->getEquipByPos(1);
    REQUIRE(worn);
    CHECK(worn->isWear);

    const std::vector<EquipPtr> free = net<Net_newEquip>().getEquipList(1);
    REQUIRE(free.size() == 1);
    // A free part alone is no reason for a hint. Only the mark as new, set below, makes isCanEquip
    // true.
    CHECK(!current->isCanEquip(1));
    free[0]->setIsNew(true);
    CHECK(current->isCanEquip(1));

    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue"));
    // The mark has outlived the restart.
    CHECK(net<Net_newCue>().getCueByID("10401099")->isCanEquip(1));

    // Somebody else plays on this phone.
    player.server->settings.grown = false;
    cache::setPath("");
    // With an empty login record the next start ends at the screen where a new player chooses a
    // name.
    cache::saveData("loginInfo", Value::of());
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    // The new player has a free part too, but the mark that the former one set doesn't count for
    // it.
    CHECK(!net<Net_newCue>().getCueByID("10401099")->isCanEquip(1));
    CHECK(!net<Net_newCue>().getCueByID("10401001")->isOwned);
    CHECK(net<Net_newEquip>().getEquipList(1).size() == 1);

    // A piece without a number is nobody's: least of all is it worn wherever a cue wears none.
    player.complaints->announced = {"no record ", "left out: ?"};
    // The piece has an id but no index, and the "?" beside it is no record at all. Both have to be
    // left out, each with its announced complaint.
    const Value piece = Value::of({{"id", "12101000"}});
    player.server->scripted["equip.getOwnedEquips"] =
        Value::of({{"data", Value::of({{"ownedBackPack", Value::list({piece, "?"})}})}});
    player.start();
    player.enter();
    REQUIRE(player.awaits("btn_createName_start"));
    CHECK(net<Net_newEquip>().getEquipList(1).empty());
    CHECK(!net<Net_newCue>().getCueByID("10401099")->getEquipByPos(1));
}
