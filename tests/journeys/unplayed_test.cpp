// The sixth match of a day that nobody has played, by touches: it brings its winner nothing, and says only what is true.
#include "game/general/message_dialogs.h"
#include "game/rules/clubs.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
// 0.8 of a day is 69120 seconds, or 19 hours and 12 minutes. The whole days before it make it a
// date and not just an hour.
constexpr double evening =
    (20000 + 0.8) * 86400; // 19:12, when all sessions of the phone-fee contest are open
constexpr const char *bridge = "13301002", *booth = "13401001";
constexpr const char *chipsBack = "102033", *nothingTaken = "102035";

struct Winner : Journey {
    Winner() { program->app.setWallTime(evening); }
    // In whatever lobby that is; in that of the game with a friend.
    void begin(const BarePhone& other) {
        // What is on the screen decides. The main lobby has no button for this, so the request is
        // sent directly and its record carried into the loading screen. A lobby with cards is
        // tapped in the middle across, 175 below the centre of the card area. Otherwise there is a
        // start button.
        if (sees("btn_mainui_cue"))
            return net<Net_friend>().applyStartBattle(
                Value::of({{"uid", other.uid}}), [](const Value&, const Value& record) {
                    leaveThroughLoading("friendGame", {friendRoom, record});
                });
        for (const char* cards : {"area_mainGrand", "area_mainPhonefee"}) {
            const gameui::UIBase* area = find(cards);
            if (!area) continue;
            const Box box = area->getLocalRect();
            const double middle = (box.left + box.right) / 2;
            return tapAt(area->getNode()->localToScreen({middle, (box.top + box.bottom) / 2 + 175}));
        }
        tap("btn_readyStart_start");
    }
};
} // namespace

// Doctest runs the whole case anew for each SUBCASE, so player and args are fresh each time. A
// subcase only picks the lobby, the other side's request and the toast to expect; the match after
// it is the same for all.
TEST_CASE("a match that was over too soon, once too often, names chips only where some come back") {
    Winner player;
    std::string ready, apply;
    const char* tip = nothingTaken;
    const Value args = Value::of();
    int entries = 0; // of today
    SUBCASE("the ladder") {
        ready = "ladderReady", apply = "play.applyLadder";
    }
    SUBCASE("among friends") {
        ready = "main", apply = "play.friendApply";
        args.set("level", 9);
    }
    SUBCASE("the grand prix") {
        ready = "grandReady", apply = "play.applyGrand";
        args.set("id", bridge);
    }
    SUBCASE("the phone-fee contest, free") {
        ready = "phoneFeeReady", apply = "play.applyPhonefee";
        args.set("phonefeeId", booth);
    }
    SUBCASE("the phone-fee contest, for its fee") {
        ready = "phoneFeeReady", apply = "play.applyPhonefee";
        args.set("phonefeeId", booth);
        // With two entries of today used up the next one costs its fee. That is the one case in
        // which chips come back, and so the one with the other toast.
        entries = 2, tip = chipsBack;
    }
    player.open("main");
    REQUIRE(player.awaits("btn_mainui_cue"));
    // Five hasty matches are already on the books, which makes this one the sixth. It must stand
    // there before the match begins.
    player.kept().part("hasty").set("num", 5);
    player.kept().part("phonefee")["used"].set(booth, entries);
    leaveFor(ready);
    player.wait(8);
    // Read before the match is entered: a fee taken at the door must be back by the end, or the
    // comparison below fails.
    const double before = userInfo().getCurNumByType("chip");
    const int exp = userInfo().getExp();
    BarePhone other;
    other.plays = false;
    player.wait(1);
    // The uid is known only after the login, so it can't be set in the subcase.
    if (ready == "main") args.set("uid", userInfo().getUid());
    other.play(apply, args);
    player.begin(other);
    REQUIRE(player.awaits("cut_powerBar_cue", 40));
    player.wait(9);
    REQUIRE(other.isPlaying());
    // Whoever loses all chips is said to have lost them to the winner.
    player.server->players.find(other.uid)->info().set("chip", 400);
    other.ask("play.give_up");
    REQUIRE(player.awaits("txt_pushTips_content", 20));
    CHECK(player.textOf("txt_pushTips_content") ==
          textkeys::replace(Config_dialog::getPushTipsData(tip).text));
    REQUIRE(player.awaits("btn_resultBg_left", 20));
    player.wait(6);
    // Two subcases share a request; the entries keep their pictures apart, as play.applyPhonefee0
    // and play.applyPhonefee2.
    player.shoot("unplayed_" + apply + std::to_string(entries));
    CHECK(userInfo().getCurNumByType("chip") == before);
    CHECK(userInfo().getExp() == exp);
    player.checkPurse();
    // Only the grand prix has the numbers and the button that are looked at from here on.
    if (ready != "grandReady") return;
    for (const char* line : {"1", "2"}) {
        CHECK(player.textOf(std::string("fnt_result_grand_num_") + line + "_1") == "0");
        CHECK(player.textOf(std::string("fnt_result_grand_num_") + line + "_4") == "0");
    }
    CHECK_FALSE(player.sees("btn_result_grand_final"));
}
