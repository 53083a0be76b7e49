/*
 * Draws one row of the task list and one chest on the points bar, each from a copy of the data it
 * was given. Neither changes its state later: taps are passed on as events with that copy, and the
 * page builds new widgets when something has changed.
 */
#include "game/tasks/widget_task.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"

using gameui::Label;

namespace {
constexpr double emptyBar = 12; // the bar's ends alone
constexpr const char* chestSheet = "res://ani/asset/main/spi/main_01.plist";
} // namespace

Widget_task::Widget_task(gameui::UIBase& father, const TaskRow& row)
    : GameWidget("slt_task", father), row_(row) {
    const Value& record = row_.record();
    get<Label>("txt_task_title").setText(record["basicData"]["desc"].text());
    showPicture(get("nod_cont_slt_task_icon"), record["textureData"]["icon"]);
    showReward();
    showProgress();
    listen({{"btn_task_get_evTapped", [this] { evGet(row_); }},
            {"btn_task_go_evTapped", [this] { evGo(row_.record()["basicData"]["skip"]); }}});
}

void Widget_task::showReward() {
    get("spi_task_liveness_icon").setVisible(row_.isDaily());
    // A task worth no points gets an empty label rather than "+0".
    get<Label>("fnt_task_reward_list_1").setText(row_.points() ? "+" + std::to_string(row_.points()) : "");
    const Value& reward = row_.reward();
    showPicture(get("nod_task_reward_icon"), reward["textureData"]["icon"]);
    get<Label>("txt_task_reward_list_2").setText(format("+%'d", {reward["dropData"]["num"][1][1].number()}));
}

void Widget_task::showProgress() {
    const bool isDone = row_.state == TaskRow::claimable;
    for (const char* part : {"btn_task_get", "spi_task_title"}) get(part).setVisible(isDone);
    for (const char* part : {"btn_task_go", "s9_task_progress_bar_bg"}) get(part).setVisible(!isDone);
    // A finished task needs no progress, so the bar and its label are left alone; the button glows
    // instead.
    if (isDone) {
        make<GameAction>("act_btnFX_1", get("cont_act_btnFX_1"))->repeatAction("act_btnFX_1");
        return;
    }
    get<Label>("fnt_task_progress_status").setText(format("%d/%d", {row_.done, row_.total}));
    // The ends are always drawn, and only the rest grows. On a background 212 wide the room is
    // 200, so 3 of 4 gives 12 + 200 * 3 / 4 = 162, and 0 done still gives 12.
    const double room = get("s9_task_progress_bar_bg").getSize().width - emptyBar;
    get("s9_task_progress_bar").setSize(emptyBar + room * row_.done / row_.total, {});
}

Widget_taskBox::Widget_taskBox(gameui::UIBase& father, const TaskBox& box)
    : GameWidget("act_livenessTreasureFX", father), box_(box) {
    const std::string number = "btn_box_0" + std::to_string(box_.index);
    // The picture follows from index and state: chest 2 is "btn_box_02.png" until opened, then
    // "btn_box_02_off.png".
    showFrame(get("cont_livenessTreasureFX"), chestSheet,
              number + (box_.state == TaskBox::opened ? "_off.png" : ".png"));
    get<Label>("fnt_livenessTreasureFX_box").setText(box_.liveness);
    const auto lid = make<GameAction>("act_livenessTreasureFX", symbols());
    // Only a chest that waits to be opened keeps moving; the other states play their action once.
    if (box_.state == TaskBox::ready)
        lid->repeatAction("act_livenessTreasureFX_on");
    else
        lid->playAction(box_.state == TaskBox::opened ? "act_livenessTreasureFX_off"
                                                      : "act_livenessTreasureFX_stay");
    listen({{"btn_livenessTreasureFX_evTapped", [this] { evGet(box_); }}});
}
