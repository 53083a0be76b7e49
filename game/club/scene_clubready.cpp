/*
 * Draws the club's lobby: the room's stakes, its task with the rewards, and the change to the
 * matching view and back. The logic calls it with finished data and gets taps back as events.
 * startMatch() is undone by cancelMatch() or followed by found(), which calls back when the chips
 * have been shown.
 */
#include "game/club/scene_clubready.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/functions.h"
#include "game/general/actions.h"
#include "game/general/citys.h"
#include "game/general/rewards.h"
#include "game/player/matching_panel.h"
#include "game/player/widget_clubhead.h"
#include "game/rules/clubs.h"

#include <algorithm>

using gameui::Label;

namespace {
constexpr double stakesStay = 1; // seconds
constexpr double rewardScale = 0.46, rewardsRoom = 108; // beside the button

// By a task's quality, from 1.
Color colorOf(const Value& quality) {
    const Value& part = GameConfig::readData("clubTask.clubTaskColorValue")[quality.whole()];
    // A part missing from the table counts as 1.
    return {part[1].number(1), part[2].number(1), part[3].number(1)};
}
} // namespace

Scene_clubReady::Scene_clubReady()
    : ReadyScene("scene_mainClub", "cont_mainClub_unit_readyStart"),
      citysLogic(make<Logic_generalCitys>(symbols(), "act_room_")), matching(make<MatchingHeads>(symbols())),
      rooms_(make<Action_general>(generalCitySelect, symbols())),
      clubPanel_(make<GameAction>("layer_mainClub", symbols())) {
    listen({{"btn_mainClub_task_get_evTapped", [this] { evGetTaskReward(); }},
            {"btn_mainClub_task_take_evTapped", [this] { evGetTaskReward(); }},
            {"btn_mainClub_task_refresh_evTapped", [this] { evRefreshTask(); }}});
}

void Scene_clubReady::showRoom(const Config_club& room) {
    get<Label>("fnt_mainClub_player_chip").setText(format("%'d", {room.admission}));
    get<Label>("fnt_mainClub_bonus").setText(format("%'d", {room.prize()}));
}

void Scene_clubReady::setClubTaskInfo(const Value& task) {
    // The old icons go first, before the early return, so none are left over when there is no task
    // or it is unknown. The list is emptied in the same step.
    for (const auto& reward : std::exchange(rewards_, {})) reward->remove();
    static const Value none;
    // Both sides are constant objects that outlive the line, so the reference stays valid; a
    // temporary would be copied instead.
    const Value& record = task.isTable() ? GameConfig::readDataByID(task["clubTaskId"].text()) : none;
    const Value& data = record["taskData"];
    const bool isKnown = data.isTable();
    get("cont_mainClub_task").setVisible(isKnown);
    if (!isKnown) return;

    // With a goal of 10 and 3 done, 7 are left. Progress below zero counts as none, and more than
    // the goal leaves 0, which brings up the button for the reward and the plain text.
    const int left = std::max(0, data["num"].whole() - std::max(0, task["num"].whole()));
    const Value& basic = record["basicData"];
    const std::string text = left == 0 ? basic["desc"].text() : format(basic["tips"][1].text(), {left});
    for (const char* line : {"txt_mainClub_task_desc", "txt_mainClub_task_desc_shadow"})
        get<Label>(line).setText(text);
    get("btn_mainClub_task_take").setVisible(left == 0);
    get("btn_mainClub_task_refresh").setVisible(left > 0); // nobody gives away what is done
    const Color color = colorOf(data["quality"]);
    for (const char* part : {"s9_mainClub_task_bg", "spi_mainClub_task_refresh"})
        get(part).getNode()->setMaskColor(color);

    // The icons come from the first reward of the task only: its id leads to a list of drops, and
    // each drop's first entry is the id of what is shown.
    const Value& drops = GameConfig::readDataByID(data["reward"][1]["rewardId"].text())["rewardData"];
    const auto place = publicFuncs::itemPosFactory(drops.size());
    double width = 0;
    for (int i = 1; i <= drops.size(); ++i) {
        const auto icon = make<Widget_readyReward>(get("cont_mainClub_task_icon"),
                                                   GameConfig::readDataByID(drops[i][1].text()));
        const Point at = place(i, icon->getSize().width, icon->getSize().height);
        icon->setPosition(at.x, at.y);
        width += icon->getSize().width;
        rewards_.push_back(icon);
    }
    // Three icons of 100 make 300, and 108 / 300 gives a scale of 0.36. One alone would allow 1.08
    // and is held at 0.46. Without icons the scale is left as it is, which also avoids a division
    // by zero.
    if (width > 0) get("cont_mainClub_task_icon").setScale(std::min(rewardScale, rewardsRoom / width));
}

// Each step here has its opposite in cancelMatch(); whatever is added to one needs its counterpart
// in the other, or the lobby doesn't come back as it was.
void Scene_clubReady::startMatch(double stake) {
    startWidget->hideMasterTips();
    startWidget->setStartBtnState(false);
    for (const auto& head : {matching->player, matching->enemy}) head->setCost(stake);
    matching->enter();
    rooms_->up();
    clubPanel_->playAction("mainClub_up");
}

void Scene_clubReady::cancelMatch() {
    matching->leave();
    rooms_->down();
    clubPanel_->playAction("mainClub_down");
    startWidget->setStartBtnState(true);
}

// A chain of callbacks: the opponent appears, then both sides show their chips, and the player's
// side sets them whirling. done is called one second after the last of these callbacks, so the
// stakes can be seen before the match loads.
void Scene_clubReady::found(const Value& enemy, std::function<void()> done) {
    matching->found(enemy, bound([this, done = std::move(done)] {
                        matching->enemy->showChips();
                        matching->player->showChips([this] { matching->whirlChips(); },
                                                    [this, done] { rtAgent->after(stakesStay, done); });
                    }));
}
