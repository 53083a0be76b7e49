/*
 * Keeps the list of events, the page of the chosen one and the marks in step with Net_activity.
 * load asks for the events, showList rebuilds the entries and selects one, choose builds its page,
 * and showStatuses lays the statuses over entries and steps, after a choice as well as on
 * evRedPointTips. activityList_, titlGroups_ and the places share one order, but places count from
 * 1 and the vectors from 0.
 */
#include "game/notice/event_page.h"

#include "framework/gameui/widgets.h"
#include "game/base/read_notices.h"
#include "game/frame/server_time.h"
#include "game/notice/event_rows.h"
#include "game/notice/notice_rows.h"
#include "game/session/config_reward.h"
#include "game/session/reward_queue.h"

#include <algorithm>

using gameui::ListViewPanel2;
using gameui::WaterflowLayoutPanel;

void showNothing(const gameui::Symbols& symbols, bool isEmpty) {
    for (const char* part : {"lpl_notice_left", "s9_notice_is"}) symbols[part].setVisible(!isEmpty);
    symbols["txt_notice_null_0"].setVisible(isEmpty);
    symbols["txt_notice_null"].setVisible(isEmpty);
}

EventPage::EventPage(const gameui::Symbols& symbols)
    : GameObject(symbols["lpl_notice_left"].getRtAgent()), symbols_(symbols) {
    // Listening starts before the first load, so that statuses announced from then on are not
    // missed.
    on(net<Net_activity>().evRedPointTips,
       [this](const std::vector<std::string>& ids, const Value& statuses) { showStatuses(ids, statuses); });
    own(everyDay(rtAgent, [this] { load(); })); // some come and go with the day
    load();
}

void EventPage::load() {
    net<Net_activity>().getActivitys(bound([this](const Value& error, const std::vector<activityData>& list) {
        // After an error the list that is there stays usable until the next load.
        if (error.truth()) return;
        showList(list);
        if (!list.empty()) net<Net_activity>().getActivitiesStatus();
    }));
}

void EventPage::showList(const std::vector<activityData>& list) {
    // The chosen event is remembered by its id and before activityList_ is replaced, because its
    // place may differ in the new list.
    const std::string before =
        entries_ ? activityList_[static_cast<size_t>(entries_->selected()) - 1].id() : "";
    // The old group was built on the switches of the old entries, so it goes before fill replaces
    // them.
    entries_.reset();
    titlGroups_.clear();
    // Zero is no place, so choose builds the page anew even if the same place is selected again:
    // the event's data may have changed.
    shown_ = 0;
    activityList_ = list;
    markRead("events", activityData::asNotices(list));
    showNothing(symbols_, list.empty());
    std::vector<gameui::Switch*> boxes;
    symbols_.get<ListViewPanel2>("lpl_notice_left")
        .fill(activityList_, [&](gameui::UIBase& father, const activityData& activity) {
            titlGroups_.push_back(make<Widget_notice>(father, activity));
            boxes.push_back(&titlGroups_.back()->getSwitch());
            return titlGroups_.back();
        });
    if (boxes.empty()) return;
    entries_.emplace(boxes);
    on(entries_->evSelected, [this](int place) { choose(place); });
    const auto same =
        std::find_if(list.begin(), list.end(), [&](const activityData& one) { return one.id() == before; });
    // The index counts from 0 and the place from 1: an event found at index 2 is selected at place
    // 3. One that has gone gives way to the first.
    entries_->select(same == list.end() ? 1 : static_cast<int>(same - list.begin()) + 1);
}

void EventPage::choose(int place) {
    if (std::exchange(shown_, place) == place) return; // a code may be typed there
    const activityData& activity = activityList_[static_cast<size_t>(place) - 1];
    symbols_["btn_notice_image_go"].setVisible(!getSkip().empty());
    showPage(activity);
    // The new rows carry no status yet, so those that Net_activity holds are laid on them at once.
    showStatuses(net<Net_activity>().claimable(), net<Net_activity>().statuses());
}

std::string EventPage::getSkip() const {
    // Until the list has come there is no chosen event to ask.
    if (!entries_ || !entries_->selected()) return "";
    return activityList_[static_cast<size_t>(entries_->selected()) - 1].getValue("btnSkip").text();
}

// A list of steps has a row for each, all other fields one.
void EventPage::showPage(const activityData& activity) {
    struct Row {
        const Value* data;
        int step;
    };
    // Three fields, the second of them a list of 4 steps, give 1 + 4 + 1 = 6 rows, with the steps
    // numbered 1 to 4. An empty list of steps gives no row.
    std::vector<Row> rows;
    const Value& contents = GameConfig::readDataByID(activity.id())["contentsData"];
    for (int i = 1; i <= contents.size(); ++i) {
        const bool isSteps = contents[i]["ccsName"].text() == "slt_noticeEventConditions";
        const int count = isSteps ? activity.getValue(contents[i]["content"].text()).size() : 1;
        for (int step = 1; step <= count; ++step) rows.push_back({&contents[i], step});
    }
    // Only the steps of this page may be in here, since showStatuses matches them to the server's
    // entries by their order.
    steps_.clear();
    symbols_.get<WaterflowLayoutPanel>("scr_notice_is_new")
        .fill(rows, [&](gameui::UIBase& father, const Row& row) -> gameui::ListItem {
            const Value& data = *row.data;
            const std::string& look = data["ccsName"].text();
            if (look == "slt_noticeSpi") return make<Widget_eventImage>(father, activity, data);
            if (look == "slt_noticeEventCDK") return make<Widget_eventCDK>(father);
            if (look != "slt_noticeEventConditions") return make<Widget_eventGeneral>(father, activity, data);
            steps_.push_back(make<Widget_eventCondition>(father, activity, row.step));
            // The event is copied into the handler, so a reload that replaces activityList_
            // doesn't touch it.
            on(steps_.back()->evGetReward, [this, activity](int chosen) { getReward(activity, chosen); });
            return steps_.back();
        });
}

void EventPage::showStatuses(const std::vector<std::string>& ids, const Value& statuses) {
    for (size_t i = 0; i < titlGroups_.size(); ++i)
        titlGroups_[i]->addRedPointAct(std::find(ids.begin(), ids.end(), activityList_[i].id()) != ids.end());
    if (!entries_ || !entries_->selected()) return;
    const Value& steps =
        statuses[activityList_[static_cast<size_t>(entries_->selected()) - 1].id()]["scheduleArr"];
    // steps_ counts from 0 and scheduleArr from 1, so steps_[0] gets entry 1.
    for (size_t i = 0; i < steps_.size(); ++i) steps_[i]->setStatu(steps[static_cast<int>(i) + 1]);
}

// What it pays is shown also when the board has gone meanwhile. A refusal means that the day has turned: the statuses
// are looked at again in any case.
void EventPage::getReward(const activityData& activity, int step) {
    // The server counts steps from 0: the first, 1 here, is sent as 0.
    const Value args = Value::of({{"eventID", activity.id()}, {"scheduleID", step - 1}});
    const Config_activity::Deal deal = Config_activity::getRewardData(activity, step);
    // Only a swap has something paid; its first thing gives the indexType.
    if (!deal.paid.empty()) args.set("indexType", deal.paid.front().indexType());
    // This callback captures nothing of the page and isn't bound to it, so it can run after the
    // page has gone.
    net<Net_activity>().activityComplete(args, [](const Value& error, const Value& data) {
        if (!error.truth()) showRewards(Config_reward::getRewardList(data["reward"]));
        net<Net_activity>().getActivitiesStatus();
    });
}
