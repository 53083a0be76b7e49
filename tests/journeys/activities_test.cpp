// The lobby's board of events: steps, a window of certain hours, swaps and gift codes.
#include "game/frame/by_key.h"
#include "game/frame/server_time.h"
#include "game/session/badges.h"
#include "game/session/net_activity.h"
#include "game/session/net_props.h"
#include "server/game/activities.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/web_server.h"

namespace {
// The keys of two events, in the account's activities as in the client's statuses.
constexpr const char *wins = "15001002", *night = "15001003";

// A player already in the lobby, on a clock that starts at a known hour and weekday. Time and
// codes are set before come(), so the first requests already meet them.
struct EventGuest : Journey {
    EventGuest() {
        program->app.setWallTime(1798027200); // noon, on a Wednesday
        server->settings.codes = Value::of(
            {{"SUMMER26", Value::of({{"uses", 1}})}, {"GONE", Value::of({{"until", "2020-01-01"}})}});
        come();
    }
    // The Value shares its table with the server's account: a set on it changes what the server
    // pays by, without the client being told.
    Value state(const char* id) { return kept().part("activities")[id]; }

    // To ten seconds before that hour of the server's day, or of the next one; then it comes while the phone is awake.
    void waitUntil(int hour) {
        // At noon, waitUntil(20) gives 72000 - 43200 = 28800 seconds: 28790 are slept and 20 spent
        // awake, which ends at ten past the hour in seconds. Ten seconds or less would leave no
        // time to sleep, so the next day is taken.
        int left = hour * 3600 - static_cast<int>(houseTime()) % 86400;
        if (left <= 10) left += 86400;
        sleep(left - 10);
        wait(20);
    }
    // Those below the edge are brought up by a finger.
    void openBoard(int entry = 1) {
        tap("btn_mainui_notice");
        wait(2);
        const gameui::UIBase& list = *find("lpl_notice_left");
        // Rows are 84 high and four of them fit: entry 6 has 2 * 84 = 168 to be scrolled away,
        // entries 1 to 4 nothing.
        const double hidden = std::max(0, entry - 4) * 84.0;
        const Point low = middle(list), high{low.x, low.y - hidden - 12};
        if (hidden > 0) {
            touch(SDL_FINGERDOWN, low);
            // The way is cut into 20 moves, as a finger would make it, instead of one jump.
            for (int i = 1; i <= 20; ++i) touch(SDL_FINGERMOTION, {low.x, low.y + (high.y - low.y) * i / 20});
            // The finger rests before it lifts, so it leaves the list without speed that could
            // carry it past the row.
            wait(0.5);
            touch(SDL_FINGERUP, high);
            wait(1);
        }
        // The middle of the row, less what was scrolled: entry 6 is tapped at 504 - 42 - 168 =
        // 294, and so is every entry from the fourth on.
        tapIn("lpl_notice_left", {100, 84.0 * entry - 42 - hidden});
        wait(0.5);
    }
    // The button of the first step, below the banner and its text.
    void collectFirst() { tapIn("scr_notice_is_new", {525, 335}); }
    // At least one reward must appear, so a collect that did nothing fails here. A tap can bring
    // up the next one, hence the loop.
    void closeRewards() {
        REQUIRE(awaits("btn_frameTreasure"));
        while (sees("btn_frameTreasure")) tap("btn_frameTreasure"), wait(1);
    }
};
} // namespace

TEST_CASE("a step that is reached pays once, and what the week leaves comes by mail") {
    EventGuest player;
    // Written before the board opens, so that the board already shows the step as reached.
    player.state(wins).set("count", 3);
    player.openBoard();
    player.shoot("events_wins");
    const double chips = userInfo().getCurNumByType("chip");
    player.collectFirst();
    player.closeRewards();
    player.shoot("events_taken");
    CHECK(player.state(wins)["taken"][1].truth());
    CHECK(!player.state(wins)["taken"][2].truth());
    CHECK(userInfo().getCurNumByType("chip") > chips);
    // The client must show what the server booked, not only more than before.
    CHECK(userInfo().getCurNumByType("chip") == player.kept().info()["chip"].number());
    CHECK(badges().isLit("notice")); // the other one

    const int mails = player.kept().part("mails").size();
    // Eight days are longer than a week, so a week's end lies within them on whatever weekday this
    // starts.
    player.sleep(8 * 86400);
    leaveFor("main");
    player.wait(2);
    CHECK(player.kept().part("mails").size() == mails + 1);
    // The new week starts counting from nothing, although the player never came back to the board.
    CHECK(player.state(wins)["count"].whole() == 0);
}

TEST_CASE("a window opens for who waits in the lobby, and what was left in it comes by mail") {
    EventGuest player;
    player.waitUntil(20);
    // The lobby is entered before the hour and then left alone: the later changes of status must
    // come without another visit.
    leaveFor("main");
    player.wait(5);
    CHECK(net<Net_activity>().statuses()[night]["scheduleArr"][1]["status"].whole() == Net_activity::ahead);
    player.openBoard(4);
    player.shoot("events_night");
    player.waitUntil(21);
    CHECK(net<Net_activity>().statuses()[night]["scheduleArr"][1]["status"].whole() == Net_activity::reached);
    player.shoot("events_night_open");
    const int mails = player.kept().part("mails").size();
    // Nothing was collected, so the closing window sends its one letter, and the status already
    // speaks of the next evening.
    player.waitUntil(23);
    CHECK(net<Net_activity>().statuses()[night]["scheduleArr"][1]["status"].whole() == Net_activity::ahead);
    CHECK(player.kept().part("mails").size() == mails + 1);

    // The phone sleeps through the next day's opening.
    player.sleep(22.5 * 3600);
    player.wait(10);
    CHECK(net<Net_activity>().statuses()[night]["scheduleArr"][1]["status"].whole() == Net_activity::reached);
    player.collectFirst();
    player.closeRewards();
    player.waitUntil(23);
    // This time the reward was collected, so closing the window must not send a second letter.
    CHECK(player.kept().part("mails").size() == mails + 1);
}

TEST_CASE("news whose pictures come late are listed once, by the tab that is open then") {
    EventGuest player;
    WebServer web("pictures.test");
    web.frames.cancel(); // it answers when it is told to
    // All three share one picture address, so a single picture could hold up the whole list.
    const Value news = Value::list();
    for (const char* tag : {"first", "second", "third"})
        news.add(Value::of({{"tag", tag}, {"imgUrl", Value::of({{"icon", "http://pictures.test/a.png"}})}}));
    player.server->news = news;
    player.tap("btn_mainui_notice");
    player.wait(2);
    const auto listed = [&] {
        return dynamic_cast<gameui::ListViewPanel2&>(*player.find("lpl_notice_left")).getItems().size();
    };
    // Counted while the events' tab is open, to compare with at the end.
    const size_t events = listed();
    // The news tab is opened twice before any picture has come. Both openings are still waiting
    // when the answers arrive, and only one may fill the list.
    for (const char* tab : {"ckb_notice_option_right", "ckb_notice_option_left", "ckb_notice_option_right"}) {
        player.tap(tab);
        player.wait(0.5);
    }
    const auto answer = [&] {
        // Server and game take turns for 60 * 0.05 = 3 seconds, since neither moves on by itself.
        for (int i = 0; i < 60; ++i) web.step(), player.wait(0.05);
    };
    answer();
    // Three and not six: the first opening must not add its news to those of the second.
    CHECK(listed() == 3);
    player.shoot("events_news");
    player.tap("ckb_notice_option_left");
    answer();
    // Answers that arrive under the other tab must not put news among the events.
    CHECK(listed() == events);
}

TEST_CASE("ribbons are swapped, as long as there are enough") {
    EventGuest player;
    // The ribbons are given on the server's side only; the game has to start and enter again to
    // learn of them.
    for (int i = 0; i < 7; ++i) giveReward(player.kept(), "16017026");
    player.server->players.save();
    player.start();
    player.enter();
    player.wait(4);
    const int before = net<Net_props>().getPropsCount("luckyPieces");
    player.openBoard(5);
    player.shoot("events_swap");
    player.collectFirst();
    player.closeRewards();
    player.shoot("events_swapped");
    CHECK(net<Net_props>().getPropsCount("luckyPieces") == before - 3);
    // The same count from the server's account, over all stacks; one without a num counts as 1.
    int left = 0;
    for (const Value& one : player.kept().part("props").table()->list())
        if (one["indexType"].text() == "luckyPieces") left += one["num"].whole(1);
    CHECK(left == before - 3);
}

TEST_CASE("a gift code brings a letter once, and says what is wrong with others") {
    EventGuest player;
    player.openBoard(6); // the sale comes on Friday
    const int mails = player.kept().part("mails").size();
    // Returns what the dialog reads after the attempt, so each check below compares a message and
    // not a state.
    const auto redeem = [&](const char* code) {
        player.type("cont_noticeEventCDK_input", code);
        player.tap("btn_noticeEventCDK_exchange");
        player.wait(0.5);
        return player.textOf("txt_noticeEventCDK_desc");
    };
    const auto said = [](const char* key) { return textkeys::replace(key); };
    CHECK(redeem("") == said("${CDK_EMPTY}"));
    player.type("cont_noticeEventCDK_input", "WINTER26");
    // Row six is scrolled to the bottom and is tapped again there. The typed code must outlive
    // that: an emptied field would be answered with CDK_EMPTY.
    player.tapIn("lpl_notice_left", {100, 294}); // its event once more
    player.tap("btn_noticeEventCDK_exchange");
    player.wait(0.5);
    CHECK(player.textOf("txt_noticeEventCDK_desc") == said("${CDK_WRONG}"));
    CHECK(redeem("SUMMER 26") == said("${CDK_BLANKS}"));
    CHECK(redeem("WINTER26") == said("${CDK_WRONG}"));
    CHECK(redeem("GONE") == said("${CDK_EXPIRED}"));
    player.type("cont_noticeEventCDK_input", "S");
    player.wait(0.1);
    CHECK(!player.sees("txt_noticeEventCDK_desc")); // nothing is wrong with the next one yet
    // None of the refused codes may have brought a letter.
    CHECK(player.kept().part("mails").size() == mails);
    // Small letters and a blank at the end are accepted, while the blank inside SUMMER 26 was
    // refused.
    CHECK(redeem("summer26 ") == said("${CDK_DONE}"));
    player.shoot("events_code");
    // Whoever has the code already is told so, even though its single use is gone as well.
    CHECK(redeem("SUMMER26") == said("${CDK_REDEEMED}"));
    CHECK(player.kept().part("mails").size() == mails + 1);

    // Only the player's own record is cleared. The code's one use stays spent, which now is the
    // reason that counts.
    player.kept().part("codes").table()->clear(); // as somebody else
    CHECK(redeem("SUMMER26") == said("${CDK_USED}"));
    player.tap("btn_notice_close");
    player.wait(1);
    CHECK(!player.sees("s9_noticeEventCDK_is"));
}

TEST_CASE("a code whose answer is lost brings its letter once, also when the game is killed") {
    EventGuest player;
    // These codes carry neither uses nor until, so nothing but the player's own record stops a
    // second letter.
    player.server->settings.codes =
        Value::of({{"CUT", Value::of()}, {"KILLED", Value::of()}, {"SILENT", Value::of()}});
    const int mails = player.kept().part("mails").size();
    const auto redeem = [&](const char* code) {
        player.openBoard(6);
        player.type("cont_noticeEventCDK_input", code);
        player.tap("btn_noticeEventCDK_exchange");
        // Just long enough for the request to leave; the caller breaks the line or ends the game
        // before the answer is dealt with.
        player.wait(0.015);
    };
    redeem("CUT");
    player.network->cut();
    player.wait(6);
    // The player must read that it worked, not that the code was redeemed before, although the
    // request may reach the server twice.
    CHECK(player.textOf("txt_noticeEventCDK_desc") == textkeys::replace("${CDK_DONE}"));
    CHECK(player.kept().part("mails").size() == mails + 1);
    player.tap("btn_notice_close");
    player.wait(1);

    // An empty Value as the answer stands for none at all, so the dialog is left waiting on a line
    // that still looks alive.
    player.server->scripted = {{"cdk.exchangeCDK", Value()}};
    redeem("SILENT");
    player.wait(2);
    // The script goes before the line is cut, so that the request made after the reconnect gets a
    // real answer.
    player.server->scripted = {};
    player.network->cut();
    player.wait(6);
    CHECK(player.textOf("txt_noticeEventCDK_desc") == textkeys::replace("${CDK_DONE}"));
    CHECK(player.kept().part("mails").size() == mails + 2);
    player.tap("btn_notice_close");
    player.wait(1);

    redeem("KILLED");
    player.start();
    player.come();
    // The game may have ended before or after the booking. Both are fine, as long as code and
    // letter agree: the truth counts as 1 letter, otherwise 0.
    const bool isRedeemed = player.kept().part("codes")["KILLED"].truth();
    CHECK(player.kept().part("mails").size() == mails + 2 + isRedeemed);
}

TEST_CASE("an option opens the day's reward, and the older list of events") {
    // A plain Journey is enough here, since these dialogs are opened by name and need no event,
    // hour or code.
    Journey player;
    player.open("Dialog_dailyReward");
    REQUIRE(player.awaits("btn_loginReward_getReward"));
    player.wait(2);
    player.shoot("old_dailyreward");
    CHECK(player.textOf("fnt_loginReward_num_chip") == "x500");
    player.tap("btn_loginReward_getReward");
    player.wait(1);
    CHECK(!player.sees("btn_loginReward_getReward"));
    player.open("Dialog_activity");
    REQUIRE(player.awaits("txt_notice_1"));
    player.wait(1);
    player.shoot("old_activities");
    CHECK(player.sees("s9_notice_line"));
    player.tap("btn_notice_close");
    player.wait(1);
    CHECK(player.sees("btn_mainui_cue"));
}

// Each answer of the server may be a refusal, or never come; and the game may end right after it was booked.
TEST_CASE("a board whose requests fail stays a board, and nothing is paid twice") {
    EventGuest player;
    player.state(wins).set("count", 1);
    for (const char* cmd : {"activities.activitiesCompleteStatus", "activities.getOnlineActivities",
                            "activities.getShowActivitiesList", "activities.activityCompleteFun",
                            "task.dailyTask", "task.mainTask", "task.dailyTaskReward"})
        for (const Value& answer : {failed(130111), Value()}) {
            // Seven commands with two answers each make 14 rounds, and each opens both dialogs.
            // They share one account, so a payment gone wrong in an early round still shows at the
            // end.
            CAPTURE(cmd);
            player.server->scripted = {{cmd, answer}};
            // Entering the lobby anew lets its own requests fail too, before a dialog is opened.
            leaveFor("main");
            player.wait(2);
            for (const char* dialog : {"Dialog_notice", "Dialog_task"}) {
                openDialog(dialog, {1});
                player.wait(1.5);
                // The std::string makes this compare the text; two plain literals would compare
                // addresses.
                if (dialog == std::string("Dialog_notice") && player.sees("btn_noticeEventConditions_get"))
                    player.collectFirst();
                // The server recovers while the dialog is still open, so a late or repeated
                // request meets a real answer. The failure is set again below for the second
                // dialog.
                player.server->scripted.clear();
                player.wait(1);
                closeDialog(dialog);
                player.wait(1);
                while (player.sees("btn_frameTreasure")) player.tap("btn_frameTreasure"), player.wait(1);
                player.server->scripted = {{cmd, answer}};
            }
        }
    player.server->scripted.clear();
    // A reward paid twice, or shown without being booked, would set the two totals apart.
    CHECK(userInfo().getCurNumByType("chip") == player.kept().info()["chip"].number());

    player.state(wins).set("count", 3);
    leaveFor("main");
    player.wait(3);
    // Read from the server's account, as the client will be gone before it hears of the payment.
    const double before = player.kept().info()["gem"].number();
    net<Net_activity>().activityComplete(Value::of({{"eventID", wins}, {"scheduleID", 1}}), nullptr);
    player.wait(0.015); // it is on its way when the game ends
    player.start();
    player.enter();
    player.wait(4);
    const double gems = userInfo().getCurNumByType("gem");
    CHECK(gems == player.kept().info()["gem"].number());
    int told = 0;
    // The same step is asked for once more. told stays 0 unless the server answers with an error.
    net<Net_activity>().activityComplete(Value::of({{"eventID", wins}, {"scheduleID", 1}}),
                                         [&](const Value& error, const Value&) { told = error.whole(); });
    player.wait(0.5);
    // Either order of booking and ending is allowed: if the gems rose, the second request must be
    // refused as taken; if they didn't, it must not be.
    CHECK((told == errors::takenAlready) == (gems > before));
}

TEST_CASE("the day's tasks begin anew while their page is open") {
    EventGuest player;
    // Two wins make a task ready to collect, so the page has something that midnight must take
    // away.
    player.kept().part("tasks")["today"].set("clubWin", 2);
    player.server->scripted = {{"task.dailyTask", failed(errors::notSaved)},
                               {"task.mainTask", failed(errors::notSaved)}};
    openDialog("Dialog_task", {1});
    REQUIRE(player.awaits("txt_taskFrame_failed"));
    player.shoot("tasks_failed");
    player.server->scripted = {};
    player.wait(4); // until the tip has gone
    // Choosing the tab asks again, now without the scripted failures, and the failure text must
    // give way to the tasks.
    player.tap("ckb_taskFrame_tag_dailyTask");
    REQUIRE(player.awaits("btn_task_get"));
    CHECK(!player.sees("txt_taskFrame_failed"));
    // Noon and 43200 seconds less 10 is 23:59:50, so the wait of 20 crosses midnight with the page
    // open.
    player.program->app.setWallTime(1798027200 + 43200 - 10); // almost midnight
    player.wait(20);
    CHECK(!player.sees("btn_task_get"));
    CHECK(player.sees("btn_task_go"));
    CHECK(player.textOf("fnt_taskFrame_liveness") == "0");
}
