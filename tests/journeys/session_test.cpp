// What lives as long as the player, whatever screen is open.
#include "game/frame/by_key.h"
#include "game/frame/data.h"
#include "game/frame/dialog.h"
#include "game/frame/server_time.h"
#include "game/session/auto_msg.h"
#include "game/session/badges.h"
#include "game/session/net_guide.h"
#include "game/session/net_profile.h"
#include "game/session/reward_queue.h"
#include "game/session/role_report.h"
#include "game/session/user_info.h"
#include "server/game/clock.h"
#include "tests/journeys/journey.h"

TEST_CASE("red points follow the server's counts and the player's own doing") {
    Journey player;
    player.arrive();
    Logic_autoMsg& points = net<Logic_autoMsg>();
    std::string told;
    // A capital letter means that a point went on, a small one that it went out.
    points.evMail.add([&](bool on) { told += on ? 'M' : 'm'; });
    points.evMTask.add([&](bool on) { told += on ? 'T' : 't'; });
    points.evDTask.add([&](bool on) { told += on ? 'D' : 'd'; });
    points.evTask.add([&](bool on) { told += on ? 'A' : 'a'; });
    player.server->push(userInfo().getUid(), "push.push",
                        Value::of({{"head", Value::of({{"finishDailyTaskNum", 1}})}}));
    player.wait(0.5);
    // The push holds a daily count only, yet all four events report: mail and main tasks out,
    // daily tasks and tasks as a whole lit.
    CHECK(told == "mtDA");
    points.decreaseAmt("DTask", 1);
    CHECK(told == "mtDAd");
    // The count is at 0 already, so taking one more away changes nothing and tells nobody.
    points.decreaseAmt("DTask", 1);
    CHECK(told == "mtDAd");
}

TEST_CASE("what a request module has asked before a login is answered to nobody") {
    Journey player;
    player.closeNews();
    int answers = 0;
    net<Net_profile>().getStatInfo([&](const Value&, const Value&) { ++answers; });
    // Cleared before any time has passed, so the answer can only come when its module is gone. The
    // callback must not run then.
    GameNetManager::clearNets();
    player.wait(1);
    CHECK(answers == 0);
}

TEST_CASE("a badge is lit while one of those that it holds is") {
    Journey player;
    player.arrive();
    std::string seen;
    Removable screen;
    badges().set("backpack.props", true);
    // watch reports the present state at once. The parent is lit because props was set before, and
    // equips is not, hence "Be".
    badges().watch("backpack", screen, [&](bool lit) { seen += lit ? 'B' : 'b'; });
    badges().watch("backpack.equips", screen, [&](bool lit) { seen += lit ? 'E' : 'e'; });
    CHECK(seen == "Be");
    // Only E is added by these three lines. The parent was lit by props and stays lit through
    // equips, and "backpacker" merely begins with the same letters without belonging to it.
    badges().set("backpack.equips", true);
    badges().set("backpack.props", false);
    badges().set("backpacker", true);
    CHECK(seen == "BeE");
    badges().set("backpack.equips", false);
    CHECK(seen == "BeEbe");
    screen.remove();
    // The callbacks ended with the screen, but the badge itself goes on changing.
    badges().set("backpack", true);
    CHECK(seen == "BeEbe");
    CHECK(badges().isLit("backpack"));
}

TEST_CASE("who shows a badge keeps it until it goes out") {
    Journey player;
    player.arrive();
    Removable screen;
    int shown = 0;
    badges().set("backpack", true);
    // mine remembers what this watcher added last. The old share is taken off before the new one
    // is added, so being told the same state twice would not count twice. This needs the same
    // lambda object to be kept between calls.
    badges().watch("backpack", screen, [&shown, mine = 0](bool lit) mutable {
        shown -= std::exchange(mine, lit);
        shown += mine;
    });
    CHECK(shown == 1);
    badges().set("backpack", false);
    CHECK(shown == 0);
}

TEST_CASE("a countdown to a moment of the server's clock is right after a night") {
    Journey player;
    player.program->app.setWallTime(1.7e9);
    // The server speaks in milliseconds: 1.8e12 is 1.8e9 seconds, far ahead of the phone's 1.7e9.
    player.server->scripted["userProfile.getServerNowtime"] = Value::of({{"nowTime", 1.8e12}});
    player.arrive();
    net<Net_serverTime>().ask();
    player.wait(1);
    // The second that was waited is included, so the clock runs on after the answer. At this size
    // the epsilon allows about 0.18 seconds.
    CHECK(serverTime() == doctest::Approx(1.8e9 + 1).epsilon(1e-10));

    std::vector<int> seconds;
    countDownTo(serverTime() + 30000, app().root(), [&](int left) { seconds.push_back(left); });
    player.wait(1.5);
    CHECK(seconds == std::vector<int>{30000, 29999});
    player.server->scripted["userProfile.getServerNowtime"] = Value::of({{"nowTime", 1.8e12 + 2.5e6 + 28e6}});
    player.sleep(28000);
    // 30000 less 1.5 waited and 28000 slept leaves 1998.5, which is told as the next whole second.
    CHECK(seconds.back() == 1999);
    player.wait(2000);
    CHECK(seconds.back() == 0);
    // After telling 0 the countdown must fall silent, so the number of calls may not grow any
    // more.
    const size_t count = seconds.size();
    player.wait(5);
    CHECK(seconds.size() == count);
    CHECK(player.phone.asked.empty());
}

TEST_CASE("a phone whose clock is set during play still has the server's time") {
    Journey player;
    player.arrive();
    for (const double by : {5000, -9000}) {
        const double before = serverTime();
        // What is added to the phone's clock is taken from serverAhead, so the sum of the two
        // stays the same and only the phone seems to jump.
        serverAhead -= by;
        player.program->app.setWallTime(player.program->app.wallTime() + by);
        player.wait(3);
        CHECK(serverTime() == doctest::Approx(before + 3).epsilon(1e-10));
    }
    // This value outlives the case, so it is put back for those that follow.
    serverAhead = 0;
}

TEST_CASE("numbers that no honest server tells end and overflow nothing") {
    for (const double odd : {-1e300, 1e300}) {
        CAPTURE(odd);
        Journey player;
        player.server->scripted = {
            {"userProfile.getServerNowtime", Value::of({{"nowTime", odd}, {"zone", odd}})},
            {"task.clubTask", withData(Value::of({{"clubTaskId", "11401008"}, {"num", odd}}))}};
        player.open("clubReady");
        REQUIRE(player.awaits("txt_mainClub_task_desc"));
        CHECK(secondsUntil(odd) >= 0);
        // The zone in the answer is just as odd, but may move the house time by no more than one
        // day from the phone's clock.
        CHECK(std::abs(houseTime() - player.program->app.wallTime()) <= 86400);

        // A real prize from the game's own tables, so that the number of times is the only odd
        // thing in the answer.
        const Value prizes = Value::list({GameConfig::readData("global.idIndex.monthCheckIn")[1][1]});
        player.server->scripted["userProfile.getMonthCheckInInfo"] =
            withData(Value::of({{"times", odd}, {"gameList", prizes}}));
        openDialog("Dialog_signInMonth");
        CHECK(player.awaits("btn_signin_month_get"));
        player.wait(1);
    }
}

TEST_CASE("what was learnt is marked once, and an error holds nobody up") {
    Journey player;
    player.arrive();
    int done = 0;
    const auto next = [&] { ++done; };
    player.server->scripted["guide.finishGameGuide"] = Value::of({{"err", 1002}});
    // The error still calls next, so the player goes on, but the guide is not marked as ended and
    // can be marked again later.
    mark("17203001", next);
    player.wait(0.5);
    CHECK(done == 1);
    CHECK(!userInfo().getIsGuideEnd("17203001"));
    player.server->scripted.erase("guide.finishGameGuide");
    mark("17203001", next);
    player.wait(0.5);
    CHECK(done == 2);
    CHECK(userInfo().getIsGuideEnd("17203001"));
    mark("17203001", next);
    // Checked without a wait: a guide that has ended is not asked about again, and next is called
    // before mark returns.
    CHECK(done == 3);
}

TEST_CASE("rewards are shown when the match is over, one after the other") {
    Journey player;
    player.arrive();
    // A tip stands in for the pop-up while there is none.
    const auto isShown = [&] {
        return player.sees("txt_pushTips_content") || dialogManager().find("Dialog_rechargeRewardPop");
    };
    // While this pointer lives, rewards are queued and not shown. Letting go of it below, after
    // the match's screen was left, sets them free.
    std::shared_ptr<void> match = net<RewardQueue>().hold();
    showRewards(Value::of());
    showRewards(Value::of());
    player.wait(1);
    CHECK(!isShown());
    leaveFor("main");
    match = nullptr;
    player.wait(1);
    CHECK(isShown());
}

TEST_CASE("stores are told who plays, each in its own words") {
    Journey player;
    player.arrive();
    config().platform = "Android";
    player.program->bridge.sdks = {"QIHU", "UC", "U8"};
    // Arriving may have made calls of its own, which must not be counted.
    player.program->bridge.calls.clear();
    reportRole(RoleMoment::entered);
    // Put back before the checks, as a failed REQUIRE leaves the case at once and later cases
    // would run with the wrong platform.
    config().platform = "win32";
    const auto& calls = player.program->bridge.calls;
    REQUIRE(calls.size() == 2); // U8 only in its own build
    CHECK(calls[0].method == "updateUserInfo");
    CHECK(calls[0].arguments[0].value() == "enterServer");
    CHECK(calls[0].arguments[3].value() == userInfo().getUid());
    CHECK(calls[1].arguments[1].value() == userInfo().getNickname());
}
