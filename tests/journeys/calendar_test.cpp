// The check-ins: the month's calendar and the first seven days.
#include "game/frame/by_key.h"
#include "game/session/user_info.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"

#include <cmath>

namespace {
// A player who has arrived in the lobby with the check-ins switched on. The setting is changed
// before arriving, as the boards open by themselves on the way in.
struct Visitor : Journey {
    Visitor() {
        program->app.setWallTime(program->app.wallTime()); // the clock is the test's own, however busy the machine is
        config().debugcfg.set("noCalendar", false);
        arrive();
        wait(1);
    }
    int times() { return kept().part("monthSignIn")["times"].whole(); }
    void close(const char* button) {
        tap(button);
        wait(1);
    }
    // What the card beside the calendar announces.
    static std::string next(gameui::UIBase& in) {
        // The label with this name yields its text; any other widget yields the joined texts of
        // its children. Without such a label the result is empty, which means that nothing is
        // announced.
        if (in.name() == "txt_signin_month_number") return dynamic_cast<gameui::Label&>(in).getText();
        std::string text;
        for (const gameui::UIPtr& child : in.getChilds()) text += next(*child);
        return text;
    }
};
} // namespace

TEST_CASE("the first day: the calendar opens, and the first week over it") {
    Visitor player;
    REQUIRE(player.awaits("btn_signIn7_general_sign", 15));
    player.wait(1);
    player.shoot("week");
    player.tap("btn_signIn7_general_sign");
    player.wait(2);
    player.shoot("week_reward");
    player.tap("btn_frameTreasure");
    player.wait(2);
    player.shoot("week_taken");
    // The first week's board lies over the calendar and has to go before the calendar's button can
    // be tapped.
    player.close("btn_pop_7sign_close");
    player.shoot("month");
    player.tap("btn_signin_month_get");
    player.wait(3);
    player.tap("btn_frameTreasure");
    player.wait(2);
    player.shoot("month_taken");
    CHECK(player.times() == 1);
    player.close("btn_signin_month_close");
    player.shoot("lobby_signed");
}

TEST_CASE("a week: each claim once, though refused, unanswered or cut, and midnight turns the boards over") {
    Visitor player;
    REQUIRE(player.awaits("btn_signIn7_general_sign", 15));
    const auto week = [&] { return player.kept().part("weekSignIn")["claimed"]; };
    const auto take = [&](const char* button) {
        player.tap(button);
        player.wait(3);
        player.tap("btn_frameTreasure");
        player.wait(2);
    };
    // Sets the clock three seconds before the next midnight and lets eight pass. From 100000, for
    // example, it goes to 172797, and midnight is at 172800.
    const auto nextDay = [&] {
        App& life = player.program->app;
        life.setWallTime(life.wallTime() + 86400 - std::fmod(life.wallTime(), 86400) - 3);
        player.wait(8);
    };
    constexpr const char *weekClaim = "userProfile.weekCheckInConfirm",
                         *monthClaim = "userProfile.monthCheckInConfirm";

    // A refused claim must not be booked, and the same button has to work again afterwards.
    player.server->scripted = {{weekClaim, Value::of({{"err", 9999}})}};
    player.tap("btn_signIn7_general_sign");
    player.wait(2);
    CHECK(!week()[1].truth());
    player.server->scripted = {};
    take("btn_signIn7_general_sign");
    CHECK(week()[1].truth());

    nextDay(); // the board is still open
    player.tap("btn_signIn7_general_sign");
    player.wait(0.015);
    // The second day's claim must still be booked, and its reward shown, once the line is back.
    // The third day stays unclaimed, so a repeated request counts once.
    player.network->cut(); // with the answer on its way
    player.wait(6);
    player.tap("btn_frameTreasure");
    player.wait(2);
    CHECK(week()[2].truth());
    CHECK(!week()[3].truth());
    player.close("btn_pop_7sign_close");

    take("btn_signin_month_get");
    CHECK(player.times() == 1);
    nextDay();
    player.shoot("month_midnight");
    player.server->scripted = {{monthClaim, Value::of({{"err", 9999}})}};
    player.tap("btn_signin_month_get");
    player.wait(2);
    CHECK(player.times() == 1);
    player.server->scripted = {};
    player.tap("btn_signin_month_get");
    // Just long enough for the claim to leave the phone. The game that starts next has to find it
    // booked, once: times goes from 1 to 2.
    player.wait(0.03);
    player.start(); // killed right after the tap
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue", 20));
    player.wait(3);
    CHECK(player.times() == 2);
    player.checkPurse();
}

TEST_CASE("on a month's last day the next one's first reward is announced") {
    Visitor player;
    const Value prizes =
        Value::list({"16002538", "16004551", "16001001"}); // 2,000 chips, 200 pieces, 10 gems
    // With two check-ins on the 27th the third prize is next, 10 gems. On the 28th no day is left,
    // so the next month's first prize is announced, whether two or three were taken. On the 27th
    // with all three taken nothing is left to announce.
    const struct {
        int day, times;
        const char* reward;
    } boards[] = {
        {20876, 2, "10"}, {20877, 2, "2,000"}, {20877, 3, "2,000"}, {20876, 3, ""}}; // 27 and 28 February
    for (const auto& [day, times, reward] : boards) {
        // Half a day is added to land at noon, well away from either midnight.
        player.program->app.setWallTime((day + 0.5) * 86400);
        player.wait(8);
        // A calendar that is already open goes first, so that the one read below is made from this
        // row's times and prizes.
        closeDialog("Dialog_signInMonth");
        player.wait(1);
        openDialog("Dialog_signInMonth",
                   {Value::of({{"isCheckIn", true}, {"times", times}, {"gameList", prizes}})});
        player.wait(2);
        CHECK(player.next(*player.find("cont_signin_month_reward")) == reward);
    }
}
