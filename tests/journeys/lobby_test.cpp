// The lobby: what a player sees most.
#include "engine/view/textkeys.h"
#include "game/frame/by_key.h"
#include "game/frame/dialog.h"
#include "game/general/config_dialog.h"
#include "game/lobby/scene_main.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"
#include "tests/server/game/bare_phone.h"

namespace {
// Drives the lobby through taps, drags and server messages, and checks what it shows, what it
// costs to draw and what it pays out. Most cases start from a Guest, who is already in the lobby
// when the constructor returns. They then change the state on the player's side through
// userInfo(), or on the server through kept(), scripted and push(), and often call
// leaveFor("main") to have the lobby opened afresh. Where chips are paid, the player's purse is
// compared with the server's, so that a sum counted on one side alone is noticed.
struct Guest : Journey {
    // The server is set before enter(), so that the setting holds from the player's first request.
    // The wait for the cue button makes sure that a case never starts on a half-built lobby.
    explicit Guest(int width = 0) : Journey("GUEST", width) {
        server->settings.grown = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
    }

    // Takes a tap, and says so.
    void checkThatItWorks() {
        REQUIRE(awaits("s9_mainui_ball_01_bg", 6));
        wait(1.5);
        CHECK(!sees("txt_connect"));
        // This ball answers with a tip and not with another page, so the tap can be proved without
        // leaving the lobby. The tip is closed again below, so that the next call can't mistake an
        // old one for its own.
        tapAt(middle(*find("btn_mainui_ball_04")));
        wait(1);
        CHECK(sees("txt_pushTips_content"));
        closeDialog("Dialog_pushTips");
        wait(0.5);
    }
};
} // namespace

TEST_CASE("the modes, their doors, and what isn't open yet") {
    Guest player;
    player.wait(1.5);
    player.shoot("lobby");
    // One step draws a frame of the resting lobby, and the count read next is for that frame, not
    // for the screenshot.
    player.program->host.step(Journey::aFrame());
    CHECK(display().canvas.statistics().calls <= 40);

    player.tap("btn_mainui_ball_01");
    REQUIRE(player.awaits("btn_skipHInt_02"));
    player.wait(1);
    player.shoot("lobby_campaign");
    player.tapAt({30, 30}); // beside the two ways
    player.wait(1);
    CHECK(!player.sees("btn_skipHInt_02"));
    player.checkThatItWorks();
}

TEST_CASE("the fullest pages over the lobby are cheap to draw") {
    Journey player;
    player.come();
    // The question for a new name lies over the player's card.
    for (const char* door : {"btn_mainui_firstpay", "btn_titleGeneral_player_info", "btn_role_changename"}) {
        CAPTURE(door);
        player.tap(door);
        player.wait(5); // until what moves has come to rest
        CHECK(dialogManager().isAnyOpen());
        player.program->host.step(Journey::aFrame());
        CHECK(display().canvas.statistics().calls <= 40);
        // The player's card stays open here, because the next door, the button for a new name,
        // lies on it. Going back now would take that button away before the loop can tap it.
        if (player.sees("btn_role_changename")) continue;
        dialogManager().goBack();
        player.wait(2);
    }
}

TEST_CASE("behind dialogs the lobby stands still, and goes on when the last one has gone") {
    Journey player;
    player.come();
    // Of sixty frames.
    const auto drawn = [&] {
        player.wait(2);
        player.program->host.step(Journey::aFrame());
        int count = 0;
        for (int i = 0; i < 60; ++i) {
            // Sixty steps of a sixtieth make one second. render(true) adds to the count only when
            // something was drawn, so a lobby in motion comes near 60 and one that stands still
            // near 0.
            player.program->app.frame(1.0 / 60);
            count += display().render(true);
        }
        return count;
    };
    CHECK(drawn() > 50);
    openDialog("Dialog_option");
    CHECK(drawn() < 5);
    openDialog("Dialog_mail");
    CHECK(drawn() < 5);
    closeDialog("Dialog_mail");
    // One dialog is still open after the other has closed, so the lobby may not start moving yet:
    // only the last one to go sets it free.
    CHECK(drawn() < 5);
    closeDialog("Dialog_option");
    CHECK(drawn() > 50);
    openDialog("Dialog_option");
    player.wait(0.1);
    // The dialog doesn't get to close in the usual way here. If only an orderly close let the
    // lobby go on, the new one would stand still for good.
    leaveFor("main"); // which cuts it
    CHECK(drawn() > 50);
}

TEST_CASE("the room moves with a finger that began on a ball, and goes back no farther than its ends") {
    Guest player(1136);
    player.wait(1);
    const gameui::UIBase& table = *player.find("pos_mainui");
    const gameui::UIBase& window = *player.find("area_mainui_0");
    const double room = table.getPosition().x, sky = window.getPosition().x;
    const Point ball = player.middle(*player.find("btn_mainui_ball_03"));
    const auto drag = [&](double by) {
        player.touch(SDL_FINGERDOWN, ball);
        // Ten small moves, as from a real finger: with -100 each goes 10 to the left. One big jump
        // wouldn't show how the drag is told from a tap on the way.
        for (int i = 1; i <= 10; ++i) player.touch(SDL_FINGERMOTION, {ball.x + by * i / 10, ball.y});
        player.shoot("lobby_dragged");
        player.touch(SDL_FINGERUP, {ball.x + by, ball.y});
    };
    drag(-100);
    CHECK(table.getPosition().x == doctest::Approx(room - 87).epsilon(0.1)); // 13 of them decided it
    // The view in the window follows at a fifth of the room's pace, which gives depth: when the
    // room has gone 87 to the left, the view has gone about 17.
    CHECK(window.getPosition().x - sky == doctest::Approx((table.getPosition().x - room) / 5));
    // The finger went down and came up over a ball, yet once the drag is decided it must not count
    // as a tap too.
    CHECK(!player.sees("txt_pushTips_content"));
    // From about -87 this would carry the room far to the right of where it began. The start is
    // its end on that side, so after a second to settle it must be back there exactly.
    drag(400);
    player.wait(1);
    CHECK(table.getPosition().x == doctest::Approx(room));
}

TEST_CASE("first and tenth evening: whatever fails or stays silent, the lobby works") {
    Guest player;
    player.wait(2);
    const auto evening = [&](bool isFirst) {
        CAPTURE(isFirst);
        // The mark is set on the player's side before the lobby opens: unset for the first
        // evening, set for a later one, so that both ways of opening are walked.
        userInfo().get("guide").set("17199001", !isFirst);
        REQUIRE(leaveFor("main"));
        player.checkThatItWorks();
    };
    const Value refusal = Value::of({{"err", 9999}});
    for (const char* cmd :
         {"userProfile.dailyRewards", "userProfile.getMonthCheckInInfo", "userProfile.getWeekCheckInInfo",
          "guide.finishGameGuide", "recharge.checkPlayerOrderList", "vip.getLv", "vip.resComplement",
          "vip.rewardInfoByLv", "vip.getReward", "vip.getVipDailyRewardStatus", "reward.freeBoxStatus",
          "friend.statusFriend"}) {
        CAPTURE(cmd);
        for (const Value& answer : {refusal, Value()}) {
            // The whole table is replaced, so just one command fails at a time and the rest answer
            // as usual. Twelve commands, a refusal or an empty answer, and two evenings make 48
            // openings.
            player.server->scripted = {{cmd, answer}};
            evening(true);
            evening(false);
        }
    }
}

TEST_CASE("what was paid for and never arrived comes once, however often the lobby opens") {
    Guest player;
    player.wait(2);
    const double chips = userInfo().getCurNumByType("chip");
    const auto order = [](bool isPaid) {
        return Value::of({{"rechargeID", "16303001"}, {"isPaid", isPaid}});
    };
    player.kept().part("orders").set("a1", order(true));
    player.kept().part("orders").set("a2", order(false));
    // The openings follow each other after 0.3, so a new one can ask for the orders while the
    // delivery begun by the last is still under way. That is where a double payment would come
    // from.
    for (int i = 0; i < 3; ++i) {
        leaveFor("main");
        player.wait(0.3);
    }
    player.kept().part("orders")["a2"].set("isPaid", true); // the store took its time
    player.wait(8);
    // An order leaves the table when it is delivered, so an empty table means that a1 came and
    // that a2 came too once it was paid.
    CHECK(player.kept().part("orders").table()->fields().empty());
    CHECK(userInfo().getCurNumByType("chip") > chips);
    CHECK(userInfo().getCurNumByType("chip") == player.kept().info()["chip"].number());
}

TEST_CASE("as the player comes in the VIP level is asked for once, and then what it brings") {
    Journey player;
    std::map<std::string, int> asked;
    // Added before come(), or the first requests would go uncounted. The handle is kept in a
    // variable to the end of the case, so that the listener stays for as long as the counting goes
    // on.
    const Handle listener = netManager().evOnRequest.add(
        [&](const NetManager::Requests&, const std::string& cmd) { ++asked[cmd]; });
    player.come();
    player.wait(10);
    CHECK(asked["vip.getLv"] == 1);
    CHECK(asked["vip.rewardInfoByLv"] > 0);
}

TEST_CASE("the ticker shows one line after the other, and breaks on none") {
    Guest player;
    player.wait(2);
    const auto news = [&](const Value& data) {
        player.server->push(userInfo().getUid(), "broadcast", Value::of({{"data", data}}));
    };
    // A text key, a separator, format signs, a line break and a control character: whatever the
    // ticker does with its own texts, it must not do with a name.
    const std::string strange = "${NONE}|%s%d\n\x7f";
    news(Value::of({{"id", "12701001"}, {"nickname", strange}}));
    news(Value::of({{"id", "99999999"}, {"nickname", "Ann"}})); // unknown
    news(Value::of({{"id", "12706001"}, {"nickname", "Ann"}})); // it names what she found
    news({});                                                   // nothing at all
    news(Value::of({{"id", "12701002"}, {"nickname", std::string(300, 'W')}}));
    news(Value::of({{"id", "12706001"}, {"nickname", "Ann"}, {"desc1", 5}}));
    player.wait(3);
    player.shoot("ticker");
    // The signs are still there as they were typed, so the name was put into the line as plain
    // text and not read as a format.
    CHECK(player.textOf("txt_mainui_menu_notice").find("%s%d") != std::string::npos);
    player.wait(8);
    player.shoot("ticker_long");
    CHECK(player.textOf("txt_mainui_menu_notice").find("WWW") != std::string::npos);
    REQUIRE(player.sees("s9_mainui_menu_notice_bg_02"));
    for (int i = 0; i < 60 && player.textOf("txt_mainui_menu_notice").find("Ann") == std::string::npos; ++i)
        player.wait(1);
    // Of the lines about Ann, this is the one that came with both a name and a desc1, so both gaps
    // are filled: with Ann and with 5.
    CHECK(player.textOf("txt_mainui_menu_notice") == format("${ID_00000034}", {"Ann", 5}));
    player.wait(9);
    CHECK(!player.sees("s9_mainui_menu_notice_bg_02"));
}

TEST_CASE("the day's tasks are paid for once, and their points open the chests") {
    Guest player;
    player.wait(4);
    // Set on the server before the page opens, so that the list already has something to claim
    // when it is first shown.
    player.kept().part("tasks")["today"].set("clubWin", 2);
    player.tap("btn_mainui_task");
    REQUIRE(player.awaits("btn_task_get"));
    player.wait(1.5);
    player.shoot("tasks");
    const auto claimFirst = [&] {
        const gameui::UIBase& list = *player.find("ver_taskFrame_dailyTask");
        const Box box = list.getLocalRect();
        // Hits the button of the top row by its place: 90 in from the list's right edge and 48
        // from its top, turned from the list's measure into the screen's. As claimed rows make
        // way, the same spot serves for the next one.
        player.tapAt(list.getNode()->localToScreen({box.right - 90, box.top + 48}));
        REQUIRE(player.awaits("btn_frameTreasure"));
        player.wait(2);
        player.shoot("tasks_reward");
        while (player.sees("btn_frameTreasure")) player.tap("btn_frameTreasure"), player.wait(1);
    };
    // Fetched before the claims but read after them: it shares the server's table, so the points
    // and marks below are the new ones.
    const Value tasks = player.kept().part("tasks");
    while (player.sees("btn_task_get")) claimFirst();
    player.shoot("tasks_claimed");
    CHECK(tasks["points"].whole() >= 50);
    CHECK(tasks["takenToday"]["13101011"].truth()); // four others: the list knew when they were enough
    CHECK(player.textOf("fnt_taskFrame_liveness") == std::to_string(tasks["points"].whole()));

    const auto tapChest = [&](const char* place) {
        player.tapAt(player.find(place)->getNode()->localToScreen({0, 0}));
        player.wait(2);
    };
    tapChest("cont_taskFrame_act_treasure_1");
    CHECK(tasks["boxes"][1].truth());
    REQUIRE(player.sees("btn_frameTreasure"));
    while (player.sees("btn_frameTreasure")) player.tap("btn_frameTreasure"), player.wait(1);
    // The same chest again: the second tap must bring a tip and no reward.
    tapChest("cont_taskFrame_act_treasure_1");
    CHECK(player.sees("txt_pushTips_content"));
    player.shoot("tasks_chest");
    CHECK(userInfo().getCurNumByType("chip") == player.kept().info()["chip"].number());

    player.tap("ckb_taskFrame_tag_mainTask");
    player.wait(1);
    player.shoot("tasks_career");
    // Sent past the page, whose buttons wouldn't offer them, so the server itself has to refuse.
    // The rows lean on what came before: the first task and chest 1 count as taken only because
    // they were claimed above.
    const struct {
        const char *cmd, *argument;
        Value value;
        int error;
    } refused[] = {
        {"task.dailyTaskReward", "dailyTaskId", "13101001", errors::takenAlready},
        {"task.dailyTaskReward", "dailyTaskId", "13120801", errors::badArguments}, // of the career
        {"task.mainTaskReward", "taskId", "../x", errors::badArguments},
        {"task.dailyTaskPointReward", "boxId", 1, errors::takenAlready},
        {"task.dailyTaskPointReward", "boxId", 5, 130111}, // too few points
        {"task.dailyTaskPointReward", "boxId", 6, errors::badArguments},
    };
    for (const auto& one : refused) {
        CAPTURE(one.cmd);
        CAPTURE(one.value);
        int told = 0;
        userInfo().sendQuietly([&](const Value& error, const Value&) { told = error.whole(); }, one.cmd,
                               Value::of({{one.argument, one.value}}));
        player.wait(0.2);
        CHECK(told == one.error);
    }
    player.tap("btn_pop_main_close");
    player.wait(1);
    CHECK(!player.sees("txt_taskFrame_null"));
}

TEST_CASE("everybody in the lobby reads of a ring that somebody has won") {
    Guest player;
    BarePhone other;
    player.wait(2);
    const Player& winner = *player.server->players.find(other.uid);
    winner.info().set("nickname", "Ann");
    winner.part("master")["masterRingCanReceive"].set("3", true);
    other.ask("master.receiveRing", Value::of({{"city", 3}}));
    // If this one were announced too, a second line would follow the first and the bar would still
    // be there at the last check.
    other.ask("master.receiveRing", Value::of({{"city", 3}})); // refused, and no news
    player.wait(2);
    CHECK(player.textOf("txt_mainui_menu_notice") == format("${BROADCAST_MASTER_RING_3}", {"Ann"}));
    player.shoot("ticker_ring");
    player.wait(9);
    CHECK(!player.sees("s9_mainui_menu_notice_bg_02"));
}

TEST_CASE("what can be had is on the lobby's buttons, and why") {
    Guest player;
    player.wait(2);
    const auto comeBack = [&] {
        leaveFor("main");
        player.wait(2);
    };
    CHECK(player.sees("btn_titleGeneral_vip")); // a VIP's crown
    CHECK(!player.sees("btn_titleGeneral_unvip"));
    CHECK(player.sees("btn_mainui_cueGift"));
    CHECK(player.textOf("txt_lottery_free") == format("${MAIN_FREE}", {}));

    userInfo().set("isFirstOpenRewardBox", Value::list({true, true, true}));
    player.server->scripted["reward.freeBoxStatus"] = Value::of({{"data", Value::of({{"time", 3600000}})}});
    comeBack();
    CHECK(player.textOf("txt_lottery_free") == format("${MAIN_TICKET}", {}));

    // The change is made in a copy and then set as a whole. The button must go on that set alone,
    // without the lobby being opened again as above.
    const Value packs = userInfo().get("yearGiftStatus").clone();
    packs["15201001"].set("status", "offline");
    userInfo().set("yearGiftStatus", packs);
    CHECK(!player.sees("btn_mainui_newYear"));
    CHECK(player.sees("btn_mainui_cueGift"));
}

TEST_CASE("the calendar's button comes, and goes with its badge when it is told to") {
    Guest player;
    const auto scene = std::make_shared<Scene_main>();
    int came = 0;
    // Hiding before initFirstPayBtn() has to be harmless, and must not keep the button from coming
    // afterwards.
    scene->playFirstPayBtnHideFX(); // it isn't there yet
    scene->initFirstPayBtn([&] { ++came; });
    player.wait(1);
    CHECK(player.sees("btn_mainui_firstpay"));
    scene->playFirstPayBtnHideFX(); // while it comes
    player.film("calendar_goes", 10, 0.1);
    player.wait(1);
    CHECK(came == 1);
    for (const char* part : {"btn_mainui_firstpay", "cont_mainui_firstpay_act_newmsg"})
        CHECK(!scene->symbols()[part].isVisible());
    // The scene was made by hand and lies over the guest's lobby, so the case has to take it away
    // itself.
    scene->remove();
}

TEST_CASE("the board opens by itself for what the player hasn't seen on it, and not again") {
    Guest player;
    const Value notice = Value::of({{"title", "Tonight"}, {"content", "The band plays until two."}});
    player.server->news = Value::list({Value::of({{"notice", notice}})});
    // Starts the program anew against the same server and tells whether the board came by itself
    // within the wait. What has been seen must therefore outlast a restart.
    const auto opens = [&] {
        player.start();
        config().debugcfg.set("isLogIn", false);
        player.enter();
        return player.awaits("btn_notice_close", 12);
    };
    const auto marksNews = [&] {
        // The badge shows by having something hung into it. Only to be asked while the board is
        // open, since the result of find() is used unchecked.
        return !player.find("cont_notice_news_act_newmsg")->getNode()->children().empty();
    };
    REQUIRE(opens());
    player.wait(1);
    player.tap("btn_notice_close");
    CHECK(opens()); // the notices weren't looked at
    player.wait(1);
    player.shoot("lobby_news_unread");
    CHECK(marksNews());
    // Only looking at the notices' own tab counts as having seen them; closing the board, as
    // above, doesn't. After this the next start must stay quiet.
    player.tap("ckb_notice_option_right");
    player.wait(2);
    player.shoot("lobby_news_read");
    CHECK(!marksNews());
    CHECK(!opens());
}
