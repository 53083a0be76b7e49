// What the player owns is the same here and on the server, whatever happened on the way.
#include "game/session/config_reward.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"
#include "game/session/net_profile.h"
#include "game/session/net_props.h"
#include "game/session/net_shop.h"
#include "game/session/net_vipsystem.h"
#include "game/session/user_info.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"

namespace {

// Each case changes things through ask(), which sends a request over a line that breaks now and
// then, and then lets compare() hold the game's numbers against the server's record. A request
// that was carried out twice, or carried out but not noticed by the game, shows up there as a
// difference.
struct Owner : Journey {

    // Asks, with the line breaking every other time, and waits for the answer. Gives the error, or nothing.
    template <class F> Value ask(F request) {
        // A text marks that nothing has come yet. The callback replaces it with the error or with
        // nothing, which ends the loop below; after 600 steps of 0.1, a minute, the text itself is
        // returned and fails a check for isNothing().
        Value error = "no answer";
        request([&error](const Value& refused, const Value&) { error = refused; });
        // Calls number 2, 4, 6 and so on are cut, 0.03 seconds after they were sent, so that the
        // break falls while the request is under way.
        if (asked++ % 2) {
            wait(0.03);
            network->cut();
        }
        for (int i = 0; i < 600 && error.isText(); ++i) wait(0.1);
        return error;
    }

    void compare() {
        const Value info = kept().info();
        for (const char* key : {"gem", "chip", "ticket", "piece", "masterTicket", "liveness", "lv", "exp"}) {
            CAPTURE(key);
            CHECK(userInfo().getCurNumByType(key) == info[key].number());
        }
        CHECK(userInfo().getNickname() == info["nickname"].text());
        // The server may keep more lives than the game shows, so its number is capped at maxLife
        // before the two are compared.
        CHECK(net<Net_famousNewZel>().getLife() ==
              std::min(kept().part("famous")["life"].whole(), Net_famousNewZel::maxLife));
        const Value stacks = kept().part("props");
        CHECK(net<Net_props>().getPropsList().size() == static_cast<size_t>(stacks.size()));
        // Stacks are matched by their index, not by their place in the list, since the two sides
        // needn't have the same order. The server's list counts from 1.
        for (const PropPtr& prop : net<Net_props>().getPropsList())
            for (int i = 1; i <= stacks.size(); ++i)
                if (stacks[i]["index"].whole() == prop->index) CHECK(stacks[i]["num"].whole() == prop->num);
        const Value cues = kept().part("cues");
        for (int i = 1; i <= cues.size(); ++i) {
            const CuePtr cue = net<Net_newCue>().getCueByID(cues[i]["id"].text());
            // The pointer is used in the next lines, so a cue missing in the game has to end the
            // case here.
            REQUIRE(cue);
            CHECK(cue->isOwned);
            CHECK(cue->lv == cues[i]["lv"].whole());
            CHECK(cue->exp == cues[i]["exp"].whole());
            CHECK(cue->quality == cues[i]["quality"].whole());
            // Power is worked out on each side by its own code, from level, quality and worn
            // parts. Equal fields with unequal power would mean that the two rules have drifted
            // apart.
            CHECK(cue->power() == WornCue(cues[i], kept().part("equips")).power());
        }
        for (const Value& piece : kept().part("equips").table()->list())
            CHECK(net<Net_newEquip>().getEquipByUid(piece["index"].whole()));
    }

    int asked = 0;
};

} // namespace

TEST_CASE("a week of opening, rising, renaming and buying leaves the same numbers on both sides") {
    Owner player;
    // Set before enter(), so that the player comes in with the belongings this case uses up.
    player.server->settings.grown = true;
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.compare();

    using Done = GameNet::Callback;
    const std::string cue = userInfo().getCurCue();
    // From the second day on there are five requests a day, an odd number, so the cuts change
    // places: the gift box goes through whole on day 2 and is cut on day 3.
    for (int day = 1; day <= 7; ++day) {
        CAPTURE(day);
        const auto& props = net<Net_props>().getPropsList();
        // Looked up afresh each day, as using a box changes the list. There must be one left on
        // each of the seven days.
        const PropPtr box = *std::find_if(props.begin(), props.end(),
                                          [](const PropPtr& one) { return one->indexType == "giftBox"; });
        CHECK(player
                  .ask([&](Done done) {
                      net<Net_props>().useProps(Value::of({{"indexType", "giftBox"}, {"index", box->index}}),
                                                std::move(done));
                  })
                  .isNothing());
        CHECK(player.ask([&](Done done) { net<Net_profile>().getDailyReward(std::move(done)); }).isNothing());
        CHECK(player.ask([&](Done done) { net<Net_shop>().buyLife(std::move(done)); }).isNothing());
        if (day == 1)
            CHECK(
                player.ask([&](Done done) { net<Net_newCue>().advance(cue, std::move(done)); }).isNothing());
        const CuePtr own = net<Net_newCue>().getCueByID(cue);
        // The game raises the cue first and the server is then told how much experience that took.
        // At a need of 100 the offer is 57, so one day alone doesn't fill a level, but two do.
        const int used = own->upgradeCue(own->needExp() / 2 + 7);
        CHECK(player.ask([&](Done done) { net<Net_newCue>().cueUpgrade(cue, used, std::move(done)); })
                  .isNothing());
        // No request is sent for this: game and server each book the same match by their own
        // rules, and compare() shows whether these agree.
        userInfo().updateExp(MatchSystem::club, 3, true);
        gainExp(player.kept(), MatchSystem::club, 3, true);
        const Value renamed = player.ask(
            [&](Done done) { net<Net_profile>().resetNickname("Day" + std::to_string(day), std::move(done)); });
        // Days 2 to 7 must be refused, and a refused name must leave no trace in the game; so the
        // name is still "Day1" at the end.
        CHECK(renamed.isNothing() == (day == 1)); // once a week
        player.compare();
        if (day == 3) {
            player.start();
            player.enter();
            REQUIRE(player.awaits("btn_mainui_cue"));
            // After a new start the game has only what the server gave it, so anything it had
            // merely counted for itself would be missing now.
            player.compare();
        }
    }
    CHECK(userInfo().getNickname() == "Day1");
}

TEST_CASE("what isn't there can't be used, and changes nothing") {
    Owner player;
    player.server->settings.grown = true;
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue"));
    const double gems = userInfo().getCurNumByType("gem");
    using Done = GameNet::Callback;
    // The order of the rows matters: the same reward is asked for twice, and only the second time
    // may be refused.
    const struct {
        const char* cmd;
        Value args;
        int code;
    } refused[] = {
        {"props.useProps", Value::of({{"indexType", "giftBox"}, {"index", 999}}), errors::noProp},
        {"props.useProps", Value::of({{"indexType", "renameCard"}, {"index", 0}, {"nickname", "Ann"}}),
         errors::noProp},
        {"userProfile.resetNickName", Value::of({{"nickname", "a\x01"}}), 310202},
        {"userProfile.setHeadIcon", Value::of({{"commodityCode", "../x"}}), errors::badArguments},
        {"cue.cueLevelUp", Value::of({{"cueID", "10401099"}, {"exp", -5}}), errors::badArguments},
        {"cue.tecPortion", Value::of({{"cueID", "10401099"}, {"tecPortion", Value::of({{"nPow", 9999}})}}),
         errors::badArguments},
        {"shop.buyShopID", Value::of({{"shopId", "16101001"}}), errors::badArguments},
        {"vip.getVipDailyReward", {}, 0}, // once
        {"vip.getVipDailyReward", {}, errors::takenAlready},
    };
    for (const auto& one : refused) {
        CAPTURE(one.cmd);
        // Sent by the command's name, past the game's own methods, so that arguments they might
        // never send reach the server.
        const Value error =
            player.ask([&](Done done) { net<UserInfo>().sendRequest(std::move(done), one.cmd, one.args); });
        // No error counts as 0, which is what the one row that succeeds expects. That row is the
        // eighth request, so its line is cut, and the ninth must still hear that the reward is
        // taken.
        CHECK(error.whole() == one.code);
    }
    // gems was read from the game before the requests; the server must still have the same number
    // after all of them.
    CHECK(player.kept().info()["gem"].number() == gems);
}
