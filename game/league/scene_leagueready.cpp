/*
 * Shows one round's tables and slides between rounds, or shows how the league has ended.
 * showLeagueMatch and changeLeagueSche move the schedule and the area together, and showRound
 * follows when the area's action is over. A round's tables are built when it is first shown and
 * stay in leagueGroups_, so coming back just makes them visible. Swipes and taps leave as events;
 * the scene doesn't change the round by itself.
 */
#include "game/league/scene_leagueready.h"

#include "game/frame/pictures.h"
#include "game/league/dialog_leaguehistory.h"
#include "game/league/widget_leaguecup.h"
#include "game/player/logic_generaltitle.h"

namespace {
constexpr int dearCup = 3; // from which on the hall has another sign

std::string listOf(int round) {
    // Round 8 gives src_leagueList_8to4, and round 2 gives src_leagueList_2to1.
    return "src_leagueList_" + std::to_string(round) + "to" + std::to_string(round / 2);
}
const char* nameOf(int round) {
    return round == 8 ? "${LEAGUE_ROUND_8}" : round == 4 ? "${LEAGUE_ROUND_4}" : "${LEAGUE_ROUND_2}";
}
} // namespace

void Action_leagueGameReady::showGameReady(std::function<void()> shown) {
    lock_ = ui::filter();
    playAction("act_league_ready", [this, shown = std::move(shown)] {
        // The touch is given back before the callback, so whatever that opens can be used at once.
        lock_.cancel();
        shown();
    });
}

Scene_newLeagueReady::Scene_newLeagueReady()
    : GameScene("scene_championship"), titleLogic(make<Logic_generalTitle>(symbols())),
      cupWidget(make<Widget_leagueCup>(get("cont_leagueList_unit_leagueCup"))),
      historyWidget(make<Widget_leagueHistory>(get("cont_leagueList_history"))),
      schedule_(make<Widget_leagueSchedule>(get("cont_leagueListChange"))),
      areaChange_(make<Action_leagueAreaChange>(symbols())),
      ready_(make<Action_leagueGameReady>(get("cont_leagueList_act_league_ready"))) {
    get("CSD_leagueList").show();
    get("area_titleGenral_league").show();
    get("s9_titleGeneral_head_bg").hide();
    titleLogic->setLeftBtnType("back");
    on(titleLogic->evBack, [this] { evExit(); });
}

void Scene_newLeagueReady::setTitleInfo(int mode, const Value& record) {
    // Kept for showLeagueCup, so this method has to be called before it.
    cup_ = record["textureData"]["icon"];
    get("spi_tltleGenral_league_1").setVisible(mode < dearCup);
    get("spi_tltleGenral_league_2").setVisible(mode >= dearCup);
    get<gameui::Label>("txt_tltleGenral_league_time").setText(record["modeData"]["openTimeDesc"].text());
    showPicture(get("cont_titleGeneral_championship_titleText"), record["textureData"]["title"]);
}

// A drag takes the touch over, so a tap on a player stays one.
void Scene_newLeagueReady::catchSwipes() {
    gameui::UIBase& strip = get("slide_leagueList");
    ui::Node& touch = strip.uiNode().withShape(strip.getLocalRect()).catchDrag();
    on(touch.evDragEnd, [this](ui::Node&, ui::TouchEvent& drag) {
        // Dragging to the right asks for the earlier round, to the left for the next. A drag that
        // ends at the x where it began asks for neither.
        if (drag.x > drag.start().x) evLastProgress();
        if (drag.x < drag.start().x) evNextProgress();
    });
}

void Scene_newLeagueReady::showLeagueMatch(int round, std::function<void()> shown) {
    schedule_->changeSchedule(round, round);
    // From and to are the same here, so round 8 plays act_leagueList_8to8 instead of a slide
    // between rounds.
    areaChange_->changeArea(round, round, [this, round, shown = std::move(shown)] {
        // Waits for the action to end, so a first swipe can't ask for another round while the area
        // is still coming in.
        catchSwipes();
        showRound(round, shown);
    });
}

void Scene_newLeagueReady::showLeagueCup(bool isChampion, int round, const Value& reward) {
    for (const int one : {8, 4, 2}) get(listOf(one)).hide();
    titleLogic->titleClick(false);
    schedule_->changeSchedule(round, round);
    cupWidget->showLeagueReward(isChampion, nameOf(round), reward, cup_);
}

void Scene_newLeagueReady::changeLeagueSche(int from, int to, std::function<void()> changed) {
    schedule_->changeSchedule(from, to);
    areaChange_->changeArea(from, to, [this, to, changed = std::move(changed)] {
        showRound(to, nullptr);
        // Called without a test, so it must not be empty. It doesn't wait for new tables to finish
        // their entrance.
        changed();
    });
}

void Scene_newLeagueReady::showRound(int round, std::function<void()> shown) {
    for (const int one : {8, 4, 2}) get(listOf(one)).setVisible(one == round);
    auto& parts = leagueGroups_[round];
    // Tables from an earlier showing are kept and don't enter again; shown is called just after a
    // first build.
    if (!parts.empty()) return;
    // Half as many tables as players: 4 for round 8, 1 for the final.
    get<gameui::WaterflowLayoutPanel>(listOf(round)).fill(round / 2, [&](gameui::UIBase& father, int part) {
        parts.push_back(make<Widget_leagueType>(father, part, round));
        on(parts.back()->evPlayerInfo,
           [this](const Value& player, LeagueSpot spot) { evPlayerInfo(player, spot); });
        return parts.back();
    });
    enterTables(round, 0, std::move(shown));
}

void Scene_newLeagueReady::enterTables(int round, size_t first, std::function<void()> shown) {
    const auto& parts = leagueGroups_[round];
    // The tables enter one after another, each starting the next when it is done. In round 4 first
    // goes 0, 1, and at 2 the list is used up and shown is called, if there is one.
    if (first < parts.size())
        parts[first]->showOneArea(
            [this, round, first, shown = std::move(shown)] { enterTables(round, first + 1, shown); });
    else if (shown)
        shown();
}

void Scene_newLeagueReady::setAllNormal() {
    // Covers the hidden rounds too, so no mark is left on a table that comes back later.
    for (const auto& [round, parts] : leagueGroups_)
        for (const auto& part : parts) part->setNormol();
}
