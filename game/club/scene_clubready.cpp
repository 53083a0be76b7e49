#include "game/club/scene_clubready.h"

#include "engine/view/textkeys.h"
#include "framework/gameui/widgets.h"
#include "game/frame/functions.h"
#include "game/general/actions.h"
#include "game/general/citys.h"
#include "game/general/effects.h"
#include "game/general/rewards.h"
#include "game/general/widgets.h"
#include "game/player/logic_generaltitle.h"
#include "game/player/widget_chatfriendbtn.h"
#include "game/player/widget_clubhead.h"
#include "game/rules/clubs.h"

#include <algorithm>

using gameui::Label;

namespace {
// By a task's quality, from 1.
Color colorOf(const Value& quality) {
    const Value& part = GameConfig::readData("clubTask.clubTaskColorValue")[quality.whole()];
    return {part[1].number(1), part[2].number(1), part[3].number(1)};
}
} // namespace

Scene_clubReady::Scene_clubReady()
    : GameScene("scene_mainClub"), titleLogic(make<Logic_generalTitle>(symbols())),
      citysLogic(make<Logic_generalCitys>(symbols(), "act_room_")),
      startWidget(make<Widget_readyStart>(get("cont_mainClub_unit_readyStart"))),
      leftClubHeadWidget(make<Widget_clubHead>(get("cont_matching_unit_matchingClub_player"))),
      rightClubHeadWidget(make<Widget_clubHead>(get("cont_matching_unit_matchingClub_enemy"))),
      matchingFxAction(make<Action_matchingFx>(get("cont_matching_act_matchingFX_enemy"))),
      clubPanel_(make<GameAction>("layer_mainClub", symbols())) {
    for (const Action_general::Panel* panel : {&generalTitle, &generalCitySelect, &generalMatch})
        panels_.push_back(make<Action_general>(*panel, symbols()));
    make<Widget_chatFriendBtn>(get("cont_titleGeneral_friendbtn"));
    titleLogic->setLeftBtnType("back");
    startWidget->setIsHaveOLNum(false);
    get("area_matching_club").show();
    listen({{"btn_matching_cancel_evTapped", [this] { evCancel(); }},
            {"btn_mainClub_task_get_evTapped", [this] { evGetTaskReward(); }},
            {"btn_mainClub_task_take_evTapped", [this] { evGetTaskReward(); }},
            {"btn_mainClub_task_refresh_evTapped", [this] { evRefreshTask(); }}});
}

void Scene_clubReady::showRoom(const Config_club& room) {
    get<Label>("fnt_mainClub_player_chip").setText(format("%'d", {room.admission}));
    get<Label>("fnt_mainClub_bonus").setText(format("%'d", {room.prize()}));
}

void Scene_clubReady::setClubTaskInfo(const Value& task) {
    for (const auto& reward : std::exchange(rewards_, {})) reward->remove();
    static const Value none;
    const Value& record = task.isTable() ? GameConfig::readDataByID(task["clubTaskId"].text()) : none;
    const Value& data = record["taskData"];
    const bool isKnown = data.isTable();
    get("cont_mainClub_task").setVisible(isKnown);
    if (!isKnown) return;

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

    const Value& drops = GameConfig::readDataByID(data["reward"][1]["rewardId"].text())["rewardData"];
    const auto place = publicFuncs::itemPosFactory(drops.size());
    for (int i = 1; i <= drops.size(); ++i) {
        const auto icon = make<Widget_readyReward>(get("cont_mainClub_task_icon"),
                                                   GameConfig::readDataByID(drops[i][1].text()));
        const Point at = place(i, icon->getSize().width, icon->getSize().height);
        icon->setPosition(at.x, at.y);
        rewards_.push_back(icon);
    }
}

void Scene_clubReady::startMatch() {
    for (const auto& panel : panels_) panel->up();
    clubPanel_->playAction("mainClub_up");
    startWidget->setStartBtnState(false);
}

void Scene_clubReady::cancelMatch() {
    for (const auto& panel : panels_) panel->down();
    clubPanel_->playAction("mainClub_down");
    get("spi_matching_chip").show();
    get("btn_matching_cancel").show();
    startWidget->setStartBtnState(true);
}

void Scene_clubReady::hideCancel() {
    get("btn_matching_cancel").hide();
}

void Scene_clubReady::matchHeadStart() {
    heads_ = make<FrameAction>(get("ani_matching_club_enemy"), "ani_matching_head", "matching");
}

void Scene_clubReady::matchHeadEnd() {
    if (heads_) std::exchange(heads_, nullptr)->remove();
}

void Scene_clubReady::matchChipsStart() {
    get("spi_matching_chip").hide();
    chips_ = make<FrameAction>(get("nod_matching_chip_act"), "ani_matching_chips", "matching");
}
