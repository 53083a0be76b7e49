/*
 * Fills a scrolling list with the levels of the map and starts a run at the one chosen, which goes
 * to "peakGame" as its first argument.
 */
#include "game/testers/peak_levels.h"

#include "game/master/widget_level.h"
#include "game/session/net_master.h"
#include "game/testers/peak_rules.h"

namespace {
constexpr int places = Net_master::maxLevel, smallPlaces = 18;
constexpr const char* lockedLevel = "199001";
} // namespace

Scene_peakLevels::Scene_peakLevels() : ReadyScene("scene_peakLevels") {
    get<gameui::ListViewPanel2>("hor_peakLevels").fill(places, [this](gameui::UIBase& father, int level) {
        // The list has a place for each of the master's levels, but those past PeakRules::levels,
        // from 11 on, only open a dialog.
        const bool isLocked = level > PeakRules::levels;
        const auto button = make<Widget_level>(father, level > smallPlaces);
        button->showLevel(net<Net_master>().getSelectedCity(), level, isLocked, nullptr);
        // isLocked is captured by value, as the handler runs long after this call has returned.
        on(button->evSelected, [isLocked](int chosen) {
            isLocked ? openDialog("Dialog_pushTips", {lockedLevel}) : void(leaveFor("peakGame", {chosen}));
        });
        return button;
    });
}

void Scene_peakLevels::setLevelPosition(int level) {
    get<gameui::ListViewPanel2>("hor_peakLevels").setContainerPosition(level);
}

void Logic_peakLevels::start(const Args& args) {
    make<Scene_peakLevels>()->setLevelPosition(args[0].whole(1));
}
