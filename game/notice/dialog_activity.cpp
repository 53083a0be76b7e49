/*
 * Shows the events as a list and the page of the chosen one, in the layout pop_notice with its
 * tabs and its go button hidden. Once the dialog is shown, the events are asked for; the reply
 * fills activityList_, then the list, and the selected entry gets its page. Places count from 1,
 * activityList_ from 0.
 */
#include "game/notice/dialog_activity.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/notice/event_rows.h"
#include "game/notice/notice_rows.h"

constexpr double tabsRoom = 76; // above the list

Dialog_activity::Dialog_activity() : GameDialog("pop_notice", {"notice_in", "notice_out"}) {
    for (const char* part : {"area_notice_tabs", "btn_notice_image_go"}) get(part).hide();
    get("lpl_notice_left").move(0, -tabsRoom);
    listen({{"btn_notice_close_evTapped", [this] { dialogHide(); }}});
}

void Dialog_activity::onShown() {
    net<Net_activity>().getActivitys(bound([this](const Value& error, const std::vector<activityData>& list) {
        if (error.truth()) return;
        activityList_ = list;
        showList();
    }));
}

void Dialog_activity::showList() {
    std::vector<gameui::Switch*> boxes;
    get<gameui::ListViewPanel2>("lpl_notice_left")
        .fill(activityList_, [&](gameui::UIBase& father, const activityData& activity) {
            const auto entry = make<Widget_notice>(father, activity);
            boxes.push_back(&entry->getSwitch());
            return entry;
        });
    // With no events there is no place 1 to select, and showPage would have nothing to show.
    if (boxes.empty()) return;
    entries_.emplace(boxes);
    // Bound before select(1), so that this first selection can reach it.
    on(entries_->evSelected, [this](int place) { showPage(activityList_[static_cast<size_t>(place) - 1]); });
    entries_->select(1);
}

void Dialog_activity::showPage(const activityData& activity) {
    get<gameui::WaterflowLayoutPanel>("scr_notice_is_new")
        .fill(GameConfig::readDataByID(activity.id())["contentsData"],
              [&](gameui::UIBase& father, const Value& row) -> gameui::ListItem {
                  // Whatever is neither image nor line becomes text. Its content names a field of
                  // the activity and isn't the text itself.
                  const std::string& kind = row["type"].text();
                  if (kind == "image") return make<Widget_eventImage>(father, activity, row);
                  if (kind == "line") return make<Widget_noticeLine>(father);
                  return make<Widget_textNode>(
                      father, textkeys::replace(activity.getValue(row["content"].text()).text()),
                      Widget_textNode::text, row["size"].number());
              });
}
