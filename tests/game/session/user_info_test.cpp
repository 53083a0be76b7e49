/*
 * A UserInfo is changed by server totals, earned amounts and single fields, and its events write
 * into a string or a number that is compared at the end. That way one comparison covers the
 * values, how often they were told and in which order. The last test follows the chips on to the
 * platform's achievement call, which a recording host catches.
 */
#include "game/session/user_info.h"

#include "engine/host/recordinghost.h"
#include "game/base/config.h"
#include "tests/game/session/packaged.h"

#include <doctest/doctest.h>

TEST_CASE_FIXTURE(Packaged, "totals and amounts are booked by their keys, and told") {
    UserInfo& user = userInfo();
    std::string told;
    // Each telling adds the event's letter and the whole number, so c100c-30 means chips told as
    // 100 and then as -30.
    const auto listen = [&](Event<double>& event, char name) {
        event.add([&told, name](double now) { told += name + std::to_string(static_cast<int>(now)); });
    };
    listen(user.evChip, 'c'), listen(user.evVipDay, 'd'), listen(user.evVipState, 'v');
    listen(user.evGrandTicket, 't');

    struct Case {
        const char* key;
        double total, amount; // what the server says, then what is earned
        double after;
        const char* told;
    };
    // An amount can mean different things: chips may fall below zero, 2 days add 48 hours to 48,
    // the VIP level is replaced by 1, and a score of 10 less 30 stops at 0.
    const Case cases[] = {
        {"chip", 100, -130, -30, "c100c-30"}, {"vipDay", 48, 2, 96, "d48d96"}, // hours, and days
        {"vipLv", 3, 1, 1, "v3v1"},           {"coin", 7, 5, 7, ""},           // never earned by amount
        {"masterTicket", 7, 2, 2, "t2"},                                       // never told as a total
        {"grandScore", 10, -30, 0, ""},       {"uid", 7, 7, 0, ""},
    };
    for (const Case& one : cases) {
        CAPTURE(one.key);
        told.clear();
        user.updateUserInfo(Value::of({{one.key, one.total}}));
        user.testAddCurrency(one.key, one.amount);
        CHECK(user.getCurNumByType(one.key) == one.after);
        CHECK(told == one.told);
    }
    // The vipLv case left the player a VIP; false from the server must end that.
    user.updateUserInfo(Value::of({{"vipLv", false}}));
    CHECK(!user.getVipState());
}

TEST_CASE_FIXTURE(Packaged, "any field is followed by its key, and some by an event of their own") {
    UserInfo& user = userInfo();
    std::string told;
    user.changed("ring").add([&](const Value& ring) { told += ring.text(); });
    user.evSignIn.add([&](bool done) { told += done ? "A" : "a"; });
    user.evSignIn7.add([&](bool done) { told += done ? "W" : "w"; });
    user.evFirstRecharge.add([&](bool) { told += "f"; });
    user.evGiftStatus.add([&](const Value& ids) { told += std::to_string(ids.size()); });
    CHECK(user.getCurRing() == "12599001");
    user.set("ring", "12501001");
    user.set("isWeekSignIn", true);
    user.set("isMonthSignIn", true);
    user.setIsFirstRecharge(), user.setIsFirstRecharge();
    user.setGiftPackStatus("x"), user.setGiftPackStatus("y");
    // After the ring, evSignIn is false with only the week's flag set and true once both are. The
    // second recharge call tells nothing, and the gift ids pile up, hence the sizes 1 and 2.
    CHECK(told == "12501001WaAf12");

    CHECK(!user.getIsFirstOpenChestBox(1)); // unknown
    user.setIsFirstOpenChestBox(1, false);
    CHECK(user.getIsFirstOpenChestBox(1));
    // Six battles in club 3 are enough for the 5 asked for below, and must not count for club 4.
    for (int i = 0; i < 6; ++i) user.addClubBattle(3);
    CHECK(user.getIsCanGoOn(3, 5));
    CHECK(!user.getIsCanGoOn(4, 5));
}

TEST_CASE_FIXTURE(Packaged, "levels are told once, however many a match brings") {
    UserInfo& user = userInfo();
    int levels = 0;
    // Two tellings would leave 203, so a plain 3 proves that level 2 was passed without one.
    user.evLv.add([&](int lv) { levels = levels * 100 + lv; });
    // Enough to leave the first level and the second, and 3 more, which must remain as the new
    // level's experience.
    user.setExp(user.getUpgradeExp() + PlayerLevel{2}.needExp() + 3);
    CHECK(levels == 3);
    CHECK(user.getExp() == 3);
    CHECK(user.updateExp(MatchSystem::club, 8, true) > 0);
}

TEST_CASE_FIXTURE(Packaged, "the store's service hears once of a player who has many chips") {
    RecordingHost host(app);
    host.sdks = {"GOOGLEPLAY"};
    config().platform = "Android";
    records::byID("13205001")["basicData"].set("gmsAchievementId", "rich");
    // The second number is the count of calls so far: it rises at 50'000 and stays 1 when the
    // chips fall below that and climb again.
    for (const auto& [chips, told] :
         {std::pair(3000, 0u), {49'999, 0u}, {50'000, 1u}, {49'000, 1u}, {60'000, 1u}}) {
        userInfo().updateUserInfo(Value::of({{"chip", chips}}));
        REQUIRE(host.calls.size() == told);
    }
    CHECK(host.calls[0].method == "unlockAchievement");
    CHECK(host.calls[0].arguments[0].value().text() == "rich");
    // Records and config don't belong to the fixture, so they are put back for the tests that
    // follow.
    records::byID("13205001")["basicData"].set("gmsAchievementId", "");
    config() = Config();
}
