/*
 * Plays a level with the player at the cue. `start` builds the level, connects menu, coach and
 * table, and opens play before the coach speaks; each stroke then passes through `nextShot`,
 * `shotBegins` and `shotEnds` to `ended`, which settles it. The ideal shot can be bought and
 * watched along the way, either in place of the level or above it. `isOver_` closes the side ways
 * once the last stroke is done, and `MasterTries` carries the failures from one attempt to the
 * next.
 */
#include "game/master/logic_masterlevel.h"

#include "game/base/analysismanager.h"
#include "game/frame/director.h"
#include "game/general/message_dialogs.h"
#include "game/master/coach.h"
#include "game/master/dialog_buymastervideo.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/menu_panels.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gameturning.h"
#include "game/match/titles/widget_msgtips.h"
#include "game/match/titles/widget_titlemaster.h"
#include "game/rules/guides.h"
#include "game/session/net_guide.h"
#include "game/session/net_master.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

namespace {
constexpr const char *otherBall = "301001", *leaveTable = "301009";
// The first that isn't led by the hand tells how shots are worth, if nothing has before.
constexpr int scoringLevel = 5;
constexpr int manyFailures = 8; // after which the ideal shot is pointed to
} // namespace

void Logic_masterNormal::start(const Args& args) {
    // For an unknown level `build` is already on its way to the road, and there is no scene to
    // connect to.
    if (!build(args[0].text(), false)) return;
    table_->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), false);
    coach_ = make<Logic_masterSpeech>(*scene_, *title_);
    fillMenu();
    on(scene_->evMasterRefresh, [this] { restart(); });
    on(scene_->evTurnShow, [this] {
        scene_->turningLogic->setValidArea(static_cast<Logic_gameTurning::Area>(step().teachArea));
    });
    on(table_->evObjBall, [this](int ball) {
        // A negative number means that no ball is aimed at; the tip then stays as it is.
        if (ball < 0) return;
        isWanted(ball) ? scene_->msgTipsWidget->tipsEnd() : scene_->msgTipsWidget->tipsPlay(otherBall);
    });
    on(title_->evMasterHit, [this] { playVideo(); });
    // The button shines from the eighth failure on, or earlier if `isPackUnused` says so for this
    // level.
    if (net<MasterTries>().failures >= manyFailures || isPackUnused(levelId_)) scene_->menuLogic->showBtnFX();
    openPlay();
    meetCoach(args[1].truth());
}

void Logic_masterNormal::fillMenu() {
    Logic_gameMenu& menu = *scene_->menuLogic;
    on(menu.evBtLeft, [this, &menu] {
        if (!menu.clubMenuShowOrHide()) playVideo();
    });
    on(menu.evBtRight, [&menu] { menu.clubMenuShowOrHide("option"); });
    on(menu.optionWidget->evExitGame, [this, &menu] {
        menu.clubMenuShowOrHide();
        askToLeave();
    });
}

void Logic_masterNormal::meetCoach(bool isFromRoad) {
    const auto open = [this, isFromRoad] { coach_->open(city_, isFromRoad); };
    // The lesson belongs to level 5 alone, and only if the guide hasn't been ended before.
    // Otherwise the coach begins at once; with the lesson, only after its dialog has closed.
    if (userInfo().getIsGuideEnd(guides::scoring) || net<Net_master>().getCurLevel() != scoringLevel)
        return open();
    mark(guides::scoring);
    openDialog("Dialog_guideInstructions", {guides::scoring}, bound(open));
}

bool Logic_masterNormal::isNew() const {
    // With a progress of 4 in this city level 5 is new, with 5 it no longer is.
    return Net_master::levelOf(levelId_) > net<Net_master>().checkLevelProgressK(city_);
}

void Logic_masterNormal::nextShot() {
    table_->canHitState();
    table_->aimHelpFunc(nextBall());
}

void Logic_masterNormal::shotBegins(const pool::Hit& hit) {
    coach_->judge(step(), hit);
}

void Logic_masterNormal::shotEnds(bool isPassed, int ring) {
    coach_->shotEnds(isPassed, isKick(), ring);
}

void Logic_masterNormal::ended(bool isPassed) {
    // Set before anything else: from here on `restart`, `askToLeave` and `playVideo` return at
    // once, and an answer to an open question changes nothing.
    isOver_ = true;
    if (const auto question = question_.lock()) question->dialogHide();
    closeDialog("Dialog_playerInfo");
    scene_->menuLogic->optionWidget->setExitBtnState(false);
    settle(isPassed, false);
}

void Logic_masterNormal::lost() {
    // The count outlives this level, as a replay builds a new one. It is cleared by a server's
    // answer, by leaving for the road or by a first look at the film.
    ++net<MasterTries>().failures;
}

void Logic_masterNormal::settled() {
    net<MasterTries>().reset();
    scene_->menuLogic->stopBtnFX();
}

void Logic_masterNormal::goOn() {
    const Net_master& road = net<Net_master>();
    if (isWon() && isRoadNext(road.getSelectedCity(), road.getSelectedLevel())) return leaveToRoad();
    // After a win the selected level is played, otherwise the same one again. The module is chosen
    // anew, since progress may have ended the guided levels.
    const std::string next = isWon() ? road.getSelectedLevelID() : levelId_;
    leaveFor(masterModuleOf(next), {next});
}

void Logic_masterNormal::restart() {
    if (isOver_ || !canRestart()) return;
    MasterTries& tries = net<MasterTries>();
    ++tries.refreshes;
    // Beginning anew counts as a failure too, so it also brings the hint at the ideal shot closer.
    ++tries.failures;
    analysismanager::logEvent("master_lvRefreshClick", Value::of({{"关卡ID", levelId_}}));
    leaveFor(masterModuleOf(levelId_), {levelId_});
}

void Logic_masterNormal::askToLeave() {
    if (isOver_) return;
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(leaveTable));
    question_ = question;
    on(question->evClose, [this](bool confirmed) {
        // The dialog can stay open while the balls roll, so the level may be over by the time of
        // the answer.
        if (!confirmed || isOver_) return;
        net<MasterTries>().reset();
        leaveToRoad();
    });
}

// The ideal shot.

void Logic_masterNormal::playVideo() {
    // While balls move the film can't start: it would replace or halt a stroke that is still
    // running.
    if (isOver_ || isBuying_ || table_->isMoving()) return;
    // One that was bought just before the game ended still passes its level.
    if (net<Net_master>().isHavedVideo(levelId_)) return playOneVideo(isNew());
    if (isPackBought(levelId_)) return buyVideo(); // all of the city's are paid for
    const auto offer = openDialog<Dialog_buyMasterVideo>(levelId_);
    question_ = offer;
    on(offer->evBuy, [this] { buyVideo(); });
}

void Logic_masterNormal::buyVideo() {
    // A second press while the server is still being asked does nothing. The flag falls with the
    // answer, also on an error, so that buying can be tried again.
    if (std::exchange(isBuying_, true)) return;
    net<Net_master>().buyMasterVideo(levelId_, bound([this](const Value& error, const Value&) {
                                         isBuying_ = false;
                                         if (error.truth() || isOver_) return;
                                         const auto offer = question_.lock();
                                         // Bought with the city's pack there was no offer to
                                         // close, so the film starts directly; otherwise it waits
                                         // until the dialog is gone.
                                         if (!offer) return playOneVideo(true);
                                         offer->dialogHide(bound([this] { playOneVideo(true); }));
                                     }));
}

// Seen for the first time it takes the level's place, and passes it. Later it lies above the level, which waits.
void Logic_masterNormal::playOneVideo(bool isFirst) {
    const char* film = isKick() ? "masterKBallVideo" : "masterNormalVideo";
    if (isFirst) {
        net<MasterTries>().reset();
        leaveFor(film, {levelId_, true});
        return;
    }
    // Scene and table have agents of their own, so all three are halted. The list is copied into
    // `back`, which resumes the same three after this method has returned.
    const std::array<Agent, 3> halted = {rtAgent, scene_->rtAgent, table_->rtAgent};
    for (const Agent& agent : halted) agent->pause();
    scene_->hide();
    const Logic* review = GDirector().moudle(film, {levelId_});
    const auto back = [this, halted] {
        for (const Agent& agent : halted) agent->resume();
        scene_->show();
    };
    // If the film couldn't be opened, the level comes back at once; it would otherwise stay hidden
    // and halted.
    review ? on(review->rtAgent->evRemoved, back) : back();
}
