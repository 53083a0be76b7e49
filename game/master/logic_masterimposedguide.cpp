/*
 * Leads the player through the first levels, on top of the normal play of a level. Until scoring
 * has been taught, the button to begin anew is locked; the coach's opening words then end in the
 * lesson that unlocks it. One level goes further and locks most other controls, so that the way
 * leads to its film.
 */
#include "game/frame/action.h"
#include "game/general/guide_finger.h"
#include "game/master/coach.h"
#include "game/master/logic_masterlevel.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gameaim.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"
#include "game/match/titles/title_card.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/match/titles/widget_titlemaster.h"
#include "game/rules/guides.h"
#include "game/session/net_guide.h"
#include "game/session/net_master.h"
#include "game/session/user_info.h"

namespace {
constexpr const char* filmLevel = "10801003";
constexpr int fromLevel = 4; // how shots score is taught from here on
} // namespace

bool Logic_masterGeneralImposedGuide::canRestart() const {
    // The flag covers the rest of this level after the lesson; in later ones the player's record
    // answers.
    return isUnlocked_ || userInfo().getIsGuideEnd(guides::scoring);
}

void Logic_masterGeneralImposedGuide::meetCoach(bool isFromRoad) {
    const Net_master& road = net<Net_master>();
    const bool isFirst = isNew();
    if (!canRestart()) {
        scene_->titleBgWidget->setLeftBtn("master", false);
        // Created only while the button is locked. `teachScoring` relies on it, and is handed on
        // only when `canRestart` is false.
        restart_ = make<GameAction>("act_refreshFX", scene_->symbols()["cont_act_refreshFX"]);
        restart_->playAction("act_refreshFX_locked");
    }
    // Worked out before `mark` is called for the same guide, which `canRestart` asks about. Level
    // 3 teaches nothing yet, level 4 does.
    const bool isTaught = !canRestart() && road.getCurLevel() >= fromLevel;
    if (isFirst)
        coach_->say("guideOpening", road.getCurLevel(),
                    isTaught ? [this] { teachScoring(); } : std::function<void()>());
    else
        coach_->open(city_, isFromRoad);
    if (isTaught) {
        mark(guides::scoring);
        // Only `teachScoring` gives this lock up, and only the opening words lead there. On a
        // level that isn't new, the touch would stay blocked.
        if (isFirst) lesson_ = ui::filter();
    }
    if (levelId_ == filmLevel && road.getCurLevel() == Net_master::levelOf(filmLevel) &&
        !road.isHavedVideo(filmLevel))
        pointToVideo();
}

// The way to begin a level anew is given, and what shots are worth.
void Logic_masterGeneralImposedGuide::teachScoring() {
    // The button and the lesson wait for the end of the animation, and the touch is freed before
    // the dialog opens, which needs it.
    restart_->playAction("act_refreshFX_unlocked", [this] {
        restart_->hide();
        isUnlocked_ = true;
        scene_->titleBgWidget->setLeftBtn("master");
        lesson_.cancel();
        openDialog("Dialog_guideInstructions", {guides::scoring});
    });
}

// This one is too hard for a beginner: the ideal shot, which costs nothing here, is the way on.
void Logic_masterGeneralImposedGuide::pointToVideo() {
    scene_->menuLogic->showBtnFX();
    scene_->menuLogic->showTap();
    scene_->aimLogic->setIsCanAiming(false);
    scene_->gearBarWidget->lockUI();
    scene_->powerBarWidget->lockUI();
    scene_->setFriendBtnState(false);
    title_->lockUI();
    scene_->titleBgWidget->playerInfo->lockUI();
    for (const char* button : {"btn_titleBg_tunning", "btn_titleBg_master", "btn_menuGame_r"})
        scene_->lockOneBtn(button, false);
}
