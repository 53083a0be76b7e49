/*
 * Draws the map: two shelves of level buttons with a pair of tabs, the chosen level's rewards, and
 * the city's ring. showCity() rebuilds both shelves, while setSelectedLevel() only restyles the
 * buttons they hold. Both store the choice first, because buttons read city_ and level_ as they
 * are made. Taps are passed on as events, and whether a locked level may be chosen is left to the
 * listener.
 */
#include "game/master/scene_masterready.h"

#include "framework/gameui/widgets.h"
#include "game/frame/pictures.h"
#include "game/general/citys.h"
#include "game/general/config_master.h"
#include "game/general/rewards.h"
#include "game/master/widget_level.h"

using gameui::Label;
using gameui::ListViewEx;
using gameui::Switch;

namespace {
constexpr const char *levels = "lpl_mainMaster_slt_master", *exams = "lpl_mainMaster_slt_master_big";
constexpr int shelfLevels = 18; // the exams follow
} // namespace

Scene_masterReady::Scene_masterReady()
    : ReadyScene("scene_mainMaster", "cont_mainMaster_unit_readyStart"),
      citysLogic(make<Logic_generalCitys>(symbols())) {
    keepWidth(1300);
    gameui::UIBase& cut = get("cut_mainMaster_ring");
    cut.getNode()->setScissor(cut.getLocalRect());
    groups_.emplace(
        std::vector{&get<Switch>("ckb_mainMaster_level"), &get<Switch>("ckb_mainMaster_level_2")});
    // Places count from 1 here, as they do in select() below.
    on(groups_->evSelected, [this](int place) {
        get(levels).setVisible(place == 1);
        get(exams).setVisible(place == 2);
    });
    listen({{"btn_mainMaster_ring_get_evTapped", [this] { evGetRing(); }}});
    ui::Node& ring = get("btn_mainMaster_ring_get").uiNode();
    // The hint is seen only while the finger is down. Whether there is one was settled by the last
    // showRing().
    on(ring.evTouchDown, [this](ui::Node&, const ui::TouchEvent&) {
        get("s9_mainMaster_ring_get_bg").setVisible(isHintGiven_);
    });
    on(ring.evTouchUp, [this](ui::Node&, const ui::TouchEvent&) { get("s9_mainMaster_ring_get_bg").hide(); });
}

void Scene_masterReady::showCity(int city, int level) {
    city_ = city;
    level_ = level;
    get<Label>("txt_mainMaster_city")
        .setText(Config_master::getCityData(Net_master::cityID(city))["basicData"]["cityName"].text());
    fill(levels, 0, shelfLevels);
    fill(exams, shelfLevels, Net_master::maxLevel - shelfLevels);
    // Level 18 still opens the first shelf, and 19 opens the second.
    groups_->select(level > shelfLevels ? 2 : 1);
}

void Scene_masterReady::fill(const char* name, int first, int count) {
    ListViewEx& list = get<ListViewEx>(name);
    list.getItem = [this, first](gameui::UIBase& in, const gameui::ListItem& old, int place) {
        gameui::ListItem item = old;
        // A list item is reused where there is one. The event is connected only when a button is
        // made, or a reused one would report each tap several times.
        if (!item) {
            const auto made = make<Widget_level>(in, first > 0);
            on(made->evSelected, [this](int level) { evLevel(level); });
            item = gameui::ListItem(made);
        }
        const Net_master& road = net<Net_master>();
        // Places count from 1, so on the second shelf place 1 is 18 + 1 = level 19.
        const int level = first + place;
        const bool isLocked =
            city_ > road.getCurCity() || (city_ == road.getCurCity() && level > road.getCurLevel());
        // This list holds only the levels with a record. Beyond its end the button gets a null
        // pointer in place of one.
        const auto& passed = road.levels(city_);
        Widget_level& button = item.as<Widget_level>();
        button.showLevel(city_, level, isLocked,
                         level <= static_cast<int>(passed.size()) ? &passed[static_cast<size_t>(level) - 1]
                                                                  : nullptr);
        if (level == level_) button.selected();
        return item;
    };
    // getItem has to be set by now, as the new list gets its buttons from it. Old ones are dropped
    // first, since they belong to the city shown before.
    list.clearItems();
    // The chosen level may lie on the other shelf. For level 5 the second shelf gets 5 - 18 = -13
    // and starts at 1, and for level 20 the first stops at its last place, 18.
    list.createList(count, {.curPos = std::clamp(level_ - first, 1, count), .horizontal = true});
}

void Scene_masterReady::setSelectedLevel(int level) {
    level_ = level;
    // Both shelves are gone through, because the button chosen before may lie on the other one.
    for (const char* name : {levels, exams})
        for (const auto& [place, item] : get<ListViewEx>(name).items()) {
            Widget_level& button = item.as<Widget_level>();
            button.level() == level ? button.selected() : button.setNormal();
        }
}

void Scene_masterReady::setLevelRewardInfo(const Value& records, bool isReceived) {
    // The icons of the last level are taken off first, and rewards_ is empty before the new ones
    // are added.
    for (const auto& reward : std::exchange(rewards_, {})) reward->remove();
    const auto place = publicFuncs::itemPosFactory(records.size());
    // Records count from 1 to size() inclusive, and an empty list leaves the place bare.
    for (int i = 1; i <= records.size(); ++i) {
        const auto icon = make<Widget_readyReward>(get("cont_mainMaster_slt_masterReward"), records[i]);
        // The icon's position depends on its own size, so it is made first and placed afterwards.
        const Point at = place(i, icon->getSize().width, icon->getSize().height);
        icon->setPosition(at.x, at.y);
        rewards_.push_back(icon);
    }
    for (const char* text : {"txt_mainMaster_task_done", "txt_mainMaster_task_done_shadow"})
        get<Label>(text).setText(isReceived ? "${MASTER_RECEIVED}" : "${MASTER_UNRECEIVED}");
}

void Scene_masterReady::showRing(const Value& ring, int medals, int needed, bool isHintGiven) {
    showPicture(get("cont_mainMaster_ring"), ring["textureData"]["icon"]);
    // With 3 medals of 10 the label reads "3/10". A surplus is shown as it is, not capped.
    get<Label>("fnt_mainMaster_star_num").setText(std::to_string(medals) + "/" + std::to_string(needed));
    isHintGiven_ = isHintGiven;
    get("s9_mainMaster_ring_get_bg").hide();
}
