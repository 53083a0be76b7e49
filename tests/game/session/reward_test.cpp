/*
 * Rewards are built in the shape the server sends, booked or looked up through Config_reward, and
 * then searched for where they should have landed: the user's info, the props, the equipment and
 * the lives. The nets are reached through net<>() and keep their state until clearNets drops them,
 * which one test uses in place of a restart. Lists in a Value count from 1, while the props list
 * counts from 0.
 */
#include "game/session/config_reward.h"

#include "game/session/net_famousnewzel.h"
#include "game/session/net_newequip.h"
#include "game/session/net_props.h"
#include "game/session/user_info.h"

#include "tests/game/session/packaged.h"

#include <doctest/doctest.h>

namespace {
Value entry(const char* type, const char* itemID, int num, const Value& obj = {}) {
    return Value::of({{"type", type}, {"itemID", itemID}, {"num", num}, {"id", "16101001"}, {"obj", obj}});
}

Value stack(int index, const char* id, const char* kind) {
    return Value::of({{"index", index}, {"itemID", id}, {"indexType", kind}, {"num", 1}});
}
} // namespace

TEST_CASE_FIXTURE(Packaged, "a reward's list is booked whole and once, with one unknown thing in it") {
    // Counts how often the event fires, not the gems: two entries of 50 and 5 must end as 55 and
    // be told once.
    int gems = 0;
    userInfo().evGem.add([&](double) { ++gems; });
    const Value piece = Value::of({{"index", 7}, {"id", "22105000"}, {"star", 3}});
    const Value list = Value::list({
        entry("gem", "16101001", 50),
        entry("gem", "16101001", 5),
        entry("unheardOf", "99999999", 1),
        entry("goods", "15802002", 3, stack(4, "15802002", "bronzeLottery")),
        entry("goods", "15802002", 0, stack(4, "15802002", "bronzeLottery")),
        entry("equip", "20505003", 1, piece),
        entry("vipExperience", "16113001", 7),
        entry("life", "16120001", 2),
    });
    const Value shown = Config_reward::obtain(list);
    CHECK(shown.size() == list.size());
    CHECK(shown[1]["serverData"]["num"].whole() == 50);
    CHECK(shown[3]["textureData"].isTable()); // a surprise
    // A piece is shown under the id of its own obj, not under the itemID 20505003 of the entry.
    CHECK(shown[6]["serverData"]["itemID"].text() == "22105000");

    CHECK(userInfo().getCurNumByType("gem") == 55);
    CHECK(gems == 1);
    CHECK(userInfo().getVipState());
    // Seven days are kept as hours: 7 * 24 = 168.
    CHECK(userInfo().getCurNumByType("vipDay") == 168);
    CHECK(net<Net_famousNewZel>().getLife() == 2);
    CHECK(net<Net_newEquip>().getIsHaveNewEquip());

    Net_props& props = net<Net_props>();
    // Both goods entries carry the stack with index 4, so they end in one prop of 4 and not in
    // two.
    CHECK(props.getPropsCount("bronzeLottery") == 4);
    CHECK(props.getBackPackStatus());
    const PropPtr held = props.getPropsList()[0];
    props.removePropsByIdx(4);
    // The number given is the stack's index, not its place in the list, and without an amount one
    // is taken: 4 becomes 3.
    CHECK(held->num == 3);
    // Asking for 9 of the 3 left empties the stack and takes it off the list; the pointer in held
    // still keeps the prop alive.
    props.removeAnyPropsByIdx(4, 9);
    CHECK(props.getPropsList().empty());
    CHECK(held->id == "15802002");
}

TEST_CASE_FIXTURE(Packaged, "what is new stays so after a restart, until it was looked at") {
    net<Net_props>().obtainProps(stack(4, "15802002", "bronzeLottery"));
    app.run(0.1);
    GameNetManager::clearNets();
    net<Net_props>().obtainProps(stack(5, "15802002", "bronzeLottery"));
    // Only stack 5 was obtained since the nets were dropped, so the mark on stack 4 must come from
    // what was kept outside them.
    const PropPtr known = Net_props::getPropByObj(stack(4, "15802002", "bronzeLottery"));
    CHECK(known->isNew());
    known->setIsNew(false);
    CHECK(!known->isNew());
}

TEST_CASE_FIXTURE(Packaged, "what stages and chests promise can be shown") {
    const Value stage = Config_reward::getLevelRewarIDList("10901002");
    CHECK(stage.size() > 0);
    const Value shown = Config_reward::getRewardListByIDList(stage, true);
    REQUIRE(shown.size() == stage.size());
    CHECK(shown[1]["num"].whole() > 0);
    CHECK(shown[1]["textureData"]["icon"]["sprite"].size() == 1);
    CHECK(Config_reward::getLevelRewarIDList("10401001").size() == 0);

    const Value& chest = GameConfig::readDataByID("31901000")["goodsData"]["reward"];
    for (int day = 1; day <= 7; ++day) {
        const Value held = Config_reward::getChestBoxTextureData(chest, day);
        CHECK(held.size() > 0);
        for (int i = 1; i <= held.size(); ++i) CHECK(!held[i]["name"].text().empty());
    }
}
