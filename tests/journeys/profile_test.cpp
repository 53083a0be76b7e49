// Players' cards, and what belongs to them.
#include "game/frame/by_key.h"
#include "game/frame/data.h"
#include "game/frame/director.h"
#include "game/general/config_dialog.h"
#include "game/match/results/change_tips.h"
#include "game/session/config_reward.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

TEST_CASE("the card shows who the player is, and changes it") {
    Journey player;
    player.open("main");
    // 58 won of 100 makes the 58% below. The record is changed before the card opens, so that the
    // card finds these numbers.
    player.kept().part("stats").set("win", 58);
    player.kept().part("stats").set("lose", 42);
    openDialog("Dialog_playerInfo");
    player.wait(1);
    player.shoot("card_moving");
    player.wait(3);
    player.shoot("card");
    CHECK(player.textOf("fnt_popRoleDesc_shengchang") == "58");
    CHECK(player.textOf("fnt_popRoleDesc_shenglv") == "58%");
    player.tap("btn_role_chg_head");
    player.wait(1);
    player.shoot("card_heads");
    // The head from before is kept to show when a choice counts: it is still the player's head
    // after the side panel has closed, and only when the whole card is gone are the player's head
    // and the kept record changed.
    const std::string before = userInfo().getHeadID();
    player.tapIn("scr_popRoleDesc_slt_popRoleHead", {290, 57}); // the third one
    player.tap("btn_role_cup");                                 // over to the other side panel, and back
    player.wait(1);
    player.shoot("card_rings");
    player.tapIn("hor_popRoleDesc_slt_popRoleRing", {70, 80});
    CHECK(player.awaits("txt_pushTips_content"));
    player.wait(4);
    player.tap("btn_role_info");
    player.wait(1);
    CHECK(!player.sees("btn_role_info"));
    CHECK(userInfo().getHeadID() == before);

    player.tap("btn_role_changename");
    player.wait(1);
    // Nothing has been typed yet, so the dialog stays open and its title line says why.
    player.tap("btn_createName_confirm");
    CHECK(player.textOf("txt_createName_title_desc_1") == textkeys::replace("${CREATE_NAME_EMPTY}"));
    player.shoot("naming");
    player.tap("btn_createName_icon_2");
    player.type("nod_createName_name", userInfo().getNickname().c_str());
    player.tap("btn_createName_confirm");
    CHECK(player.textOf("txt_createName_title_desc_1") == textkeys::replace("${NAME_SAME}"));
    // The name ends in a wide space, which must be cut off: the card shows plain "Otto"
    // afterwards.
    player.type("nod_createName_name", "Otto\u3000");
    // Read before the name is confirmed, since the change costs 200 gems.
    const double gems = userInfo().getCurNumByType("gem");
    player.tap("btn_createName_confirm");
    player.wait(1);
    CHECK(player.textOf("txt_role_playername") == "Otto");
    CHECK(userInfo().getCurNumByType("gem") == gems - 200);
    // The second name of a week is refused, and says why.
    player.tap("btn_role_changename");
    player.wait(1);
    player.type("nod_createName_name", "Ottilie");
    player.tap("btn_createName_confirm");
    player.wait(1);
    CHECK(player.textOf("txt_createName_title_desc_1") == textkeys::replace("${NAME_SOON}"));
    CHECK(userInfo().getNickname() == "Otto");
    player.tap("btn_createName_exit");

    player.wait(1);
    player.tapAt({10, 300}); // beside the card
    player.wait(1);
    CHECK(!player.sees("txt_role_playername"));
    CHECK(userInfo().getHeadID() != before);
    CHECK(player.kept().info()["head"].text() == userInfo().getHeadID());
}

TEST_CASE("a new title is shown under its lamp, until a tap") {
    Journey player;
    player.open("main");
    // These are the titles shown when the dialog gets none of its own. The empty fourth entry adds
    // no word, so three are expected.
    cache::saveData("titleName", Value::list({"19002003", "19003007", "19004006", ""}));
    // Each case gives the dialog's arguments and how many of the three places should hold
    // something. The last one passes a string that is no title and a bare number: the dialog must
    // still open and close, with no word in it.
    const struct {
        const char* name;
        Args args;
        int words;
    } cases[] = {{"title_known", {}, 3},
                 {"title_given", {"19002004", "19003002", "19004008"}, 3},
                 {"title_alone", {"19001001"}, 1},
                 {"title_none", {"../x", 7}, 0}};
    for (const auto& one : cases) {
        CAPTURE(one.name);
        int closed = 0;
        openDialog("Dialog_titleNameChange", one.args, [&] { ++closed; });
        player.film(one.name, 24, 0.1);
        player.shoot(one.name);
        int words = 0;
        for (const char* place : {"1", "2", "3"})
            if (const auto* in = player.find(std::string("cont_titleNameChange_tltle_") + place))
                words += !in->getNode()->children().empty();
        CHECK(words == one.words);
        CHECK(player.textOf("txt_gameFrame_title") == textkeys::replace("${TITLE_CHANGED}"));
        player.tapAt({10, 300});
        player.wait(1.5);
        // Exactly one call for each dialog, as the count starts anew with every case.
        CHECK(closed == 1);
    }
    const bool isChinese = config().LOCALE == "zh-CN";
    CHECK(Config_dialog::getTitleNameText("19001001") == (isChinese ? "冠军" : "Champion"));
    // The front part of a known title's number is not a title, and gives an empty text instead of
    // a wrong one.
    CHECK(Config_dialog::getTitleNameText("19001").empty());
}

TEST_CASE("the card opens without its statistics, and takes them when they come") {
    Journey player;
    player.open("main");
    // The network goes quiet before the card opens, so the card must stand on what the player's
    // own data holds.
    player.network->weather.silent = true;
    int closed = 0;
    openDialog("Dialog_playerInfo", {Value::list({"19002003"}), 4}, [&] { ++closed; });
    player.watch(2);
    CHECK(player.textOf("txt_role_playername") == userInfo().getNickname());
    CHECK(player.textOf("fnt_popRoleDesc_shengchang").empty());
    CHECK(!player.sees("txt_popRoleDesc_next")); // "of 20 matches", without their number
    player.shoot("card_unknown");
    player.network->weather.silent = false;
    // Ending the silence doesn't bring back the answer that was lost. The cut makes the game
    // connect and ask again.
    player.network->cut();
    player.wait(3);
    // Nothing in this case sets the wins, so 214 is what the kept record held from the start.
    CHECK(player.textOf("fnt_popRoleDesc_shengchang") == "214");
    CHECK(player.sees("txt_popRoleDesc_next"));
    player.wait(3); // after a league match it goes by itself
    CHECK(closed == 1);
}

TEST_CASE("somebody else's card shows what a stranger's record holds, and no more") {
    Journey player;
    player.open("main");
    // Much of this is deliberately odd: a level of 999, negative experience, a truth value for a
    // number and a path for a title. The nickname looks like a text key and must be shown as it
    // stands, not replaced by that key's text.
    const Value other = Value::of({{"nickname", "${CHIP}"},
                                   {"lv", 999},
                                   {"exp", -5},
                                   {"vipLv", true},
                                   {"head", "12601003"},
                                   {"titleRole", Value::list({"../../x", "19003007", "19004006", ""})},
                                   {"masterRing", Value::of({{"1", Value::of({{"ringID", "12501001"}})}})}});
    other.set("info", Value::of({{"attr", Value::of({{"farPraise", 88}, {"topSpinPraise", 150}})},
                                 {"win", 2},
                                 {"lose", 1},
                                 {"times", 20},
                                 {"perfect", 7}}));
    openDialog("Dialog_enemyInfo", {other});
    player.wait(1);
    player.shoot("enemy");
    CHECK(player.textOf("txt_role_playername") == "${CHIP}");
    // Two wins and one loss are 66.67 percent, and the card cuts the fraction off.
    CHECK(player.textOf("fnt_popRoleDesc_shenglv") == "66%");
    CHECK(!player.sees("btn_role_chg_head"));
    player.tap("btn_role_cup");
    player.wait(1);
    player.shoot("enemy_rings");
    // The same place on the player's own card brings up a tip. On a stranger's it must not.
    player.tapIn("hor_popRoleDesc_slt_popRoleRing", {70, 80});
    player.wait(0.5);
    CHECK(!player.sees("txt_pushTips_content"));
}

TEST_CASE("rewards stand on one card each, and a tap goes on") {
    Journey player;
    player.open("main");
    Value list = Value::of();
    // Thing 1 comes twice, so six rewards are made of five different rings. Thing 1 reads the ring
    // "12501001", for example.
    for (const int thing : {1, 2, 1, 3, 4, 5}) {
        const Value& ring = GameConfig::readDataByID("1250" + std::to_string(thing) + "001");
        list.add(Value::of({{"textureData", ring["textureData"]},
                            {"basicData", ring["basicData"]},
                            {"serverData", Value::of({{"itemID", thing}, {"num", 1500}})}}));
    }
    int seen = 0;
    // seen goes up when the pop-up is done with, not when it opens. The first tap only ends the
    // cards' coming in, and the second one closes it.
    showRewards(list, [&] { ++seen; });
    player.wait(1);
    player.shoot("rewards_coming");
    player.tapIn("btn_frameTreasure", {500, 500}); // all at once
    player.wait(0.5);
    player.shoot("rewards");
    CHECK(seen == 0);
    player.tap("btn_frameTreasure");
    player.wait(1);
    CHECK(seen == 1);

    // A cue has its own moment elsewhere: alone it stands here all the same.
    showRewards(Config_reward::getRewardList(
        Value::list({Value::of({{"type", "cue"}, {"itemID", "10401001"}, {"num", 1}})})));
    player.wait(3);
    player.shoot("rewards_cue");
    CHECK(player.sees("fnt_league_reward_num"));
    player.tap("btn_frameTreasure");
    player.wait(1);

    // The count goes on from 1 in this dialog. A tap while the treasure is still opening is
    // ignored, so it stays 1 until the tap after the wait makes it 2.
    openDialog("Dialog_ladderRewardPop", {list}, [&] { ++seen; });
    player.wait(2.5);
    player.shoot("treasure");
    player.tap("btn_frameTreasure"); // too early
    player.wait(4);
    CHECK(seen == 1);
    player.tap("btn_frameTreasure");
    player.wait(1);
    CHECK(seen == 2);
}

TEST_CASE("a match's end tells of new levels and a new title before its result") {
    Journey player;
    player.open("main");
    // Older titles than the player's own are remembered here, so that there is a new title to tell
    // of.
    cache::saveData("titleName", Value::list({"19002001", "19003001", "19004001", ""}));
    const auto tips = std::make_shared<Logic_userInfoChangeTips>(GDirector().getRtAgent("logic"));
    userInfo().set("lv", 3);
    // One point short of the next level, so a single point from the match lifts the player from 3
    // to 4. The level is set first, so that getUpgradeExp is asked with level 3 in place.
    userInfo().set("exp", userInfo().getUpgradeExp() - 1);
    int over = 0;
    tips->show({MatchSystem::club, 1, true}, [&] { ++over; });
    player.wait(1);
    player.shoot("level_up");
    player.wait(2);
    player.shoot("level_up_end");
    CHECK(userInfo().getLv() == 4);
    player.wait(1.5);
    // The level-up has made way for the card with the player's name. The callback must wait until
    // that is closed too, or the result would come up over it.
    CHECK(player.sees("txt_role_playername"));
    CHECK(over == 0);
    player.wait(3);
    player.tapAt({10, 300});
    player.wait(1);
    CHECK(over == 1);
    // Nothing is new now, and nothing is shown.
    tips->setIsCanGetExp(false);
    // The callback has to come even when there is nothing to tell, as whoever waits for it would
    // otherwise never go on.
    tips->show({MatchSystem::club, 1, true}, [&] { ++over; });
    player.wait(0.2);
    CHECK(over == 2);
    tips->remove();
}
