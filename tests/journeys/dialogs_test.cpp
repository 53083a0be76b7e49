// What opens from the lobby beside the tables: mail, notices, ranks, settings.
#include "engine/io/files.h"
#include "engine/view/texture.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/recycling_list.h"
#include "game/frame/by_key.h"
#include "game/frame/dialog.h"
#include "game/session/badges.h"
#include "game/session/net_friend.h"
#include "game/session/user_info.h"
#include "server/game/mails.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/web_server.h"

namespace {
// The lobby's dialogs are opened one after another, with prepared server data behind them, and
// checked for what they show and keep. Visitor logs in a grown player and waits for the lobby; its
// open() opens a dialog by key and gives it time to appear, and it hides the open() of Journey,
// which goes to a whole screen. Some tests write into the server's own records, others script its
// answers. Both have to happen before the dialog that asks for them is opened.
struct Visitor : Journey {
    Visitor() {
        server->settings.grown = true;
        enter();
        REQUIRE(awaits("btn_mainui_cue"));
        wait(2);
    }

    void open(const std::string& key, const Args& args = {}) {
        openDialog(key, args);
        wait(1.5);
    }
};
} // namespace

TEST_CASE("a mail is claimed once, however often it is tapped, and shows what was written") {
    Visitor player;
    // A text with a key to translate, a format sign and a colour code. It has to appear letter by
    // letter, so none of them may be acted upon.
    const std::string strange = "${OK} %s |cffff0000 你好";
    const Value reward = Value::list({Given{"chip", "16102601", "16102601", 500, true}.entry()});
    const Value mails = player.kept().part("mails");
    mails.add(Value::of({{"id", 77},
                         {"mailFrom", strange},
                         {"mailtitle", strange},
                         {"mailDesc", strange + std::string(600, 'w')},
                         {"mailIcon", "2"},
                         {"time", "2026-12-20"},
                         {"reward", reward},
                         {"del", true}}));
    player.open("Dialog_mail");
    player.shoot("mail");
    const double chips = userInfo().getCurNumByType("chip");
    player.tap("btn_mail_get"); // the last one
    player.wait(1);
    player.shoot("mail_details");
    CHECK(player.textOf("txt_mailDetails_sender") == strange);
    // The slow line makes the second tap fall into the time before the first answer has come.
    player.network->weather.delay = 0.3;
    // The place is remembered, because the button may no longer be found for the second tap.
    const Point button = player.middle(*player.find("btn_mailDetails_confirm"));
    player.tapAt(button);
    player.tapAt(button);
    player.wait(3);
    // Two taps, one reward: 500 more and not 1,000. The next check compares the client's sum with
    // the server's.
    CHECK(userInfo().getCurNumByType("chip") == chips + 500);
    CHECK(userInfo().getCurNumByType("chip") == player.kept().info()["chip"].number());
    // Another mail is still waiting, so the badge stays lit until that one is claimed too.
    CHECK(badges().isLit("mail"));
    player.network->weather.delay = 0.01;
    player.tap("btn_mail_get");
    player.tap("btn_mailDetails_confirm");
    player.wait(2);
    CHECK(!badges().isLit("mail"));
    player.shoot("mail_none");
}

TEST_CASE("notices bring pictures, which are fetched once, and nothing else") {
    Visitor player;
    WebServer web("pictures");
    const auto notice = [](const char* title, const char* banner) {
        const Value words = Value::of(
            {{"tag", title}, {"title", title}, {"content", "${OK} %s " + std::string(400, 'w')}});
        // The second key is shaped like a path that leads out of the folder. It must not become a
        // file, which the count of files below would show.
        return Value::of({{"notice", words}, {"imgUrl", Value::of({{"banner", banner}, {"../../x", banner}})}});
    };
    std::string banner;
    // A real picture from the game's own files, so that the first notice has something that can be
    // decoded.
    REQUIRE(files::read("res://ani/asset/dynamic/img/activity/banner_wins.png", banner));
    web.files = {{"/wins.png", banner}, {"/evil", "no picture at all"}};
    player.server->news = Value::list({notice("Seven wins", "http://pictures/wins.png"),
                                       notice("Broken", "http://pictures/evil"),
                                       notice("Local", "file:///etc/passwd")});
    player.open("Dialog_notice", {2});
    player.wait(1);
    player.shoot("notices");
    CHECK(files::exists("data://notice/banner1.jpg"));
    CHECK(files::list("data://notice").size() == 2); // with its address
    closeDialog("Dialog_notice");
    player.wait(1);
    // Forgets the requests of the first opening, so that only those of the second are seen below.
    web.asked.clear();
    player.open("Dialog_notice", {2});
    player.wait(1);
    // The good picture comes from the kept file. The bad one was never kept, so it is asked for
    // again, and the local address doesn't reach the web at all.
    CHECK(web.asked == "/evil ");
    player.tap("ckb_notice_option_left");
    player.wait(1);
    player.shoot("notices_events");
}

TEST_CASE("settings act at once and are kept") {
    Visitor player;
    player.open("Dialog_option");
    player.shoot("settings");
    // Nothing is written before the player changes something; a missing entry stands for the
    // default.
    CHECK(cache::getData("option")["music"].isNothing());
    player.tap("btn_mainOption_music_on");
    player.tap("ckb_mainOption_right");
    player.tap("ckb_mainOption_high");
    player.tap("btn_mainOption_exit");
    CHECK(player.wasAsked("${QUIT_GAME}"));
    player.tap("btn_pop_main_close");
    player.wait(1);
    // Opened a second time, so the button has to come from what was kept, not from the dialog's
    // own memory.
    player.open("Dialog_option");
    CHECK(player.sees("btn_mainOption_music_off"));
    player.shoot("settings_changed");
    const Value option = cache::getData("option");
    CHECK(option["music"] == false);
    CHECK(option["powerBarPos"] == 2);
    CHECK(option["slideSpeed"] == 3);
    // The button shows the present state: tapping the one for "off" turns the music on again.
    player.tap("btn_mainOption_music_off");
    CHECK(cache::getData("option")["music"] == true);
}

TEST_CASE("ranks: each board shows its own rows, among 10,000 players at once") {
    Visitor player;
    for (int i = 1; i <= 10000; ++i) player.server->players.create(false).info().set("chip", 1000000 + i);
    // The others hold 1,000,001 to 1,010,000 chips. Those from 1,009,001 upwards are 1,000
    // players, so this one stands at 1001; the half keeps the place free of a tie.
    player.kept().info().set("chip", 1009000.5);
    player.server->players.save();
    player.open("Dialog_rank"); // the day's, where nobody stands yet
    CHECK(player.sees("txt_rankFrame_null"));
    player.shoot("ranks");
    const gameui::UIBase& tab = *player.find("ckb_rankList"); // the last one
    const Point last = player.middle(tab);
    // A quarter of the way from the last tab towards y = 150: from y = 550 that would be 450.
    player.tapAt({last.x, last.y - (last.y - 150) / 4}); // the chips that players hold
    player.wait(1);
    player.shoot("ranks_chips");
    CHECK(!player.sees("txt_rankFrame_null"));
    CHECK(player.textOf("fnt_rankFrame_myRank") == "1001");
    player.tap("swh_rankFrame_info");
    player.wait(0.5);
    player.shoot("ranks_rules");
    closeDialog("Dialog_rank");

    // One board alone, with its hundred places; what there isn't is the nearest.
    player.open("Dialog_singleRank", {0});
    CHECK(player.sees("txt_rankFrameSmall_null"));
    player.shoot("ranks_single_nobody");
    player.tap("btn_popSmall_main_close");
    player.open("Dialog_singleRank", {4});
    player.wait(2);
    player.shoot("ranks_single");
    auto& list = dynamic_cast<gameui::ListViewPanel2&>(*player.find("ver_rankFrameSmall_r"));
    // The board is cut at a hundred rows, although more than 10,000 players hold chips.
    CHECK(list.getItems().size() == 100);
    list.setContainerPosition(100);
    player.shoot("ranks_single_end");
    player.tap("swh_rankFrameSmall_info");
    player.wait(0.5);
    player.shoot("ranks_single_rules");
    CHECK(!player.sees("ver_rankFrameSmall_r"));
    player.tap("btn_popSmall_main_close");
    player.wait(1);
    CHECK(!dialogManager().isAnyOpen());
}

// How long that takes is measured in bench/.
TEST_CASE("the longest pages end with their last row") {
    Visitor player;
    const Value friends = Value::of(), mails = Value::of(), events = Value::of(), tasks = Value::of();
    for (int i = 1; i <= 500; ++i) {
        const std::string name = "Friend " + std::to_string(i);
        friends.add(Value::of({{"uid", "f" + std::to_string(i)},
                               {"nickname", name},
                               {"head", "12601002"},
                               {"status", Value::of({{"type", i % 3 ? "main" : "offline"}})}}));
        mails.add(Value::of({{"id", i}, {"mailFrom", name}, {"mailtitle", name}, {"mailIcon", 1}, {"del", true}}));
    }
    for (int i = 0; i < 60; ++i) events.add(i % 2 ? "15001002" : "15001004");
    for (int i = 0; i < 200; ++i)
        tasks.add(Value::of({{"id", i % 2 ? "13101001" : "13101002"}, {"num", i % 3}, {"isReward", false}}));
    player.server->scripted = {
        {"friend.getList", Value::of({{"data", friends}})},
        {"mail.getMailList", Value::of({{"data", Value::of({{"mailList", mails}})}})},
        {"activities.getShowActivitiesList", Value::of({{"activities", events}})},
        {"task.dailyTask", withData(Value::of({{"dailyTask", tasks}, {"dailyTaskPoint", 30}}))}};
    // The friends are asked for here, before their dialog is opened.
    net<Net_friend>().updateFriendList([](const Value&, const Value&) {});
    player.wait(1);
    const std::tuple<const char*, const char*, size_t> pages[] = {{"Dialog_friend", "ver_friend_list", 500},
                                                                  {"Dialog_mail", "ver_mainFrame_long", 500},
                                                                  {"Dialog_notice", "lpl_notice_left", 60},
                                                                  {"Dialog_task", "ver_taskFrame_dailyTask", 200}};
    for (const auto& [dialog, name, count] : pages) {
        const std::string key = dialog;
        CAPTURE(key);
        player.open(key);
        player.wait(1);
        // One frame for each expected row: a list of 500 gets 500 frames, enough even if it adds a
        // single row in each.
        for (size_t row = 0; row < count; ++row)
            player.program->app.frame(Journey::aFrame()); // some fill one a frame
        gameui::UIBase& list = *player.find(name);
        // Two kinds of lists need two ways to find the end. A recycling list holds only the rows
        // around its position, so it is first moved to the last; the other kind holds all rows and
        // can simply be counted.
        if (auto* recycling = dynamic_cast<gameui::ListViewEx*>(&list)) {
            recycling->setCurPos(static_cast<int>(count));
            player.wait(0.5);
            // Without a single row there would be no last one to look at in the next line.
            REQUIRE(!recycling->items().empty());
            // Rows are numbered from 1, so the highest key equals the number of entries.
            CHECK(recycling->items().rbegin()->first == static_cast<int>(count));
            CHECK(recycling->items().size() < 30); // it keeps what is seen
        } else {
            CHECK(dynamic_cast<gameui::ItemPanel&>(list).getItems().size() == count);
        }
        player.shoot("many_" + key);
        closeDialog(key);
        player.wait(1);
    }
}

TEST_CASE("the back key closes whatever the lobby's doors open") {
    Visitor player;
    for (const char* dialog :
         {"Dialog_backPack", "Dialog_firstGift", "Dialog_friend", "Dialog_giftCard", "Dialog_grandRank", "Dialog_mail",
          "Dialog_newGift", "Dialog_notice", "Dialog_option", "Dialog_playerInfo", "Dialog_shop", "Dialog_slot",
          "Dialog_task", "Dialog_vipSystem"}) {
        CAPTURE(dialog);
        int gone = 0;
        openDialog(dialog, {1}, [&] { ++gone; });
        player.wait(2);
        // After two seconds the dialog must still be open; one that closed by itself would make
        // the back key's check worthless.
        CHECK(gone == 0);
        CHECK(dialogManager().goBack());
        player.wait(1.5);
        // The callback comes after the closing has run its course, and exactly once.
        CHECK(gone == 1);
    }
}
