/*
 * Plays a stage of the older campaign on lives instead of points. After a stroke or a timeout,
 * ended takes off the lives and either finishes or calls goOn, which picks what follows: an offer
 * of lives, the ball in hand, or the next shot with its clock. curLife_ and isInHand_ carry the
 * state between strokes. The normal stage settles with tips and then the result, the special one
 * with a result that has no total score.
 */
#include "game/older/famous_stage.h"

#include "game/famous/famous_result.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/results/change_tips.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/titles/logic_gamecountdown.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/older/game_tips.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

#include <algorithm>

namespace older {
namespace {
constexpr const char* playOn = "301005";
constexpr int stagesBall = 3;                  // the number of the result's ball
constexpr double shotTime = 30, countTime = 4; // seconds
} // namespace

void Logic_famousGameNormal::start(const Args& args) {
    isInHand_ = false;
    // This must come first: the rules below are taken from stage_, and scene_ may still be empty
    // afterwards, which ends the start early.
    OlderStage::start(args);
    curLife_ = lives();
    rules_ = withoutFines(*stage_);
    const CuePtr cue = net<Net_newCue>().getCueByID(userInfo().getCurCue());
    score_ = std::make_unique<StageScore>(rules_, *cue);
    if (!scene_) return;
    table_->setCue(cue, false); // it only adds points
    scene_->titleBgWidget->addPingInfo();
}

void Logic_famousGameNormal::opened() {
    make<Logic_guideGameTips>(scene_->symbols()["cont_contentGame_act_game"])->guideStart(2);
    goOn();
}

void Logic_famousGameNormal::ended(StageFoul foul, double) {
    // No more than are left: with 1 life and a stroke that costs 2, lost is 1 and curLife_ stops
    // at 0, the value that goOn tests for.
    const int lost = std::min(curLife_, foul == StageFoul::timeOut ? 1 : livesLost(table_->contacts()));
    curLife_ -= lost;
    if (lost > 0) scene_->titleBgWidget->leftBallBg->loseAnyLifeBalls(lost);
    isInHand_ = !table_->physics().isOnTable(0);
    showScore();
    // Clearing is tested before the lives, so whoever clears the table with the last life finishes
    // and isn't asked to buy more.
    isCleared() ? finish() : goOn();
}

void Logic_famousGameNormal::timeOut() {
    if (isOver()) return;
    table_->notCanHitState();
    recordHand();
    // A turn that ran out is recorded as a stroke of zeros and takes its number from times_, so
    // the shots sent to the server contain it.
    recordStroke("hit", {0, 0, 0, 0, 0}, times_++);
    ended(StageFoul::timeOut, score_->endTime());
}

void Logic_famousGameNormal::goOn() {
    if (curLife_ == 0) return moreLives();
    isInHand_ ? takeInHand() : nextShot();
}

void Logic_famousGameNormal::nextShot() {
    table_->canHitState();
    scene_->countDownLogic->start(shotTime);
}

// Who wants none has come to the end of the stage.
void Logic_famousGameNormal::moreLives() {
    table_->notCanHitState();
    const auto offer = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(playOn));
    offer->widthTimes(net<Net_famousTest>().getBuyLifeTimes());
    on(offer->evClose, [this](bool confirmed) {
        if (!confirmed) return finish();
        // The qualified call goes past the override, which is capped to what can be shown. The
        // reply tells a total, so 5 before and 8 after give 3 lives to play with.
        const int before = net<Net_famousTest>().FamousRequests::getLife();
        net<Net_famousTest>().buyLife(bound([this, before](const Value& error, const Value& data) {
            if (error.truth()) return moreLives();
            curLife_ = data["life"].whole() - before;
            scene_->titleBgWidget->leftBallBg->initLifeBalls(curLife_);
            goOn();
        }));
    });
}

void Logic_famousGameNormal::retry() {
    if (isOver()) return leave();
    if (table_->isMoving()) return;
    // Touches and clock stop while the server answers; on an error goOn takes up the turn again
    // with the same lives.
    lock_ = ui::filter();
    scene_->countDownLogic->cancel();
    net<Net_famousTest>().refresh(levelId_, shots(), bound([this](const Value& error, const Value& data) {
                                      lock_.cancel();
                                      if (error.truth()) return goOn();
                                      // The same three arguments that OlderStage::start reads, in
                                      // its order.
                                      leaveFor("olderFamousGame", {levelId_, data, lobby_});
                                  }));
}

void Logic_famousGameNormal::settled(const Value& reply, int) {
    scene_->countDownLogic->cancel();
    scene_->changeTipsLogic->setIsCanGetExp(reply["isFirst"].truth());
    scene_->isAllIntervalEnd(bound([this, reply] {
        scene_->changeTipsLogic->show({MatchSystem::famous, sceneNumber(), hasWon_},
                                      bound([this, reply] { showResult(reply); }));
    }));
}

void Logic_famousGameNormal::showResult(const Value& reply) {
    Logic_gameResult& result = *scene_->resultLogic;
    result.setBtnIcon(nullptr, nullptr, "continue");
    result.startBallResult(hasWon_, stagesBall);
    result.updateTotalScore(score_->total(), countTime);
    make<Widget_famousResult>(result.panel(), score_->points(), "", reply);
    quiet_.reset();
}

void Logic_famousGameSpecial::settled(const Value&, int) {
    scene_->isAllIntervalEnd(bound([this] {
        scene_->resultLogic->setBtnIcon(nullptr, nullptr, "continue");
        scene_->resultLogic->hideTotalScore();
        scene_->resultLogic->startBallResult(hasWon_, stagesBall);
        quiet_.reset();
    }));
}
} // namespace older
