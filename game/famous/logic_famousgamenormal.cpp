/*
 * Plays a stage whose table is cleared for points, from the first aim to the result panel. Table
 * events drive it: a stroke is recorded, potted balls are scored and shown, and once the balls
 * rest and the flying points have arrived the shot is closed with its foul and its cost. A clock
 * that runs out closes a shot as well. A closed shot leads to the next one, with or without the
 * cue ball in hand, or to finish() when the object balls are gone. The server's reply then decides
 * between win and loss, and a chain of callbacks leads to the panel.
 */
#include "game/base/analysismanager.h"
#include "game/base/config.h"
#include "game/famous/famous_result.h"
#include "game/famous/famous_title.h"
#include "game/famous/logic_famousgame.h"
#include "game/general/message_dialogs.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/results/change_tips.h"
#include "game/match/results/logic_gameresult.h"
#include "game/match/scene_game.h"
#include "game/match/table/widget_powerbar.h"
#include "game/match/titles/logic_gamecountdown.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/widget_msgtips.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/session/config_reward.h"
#include "game/session/net_famousnewzel.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"

#include <cmath>

namespace {
constexpr const char *scoreSkin = "10601001", *restartStage = "301008", *tooFewLives = "301004";
constexpr int stagesBall = 3;   // the number of the result's ball
constexpr double totalTime = 4; // of the count, in seconds

// The words passed to setType() in this class have to be spelled as they are here, the empty one
// apart.
const BossWords::Groups stageWords = {{"threeStar", "twoStar", "oneStar"},
                                      {"sevenNumber", "sevenCombo", "fiveNumber", "fiveCombo", "threeNumber",
                                       "threeCombo", "ballPocket", "miss"},
                                      {"start", "afk", "badStart"}};

// Only lengths of exactly 3, 5 and 7 have a word, so a run that grows from 3 to 4 is not praised a
// second time.
const char* runWord(int length, bool isInOrder) {
    if (length == 7) return isInOrder ? "sevenNumber" : "sevenCombo";
    if (length == 5) return isInOrder ? "fiveNumber" : "fiveCombo";
    if (length == 3) return isInOrder ? "threeNumber" : "threeCombo";
    return "";
}

// What the referee says of a foul.
const char* tipOf(StageFoul foul) {
    return foul == StageFoul::timeOut ? "105001" : foul == StageFoul::cueBall ? "102001" : "102003";
}

// The first balls, as the server lays them: x0, y0, x1 ...
std::optional<TableState> tableOf(const Value& places) {
    // The list counts from 1 and holds two numbers for each ball, so its length has to be even.
    // Four is the least, the cue ball and one object ball; whatever fails the test gives no table,
    // and build() then refuses the stage.
    const int count = places.size();
    if (count < 4 || count % 2 || count > 2 * pool::BALLS) return {};
    const Value map = Value::list();
    for (int i = 1; i <= 2 * pool::BALLS; ++i) map.add(i <= count ? places[i] : Value(0));
    // A set bit means that the ball is off the table. Six numbers are three balls: (1 << 3) - 1 is
    // 7, and the flag becomes 0xfff8, which leaves balls 0 to 2 in play and their zero-filled
    // successors out.
    return TableState::ofServer(Value::of({{"map", map}, {"mapFlag", 0xffff & ~((1 << count / 2) - 1)}}));
}
} // namespace

void Logic_famousGameNormalNew::start(const Args& args) {
    const std::string id = args[1].text("");
    // An id of another family gets this default record, so stage_ is never null after start(). It
    // is static because stage_ keeps its address.
    static const StageRecord none;
    stage_ = records::familyOf(id) == StageRecord::family ? &::record<StageRecord>(id) : &none;
    // The result tells the first target after a loss, so a record without three targets gets no
    // table and is turned away by build().
    const bool isStage = stage_->targets.size() == 3;
    // Has to stand before open(), because the tips ask score() for the points.
    score_ = std::make_unique<StageScore>(*stage_, *net<Net_newCue>().getCueByID(userInfo().getCurCue()));
    // When build() fails it has already begun to leave and has made no scene, so nothing below may
    // run.
    if (!build(id, isStage ? tableOf(args[2]["mapData"]["my_map"]) : std::nullopt, scoreSkin,
               "famousGameNormal", stageWords))
        return;
    const gameui::Symbols& symbols = scene_->symbols();
    title_ = make<Widget_titleFamous>(symbols["cont_titleBg_unit_titleEnemy"],
                                      symbols["cont_contentGame_act_game"]);
    bar_ = make<Widget_titleFamousScore>(symbols["cont_titleBg_unit_titleBallBg_r"]);
    flights_ = make<Logic_gameFlyGoal>(*scene_, *bar_);
    scene_->titleBgWidget->setLeftBtn("master");
    listenToTable();
    listenToPlayer();
    // The first shot starts with the cue ball in hand, as isInHand_ is true from the outset.
    if (isInHand_) table_->freeBall(0, {.isBehindLine = true});
    open();
}

// Runs once, when the first tips have gone, so reading them costs no time. With the debug flag
// set, the boss plays his words and the clock is not started.
void Logic_famousGameNormalNew::opened() {
    if (config().debugcfg["isFamousPopTest"].truth()) return boss_->playAll();
    boss_->setType("start");
    boss_->isCanUp();
    scene_->countDownLogic->start(stage_->time);
}

// A shot.

void Logic_famousGameNormalNew::listenToTable() {
    on(table_->evHitBegin, [this](const pool::Hit& hit) {
        // From now on a cue ball in hand is no longer bound to the area behind the line, see
        // takeInHand().
        isOpen_ = true;
        // The placing goes into the record before the stroke that follows from it.
        recordHand();
        recordStroke("hit", hit, times_);
    });
    on(table_->evBall2Bag, [this](int ball, int pocket, int) { pot(ball, pocket); });
    on(table_->evHitEnd, [this](bool, bool) {
        // Points may still be flying when the balls lie. The listener then cancels itself before
        // it calls rest(), or it would close a later shot a second time.
        if (flights_->testFlyGoalIsOver()) return rest();
        arrival_ = own(flights_->evFlyGoalEnd.add([this] {
            arrival_.cancel();
            rest();
        }));
    });
}

// The balls lie, and all points have arrived.
void Logic_famousGameNormalNew::rest() {
    const pool::Contacts& shot = table_->contacts();
    // A miss is a shot in which the cue ball, number 0, touched no other ball. Object balls that
    // strike each other do not count, and neither do contacts of another kind.
    const bool hasMissed = std::none_of(shot.begin(), shot.end(), [](const pool::Contact& contact) {
        return contact.kind == pool::Contact::ball && (contact.a == 0 || contact.b == 0);
    });
    // The stroke was recorded with the old number, so the first shot is 1 and the next one 2.
    ++times_;
    if (hasMissed) boss_->setType("miss");
    // The score has to be settled before ended(), which shows it.
    const double lost = score_->endShot(shot);
    ended(stageFoul(shot), lost);
}

void Logic_famousGameNormalNew::listenToPlayer() {
    // The clock stops as the player lets go, not when the cue has swung.
    on(scene_->powerBarWidget->evTouchUp, [this](int force) {
        // A release without force leaves the clock running.
        if (force > 0) scene_->countDownLogic->cancel();
    });
    on(scene_->countDownLogic->evTimeOver, [this] { timeOut(); });
    on(scene_->evRight, [this] { isWon_ ? leave() : retry(); });
    on(scene_->evMasterRefresh, [this] {
        // Tested here and again when the question closes, since the stage can end while the dialog
        // is open.
        if (isOver()) return;
        const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData(restartStage));
        question->withRefreshCardCount(stage_->reduceLife);
        on(question->evClose, [this](bool confirmed) {
            if (confirmed && !isOver()) retry();
        });
    });
}

// Where the ball lies that was in the hand.
void Logic_famousGameNormalNew::recordHand() {
    // Only the first call after the ball was in hand writes an entry, so strokes and timeouts can
    // both call this without a check of their own.
    if (!std::exchange(isInHand_, false)) return;
    const pool::Position at = table_->physics().getPosition(0);
    record("freeball", Value::of({{"x", at.x}, {"y", at.y}}));
}

void Logic_famousGameNormalNew::pot(int ball, int pocket) {
    const double points = score_->pot(ball);
    showScore();
    // A potted cue ball ends here: it adds to no run on the title and sends no points flying.
    if (ball == 0) return boss_->setType("ballPocket");
    boss_->setType(runWord(score_->shotRun(), false));
    // The run of shots and the run of numbers are judged apart. With both at 3, threeCombo is
    // passed on first and then threeNumber.
    boss_->setType(runWord(score_->numberRun(), true));
    title_->cueComboAction(Widget_titleFamous::Counter::shots);
    if (score_->numberRun() > 1) title_->cueComboAction(Widget_titleFamous::Counter::numbers);
    const int next = ball + 1;
    // After ball 4 the title gets ball 5 if that still lies on the table, and null if it has gone.
    title_->nextBallShow(table_->physics().isOnTable(next) ? scene_->getBalls()[static_cast<size_t>(next)]
                                                           : nullptr);
    // These flights are what the end of the stroke waits for before the shot is closed.
    if (points > 0)
        flights_->flyGoalStart(
            {Score::From::inBag, pocket, {}, static_cast<int>(points), score_->progress()});
}

void Logic_famousGameNormalNew::showScore() {
    tellScore();
    title_->setComboAmount(score_->shotRun(), score_->numberRun());
    // The stars index this list, so they have to stay within 0 and 3.
    constexpr const char* words[] = {"", "oneStar", "twoStar", "threeStar"};
    boss_->setType(words[score_->stars()]);
}

void Logic_famousGameNormalNew::timeOut() {
    if (isOver()) return;
    table_->notCanHitState(); // whatever a finger still holds shoots no more
    recordHand();
    recordStroke("timeout", {0, 0, 0, 0, 0}, times_);
    // The comparison sees the number before it is raised: only a timeout on shot 1 is a bad start.
    // A timeout uses up a number just as a stroke does.
    if (times_++ == 1) boss_->setType("badStart");
    ended(StageFoul::timeOut, score_->endTime());
}

// Strokes and timeouts meet here. The foul decides whether the cue ball comes to hand; the cost
// has already been taken from the score and is only shown.
void Logic_famousGameNormalNew::ended(StageFoul foul, double lost) {
    if (foul != StageFoul::none) {
        isInHand_ = true;
        scene_->msgTipsWidget->tipsPlay(tipOf(foul));
        // The callback does nothing, but it holds the scene's presentation for as long as the bar
        // keeps the callback.
        if (lost > 0)
            bar_->updateAfterDeduct(score_->progress(), static_cast<int>(lost),
                                    [presentation = scene_->presentation()] {});
    }
    showScore();
    // While a restart is being asked for, a cleared table is not sent in. If the server refuses,
    // startAnew() finds the table cleared and calls finish() itself.
    if (isCleared()) return isStartingAnew_ ? void() : finish();
    boss_->isCanUp();
    foul == StageFoul::none ? nextShot() : takeInHand();
}

bool Logic_famousGameNormalNew::isCleared() const {
    // Bit 0 is the cue ball and is set by hand, so it does not matter where that lies. 0xfffe
    // becomes 0xffff and is cleared; 0xfffc becomes 0xfffd, as ball 1 is still there.
    return (table_->physics().getMapFlag() | 1) == 0xffff;
}

void Logic_famousGameNormalNew::takeInHand() {
    // Play goes on only when the cue ball has been brought. A timeout before any stroke keeps it
    // behind the line; after a stroke it may be placed without that limit.
    table_->bringCueBall([this] {
        nextShot();
        table_->freeBall(0, {.isBehindLine = !isOpen_});
    });
}

void Logic_famousGameNormalNew::nextShot() {
    table_->canHitState();
    table_->helpAimNextObj();
    scene_->countDownLogic->start(stage_->time);
}

// The end.

void Logic_famousGameNormalNew::settled(const Value& reply, int) {
    scene_->countDownLogic->cancel();
    // The server's word counts, not the local score. It also turns the right button from a replay
    // into the way out.
    isWon_ = reply["result"].text("") == "win";
    if (score_->stars() > 0)
        analysismanager::logEvent("famous_lvStar" + std::to_string(score_->stars()) + "Pass",
                                  Value::of({{"关卡ID", stageId_}}));
    // The error is left unread, so the result is shown whatever the callback reports.
    net<Net_newCue>().getCueGainReward(
        "famous", stageId_,
        bound([this, reply](const Value&, const Value& bonus) { tellChanges(reply, bonus); }));
}

// The steps are nested so that they follow one another: running intervals, the boss's words, the
// change tips, then the result.
void Logic_famousGameNormalNew::tellChanges(const Value& reply, const Value& bonus) {
    scene_->isAllIntervalEnd(bound([this, reply, bonus] {
        boss_->isCanUp(bound([this, reply, bonus] {
            scene_->changeTipsLogic->show({MatchSystem::famous, sceneNumber(), isWon_},
                                          bound([this, reply, bonus] { showResult(reply, bonus); }));
        }));
    }));
}

void Logic_famousGameNormalNew::showResult(const Value& reply, const Value& bonus) {
    Logic_gameResult& result = *scene_->resultLogic;
    // The word has to match what evRight does: leave after a win, retry after a loss.
    result.setBtnIcon("exit", nullptr, isWon_ ? "continue" : "replay");
    result.startBallResult(isWon_, stagesBall);
    result.updateTotalScore(score_->total(), totalTime);
    const auto panel = make<Widget_famousResult>(
        result.panel(), score_->points(), stageId_,
        Value::of({{"comboShot", reply["comboShot"]},
                   {"comboNum", reply["comboNum"]},
                   {"reward", Config_reward::getRewardList(reply["reward"])}}));
    if (!isWon_) panel->tellGoal(stage_->targets.front());
    result.showCueReward("${STAGE_CUE_BONUS}", userInfo().getCurCue(), bonus);
    // Lets go of the hold on RewardQueue that build() took, now that the result stands.
    quiet_.reset();
}

// Asked first, then paid: the lives leave when the server has agreed.
void Logic_famousGameNormalNew::retry() {
    net<Net_famousNewZel>().hasLives(stage_->reduceLife, bound([this, wasOver = isOver()](bool areEnough) {
                                         // An answer counts only for the state it was asked in. If
                                         // the last shot ends a running stage while the lives are
                                         // being checked, the restart is dropped; asked from the
                                         // result panel, both values are true and it goes on.
                                         if (wasOver != isOver()) return; // the stage has ended meanwhile
                                         if (areEnough) return startAnew();
                                         buyLives(tooFewLives, bound([this, wasOver](int won) {
                                                      scene_->titleBgWidget->leftBallBg->addLifeBalls(won);
                                                      // Checks the lives afresh, as those just bought may
                                                      // still be too few.
                                                      if (wasOver == isOver()) retry();
                                                  }));
                                     }));
}

void Logic_famousGameNormalNew::startAnew() {
    Net_famousNewZel& famous = net<Net_famousNewZel>();
    const int cost = stage_->reduceLife, have = famous.getLife();
    isStartingAnew_ = true;
    // Touches stay blocked until an error frees them; on success the lock is kept up to the change
    // of scene.
    lock_ = ui::filter();
    scene_->countDownLogic->cancel();
    famous.startGame(stageId_, bound([this, cost, have](const Value& error, const Value& data) {
                         // After a refusal the stage goes on where it stood. If balls are still
                         // moving the clock is left alone, because the end of the shot starts it.
                         if (error.truth()) {
                             lock_.cancel();
                             isStartingAnew_ = false;
                             if (isOver()) return;
                             if (isCleared()) return finish();
                             if (!table_->isMoving())
                                 scene_->countDownLogic->resetCD(scene_->countDownLogic->getLostTime());
                             return;
                         }
                         net<Net_famousNewZel>().setLife(have - cost);
                         scene_->titleBgWidget->leftBallBg->loseAnyLifeBalls(
                             cost, bound([this, data] {
                                 // The same layout that start() reads: the id at 1 and the
                                 // server's data at 2.
                                 leaveThroughLoading("famousGameNormal", {stage_->addLife, stageId_, data});
                             }));
                     }));
}
