/*
 * Shows the daily and career tasks, the bar of daily points with its chests, and the ways to where
 * a task is done. Answers are kept in data_ by tab, and the lists, the bar and the messages are
 * drawn from there. A claimed daily task or an opened chest is marked in that copy and redrawn
 * without asking again, while a career claim or any refusal fetches the list anew. Callbacks that
 * touch the page go through bound, but the won rewards are shown outside it.
 */
#include "game/tasks/dialog_task.h"

#include "framework/gameui/widgets.h"
#include "framework/motion/transition.h"
#include "game/frame/server_time.h"
#include "game/general/new_tips.h"
#include "game/session/badges.h"
#include "game/session/config_reward.h"
#include "game/session/reward_queue.h"
#include "game/tasks/net_task.h"
#include "game/tasks/widget_task.h"

#include <algorithm>

using gameui::ListViewPanel2;
using gameui::Switch;

namespace {
struct TabLook {
    const char *box, *list, *badge, *badgePlace, *tasks;
};
// Indexed by Tab, which starts at 1, so the first entry is an empty filler. The arrays by tab in
// the header leave their place 0 unused in the same way.
constexpr TabLook looks[] = {
    {},
    {"ckb_taskFrame_tag_dailyTask", "ver_taskFrame_dailyTask", "tasks.daily",
     "cont_taskFrame_dailyTask_act_newmsg", "dailyTask"},
    {"ckb_taskFrame_tag_mainTask", "ver_taskFrame_mainTask", "tasks.main",
     "cont_taskFrame_mainTask_act_newmsg", "mainTask"},
};

constexpr double barTime = 0.5, barStart = 16, barWay = 444;
constexpr const char *tooFew = "103002", *openedAlready = "103003"; // tips of a chest

struct Way {
    const char *where, *module;
};
constexpr Way modules[] = {{"club", "clubReady"},    {"master", "masterReady"}, {"famous", "famousReady"},
                           {"grand", "grandReady"},  {"chestbox", "chestBox"},  {"cue", "cueList"},
                           {"ladder", "ladderReady"}};
// In the lobby: {"main", "friend"}.
constexpr Way dialogs[] = {
    {"masterCard", "Dialog_giftCard"}, {"friend", "Dialog_friend"}, {"slot", "Dialog_slot"}};

// Gives the target that belongs to the word, or nullptr for an unknown one, which callers must
// check.
template <size_t count> const char* find(const Way (&ways)[count], const std::string& where) {
    const auto found =
        std::find_if(std::begin(ways), std::end(ways), [&](const Way& way) { return where == way.where; });
    return found == std::end(ways) ? nullptr : found->module;
}
} // namespace

Dialog_task::Dialog_task(const Args& args)
    : GameDialog("pop_taskFrame", {"ani_pop_taskframe_appear", "ani_pop_taskframe_disappear"}) {
    listen({{"btn_pop_main_close_evTapped", [this] { dialogHide(); }}});
    for (const Tab tab : {daily, career})
        badges().watch(looks[tab].badge, *this,
                       [this, tab, badge = std::shared_ptr<Action_newTips>()](bool lit) mutable {
                           // The callback keeps its own badge between calls. The old one is
                           // removed first, so being told "lit" twice doesn't stack two.
                           if (const auto old = std::exchange(badge, nullptr)) old->remove();
                           if (!lit) return;
                           badge = make<Action_newTips>(get(looks[tab].badgePlace));
                           badge->showNewTips();
                       });
    tabs_.emplace(std::vector{&get<Switch>(looks[daily].box), &get<Switch>(looks[career].box)});
    on(tabs_->evSelected, [this](int tab) { select(tab); });
    // Without an argument the daily tab is taken, and so it is for any number other than 2.
    tabs_->setState(args[0].whole(daily) == career ? career : daily);
    // The daily list is asked for again with each new day, as the page may stay open over the
    // change.
    own(everyDay(rtAgent, [this] { ask(daily); }));
}

void Dialog_task::onShown() {
    ask(daily);
    ask(career);
}

// A list that can't be had is asked for again when its tab is tapped.
void Dialog_task::ask(Tab tab) {
    const auto answered = bound([this, tab](const Value& error, const Value& data) {
        // Counts as failed only if nothing was ever received. When a later request fails, the
        // earlier list stays on view without the message.
        hasFailed_[tab] = error.truth() && data_[tab].isNothing();
        if (error.truth()) return showChosen();
        data_[tab] = data;
        showTasks(tab);
        if (tab == daily) showLiveness();
    });
    if (tab == daily)
        net<Net_task>().getDailyTasks(answered);
    else
        net<Net_task>().getMainTasks(answered);
}

void Dialog_task::showTasks(Tab tab) {
    const auto rows = Config_task::getTaskArgs(data_[tab][looks[tab].tasks]);
    isEmpty_[tab] = rows.empty();
    get<ListViewPanel2>(looks[tab].list)
        .fillSlowly(rows, [this, tab](gameui::UIBase& father, const TaskRow& one) {
            const auto row = make<Widget_task>(father, one);
            // The row only reports taps; claiming and leaving are decided here, where the tab is
            // known.
            on(row->evGet, [this, tab](const TaskRow& task) { claim(tab, task); });
            on(row->evGo, [this](const Value& where) { go(where); });
            return row;
        });
    showChosen();
}

void Dialog_task::showChosen() {
    const int chosen = tabs_->selected();
    // An empty list is hidden, so that the text for an empty or failed tab stands alone.
    for (const Tab tab : {daily, career}) get(looks[tab].list).setVisible(tab == chosen && !isEmpty_[tab]);
    get("txt_taskFrame_null").setVisible(isEmpty_[chosen]);
    get("txt_taskFrame_failed").setVisible(hasFailed_[chosen]);
}

void Dialog_task::select(int chosen) {
    showChosen();
    // Asks only for a tab that has no data yet, and only while the page is on view; before that,
    // onShown asks for both.
    if (data_[chosen].isNothing() && !isHiding() && rootNode().isVisible()) ask(static_cast<Tab>(chosen));
}

void Dialog_task::showLiveness() {
    const auto boxes = Config_task::getTaskBoxArgs(data_[daily]);
    const int points = data_[daily]["dailyTaskPoint"].whole();
    get<gameui::Label>("fnt_taskFrame_liveness").setText(points);
    // The last chest marks the full bar. With 50 points and a last chest at 100, the part is 0.5
    // and the width 16 + 444 * 0.5 = 238. More points than that stop at 460, and the inner 1.0
    // prevents a division by zero.
    const double part =
        boxes.empty() ? 0 : std::min(1.0, points / std::max(1.0, 1.0 * boxes.back().liveness));
    gameui::UIBase& bar = get("s9_taskFrame_liveness_bar");
    // A change still under way is stopped first, or both would set the width in turn. The new one
    // starts from the width reached so far.
    bar_.cancel();
    bar_ = transition::change(rtAgent, barTime, bar.getSize().width, barStart + barWay * part,
                              [&bar](double width) { bar.setSize(width, {}); });
    // Chests are made anew each time, because a chest's widget keeps the state it was built with.
    for (const auto& old : std::exchange(boxes_, {})) old->remove();
    for (const TaskBox& box : boxes) {
        boxes_.push_back(
            make<Widget_taskBox>(get("cont_taskFrame_act_treasure_" + std::to_string(box.index)), box));
        on(boxes_.back()->evGet, [this](const TaskBox& tapped) { open(tapped); });
    }
}

static void showWon(const Value& data, std::function<void()> seen = nullptr) {
    showRewards(Config_reward::getRewardList(data["reward"]), std::move(seen));
}

void Dialog_task::claim(Tab tab, const TaskRow& task) {
    // It is shown also when the page has gone meanwhile. A refusal means that the list is an old one.
    const std::function<void()> reload = bound([this, tab] { ask(tab); });
    // The id and points are copied, since `task` belongs to a row that may be gone when the answer
    // comes.
    const std::function<void()> refresh = bound([this, tab, id = task.id, points = task.points()] {
        if (tab == career) return ask(career); // the next one of its kind takes its place
        const Value& tasks = data_[daily]["dailyTask"];
        for (int i = 1; i <= tasks.size(); ++i) {
            const std::string& one = tasks[i]["id"].text();
            // getTaskArgs skips a task marked like this, so it leaves the list at the next
            // showTasks.
            if (one == id) tasks[i].set("isReward", true);
            // The one that asks for others comes nearer.
            if (GameConfig::readDataByID(one)["taskData"]["type"].text() == "dailyTask")
                tasks[i].set("num", tasks[i]["num"].whole() - 1);
        }
        // The sum is kept up to date here, but the bar and chests only follow in `grow`, after the
        // rewards have been seen.
        data_[daily].set("dailyTaskPoint", data_[daily]["dailyTaskPoint"].whole() + points);
        showTasks(daily);
    });
    const std::function<void()> grow = bound([this] { showLiveness(); }); // when the player sees it again
    const auto claimed = [refresh, reload, grow](const Value& error, const Value& data) {
        if (error.truth()) return reload();
        showWon(data, grow);
        refresh();
    };
    if (tab == daily)
        net<Net_task>().dailyTaskReward(task.id, claimed);
    else
        net<Net_task>().mainTaskReward(task.id, claimed);
}

void Dialog_task::open(const TaskBox& box) {
    // Only a ready chest sends a request; a closed or an opened one gets its tip instead.
    if (box.state != TaskBox::ready)
        return openDialog("Dialog_pushTips", {box.state == TaskBox::closed ? tooFew : openedAlready});
    const std::function<void()> reload = bound([this] { ask(daily); });
    const std::function<void()> refresh = bound([this, index = box.index] {
        // getTaskBoxArgs reads this mark before it compares points, so the redrawn chest shows as
        // opened.
        data_[daily]["dailyTaskRewardNum"].set(index, true);
        showLiveness();
    });
    net<Net_task>().getDailyBoxReward(box.index, [refresh, reload](const Value& error, const Value& data) {
        if (error.truth()) return reload();
        showWon(data);
        refresh();
    });
}

void Dialog_task::go(const Value& where) {
    // The second word is tried first: {"main", "slot"} hides the page and then opens the slot
    // machine. Only if no dialog matches does the first word choose a module, as "club" chooses
    // clubReady.
    if (const char* dialog = find(dialogs, where[2].text()))
        return dialogHide([dialog] { openDialog(dialog); });
    const char* module = find(modules, where[1].text());
    // For an unknown place nothing happens and the page stays open.
    if (!module) return;
    // The ladder gets a tip and the page stays as well. The comparison goes through std::string
    // because `module` is a plain pointer, and == on two of those would compare addresses.
    if (module == std::string("ladderReady")) return openDialog("Dialog_pushTips", {"102031"});
    dialogHide([module] {
        if (module == std::string("cueList"))
            leaveThroughLoading(module);
        else
            leaveFor(module);
    });
}
