/*
 * Runs the screen where a city and a level are picked: it sees that the road's data is there,
 * builds the scene and the guide, and ties the scene's events to its own methods. The choice is
 * kept in city_ and level_ and also written to Net_master, from where open() takes it up again.
 * Arrows go through changeCity() and taps through chooseLevel(), which both renew the rewards.
 * play() makes a level id of the pair and leaves for the module that fits it.
 */
#include "game/master/logic_masterready.h"

#include "game/base/analysismanager.h"
#include "game/general/citys.h"
#include "game/general/config_master.h"
#include "game/general/message_dialogs.h"
#include "game/general/widgets.h"
#include "game/master/guide_master.h"
#include "game/master/logic_mastergeneral.h"
#include "game/master/scene_masterready.h"
#include "game/session/config_reward.h"
#include "game/session/net_friend.h"
#include "game/session/net_master.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace {
constexpr const char* locked = "199001";
constexpr const char* ringOwned = "210302"; // the error that says so

const Value& cityOf(int city) {
    return Config_master::getCityData(Net_master::cityID(city));
}
} // namespace

// What the player has done on the road came with the login; if it didn't, it is asked for now.
void Logic_masterReady::start(const Args&) {
    Net_master& road = net<Net_master>();
    if (road.isLoaded()) return open();
    // The answer's own arguments are ignored and isLoaded() is asked again, so a failed request
    // leads back to "main" and not to a map without data.
    road.updateMasterData(bound([this](const Value&, const Value&) {
        if (net<Net_master>().isLoaded()) return open();
        leaveFor("main");
    }));
}

void Logic_masterReady::open() {
    Net_master& road = net<Net_master>();
    road.findCurrent();
    scene_ = make<Scene_masterReady>();
    guide_ = make<Logic_guideMaster>(*scene_);
    on(scene_->evLevel, [this](int level) { chooseLevel(level); });
    on(scene_->evGetRing, [this] {
        // State 1 gets a tip and 0 hands the ring over. A negative state does nothing here, as the
        // scene then shows its own hint under the finger.
        const int state = net<Net_master>().getRingState(city_);
        if (state == 1) openDialog<Dialog_pushTips>(Tip::of(Config_dialog::getErrTipsData(ringOwned)));
        if (state == 0) guide_->receiveRing(city_, bound([this] { showRing(); }));
    });
    on(scene_->citysLogic->evLeft, [this](int city) { changeCity(city); });
    on(scene_->citysLogic->evRight, [this](int city) { changeCity(city); });
    // With last = 2 the tip's id becomes "101002".
    on(scene_->citysLogic->evLocked,
       [](int last) { openDialog("Dialog_pushTips", {"10100" + std::to_string(last)}); });
    on(scene_->startWidget->evInfo,
       [this] { openDialog<Dialog_rule>(cityOf(city_)["basicData"]["desc"].text()); });
    on(scene_->startWidget->evStart, [this] { play(); });

    // The remembered choice is brought into what is open. With the road at city 3, level 5, a
    // remembered city 2 may keep any level up to maxLevel, while level 9 of city 3 becomes 5. The
    // current city and level must be at least 1, or the clamps have no valid range.
    const int city = std::clamp(road.getSelectedCity(), 1, road.getCurCity());
    const int last = city < road.getCurCity() ? Net_master::maxLevel : road.getCurLevel();
    scene_->citysLogic->lockCityRange(road.getCurCity());
    scene_->citysLogic->initInfo(city);
    changeCity(city, std::clamp(road.getSelectedLevel(), 1, last));
    // The second callback moves the map on to the current city. It looks at city_ when it runs, as
    // the player may have changed the city since.
    guide_->checkFinalAndGetRing(city, bound([this] { showRing(); }), bound([this] {
                                     const int current = net<Net_master>().getCurCity();
                                     if (city_ == current) return;
                                     scene_->citysLogic->initInfo(current);
                                     changeCity(current);
                                 }));
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "masterReady"}}));
    analysismanager::logEvent("main_masterReadyEnter");
}

// Without a level the city opens at its first. Both fields are set before the calls at the end,
// since showReward() and showRing() read them.
void Logic_masterReady::changeCity(int city, int level) {
    guide_->hide();
    city_ = city;
    level_ = level;
    net<Net_master>().setSelectedCity(city);
    net<Net_master>().setSelectedLevel(level);
    scene_->showCity(city, level);
    showReward();
    showRing();
}

void Logic_masterReady::chooseLevel(int level) {
    const Net_master& road = net<Net_master>();
    // Only the current city has levels still closed. With the road at level 5, a tap on 7 brings
    // the tip and leaves the old choice standing.
    if (city_ == road.getCurCity() && level > road.getCurLevel()) {
        openDialog("Dialog_pushTips", {locked});
        return;
    }
    level_ = level;
    net<Net_master>().setSelectedLevel(level);
    scene_->setSelectedLevel(level);
    showReward();
}

void Logic_masterReady::showReward() {
    const auto& levels = net<Net_master>().levels(city_);
    // Level 1 is entry 0, and the list may be shorter than the level, so the size is checked
    // before the entry is read. One star is not enough for the rewards to count as received.
    const size_t at = static_cast<size_t>(level_) - 1;
    scene_->setLevelRewardInfo(
        Config_reward::getRewardListByIDList(
            Config_reward::getLevelRewarIDList(Net_master::levelID(city_, level_)), false),
        at < levels.size() && levels[at].star > 1);
}

void Logic_masterReady::showRing() {
    const Net_master& road = net<Net_master>();
    // target_1 holds both halves of the ring's display: its first reward, counted from 1, is the
    // ring, and perfectNum is how many medals it takes.
    const Value& target = cityOf(city_)["targetData"]["target_1"];
    scene_->showRing(Config_master::getRingdata(target["reward"][1]["rewardId"].text()),
                     road.getCityMedals(city_), target["perfectNum"].whole(), road.getRingState(city_) < 0);
}

void Logic_masterReady::play() {
    net<Net_friend>().setMyFriendStatus(Value::of({{"type", "masterMatch"}}));
    const std::string level = Net_master::levelID(city_, level_);
    leaveThroughLoading(masterModuleOf(level), {level, true});
}
