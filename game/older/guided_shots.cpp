/*
 * Teaches four shots on a real table, in two versions that share GuidedShots. For each shot lay
 * builds the table, enter opens the lesson, demonstrate plays the ideal stroke and letTry hands
 * over the cue; the end of a stroke always comes back to ended, where isShowing_ tells a
 * demonstration from a try. advance moves level_ on, and the last shot goes through openLast to
 * finish. Nearly every step is the callback of a spoken line, with touches locked until the
 * player's turn. The master's version adds skipping, rewards and a report to the server; the
 * campaign's shows each shot before it is tried.
 */
#include "game/older/guided_shots.h"

#include "game/base/analysismanager.h"
#include "game/general/config_guide.h"
#include "game/general/config_master.h"
#include "game/general/guide_finger.h"
#include "game/match/logic_gamemenu.h"
#include "game/match/logic_poolgeneral.h"
#include "game/match/menu_panels.h"
#include "game/match/online/seats.h"
#include "game/match/scene_game.h"
#include "game/match/table/logic_gametable.h"
#include "game/match/table/logic_gameturning.h"
#include "game/match/table/widget_gearbar.h"
#include "game/match/table/widget_powerbar.h"
#include "game/match/titles/title_ballrow.h"
#include "game/match/titles/widget_titlebg.h"
#include "game/match/titles/widget_titlemaster.h"
#include "game/rules/master_level.h"
#include "game/session/config_reward.h"
#include "game/session/net_guide.h"
#include "game/session/net_newcue.h"
#include "game/session/reward_queue.h"
#include "game/session/user_info.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace older {
namespace {
constexpr const char *tableId = "10601002", *masterCue = "10402004";
constexpr const char *tooWeak = "17108023", *seenLobby = "17102005";
constexpr double handTime = 1, beforeStart = 1, strikePause = 2, spinStays = 3; // seconds
// A full stroke makes 99 points, so the limit of 98 for the last shot lies just below it.
constexpr int nearlyFull = 98, scale = 99;                                      // of the power bar

constexpr GuidedCourse masterCourse = {{
    {"11501001", "17108028", "17108002", nullptr, "17108003", "17108004", "17108005", "17108006", "17098001"},
    {"11501009", "17108029", "17108008", "17108009", "17108010", "17108011", "17108012", "17108013",
     "17098002"},
    {"11503035", "17108030", "17108015", "17108016", "17108017", "17108018", "17108019", "17108020",
     "17098003"},
    {"11503049", "17108021", "17108022"},
}};
// The same four maps as above, but without the ninth entries.
constexpr GuidedCourse famousCourse = {{
    {"11501001", "17108001", "17108002", nullptr, "17108003", "17108004", "17108005", "17108006"},
    {"11501009", "17108007", "17108008", "17108009", "17108010", "17108011", "17108012", "17108013"},
    {"11503035", "17108014", "17108015", "17108016", "17108017", "17108018", "17108019", "17108020"},
    {"11503049", "17108021", "17108022"},
}};

// Truncates: a stroke of half the maximum gives 49, not 49.5.
int points(int force) {
    return static_cast<int>(static_cast<double>(force) / pool::Constants().HIT_MAX * scale);
}

double degreesBetween(const pool::Hit& a, const pool::Hit& b) {
    const double lengths = std::hypot(a.ax, a.ay) * std::hypot(b.ax, b.ay);
    // A hit without a direction has no angle; this also avoids a division by zero.
    if (lengths == 0) return 0;
    const double cosine = (static_cast<double>(a.ax) * b.ax + static_cast<double>(a.ay) * b.ay) / lengths;
    // Rounding can push the cosine slightly past 1, where acos would give NaN. For (1, 0) and (0,
    // 1) the cosine is 0 and the result 90.
    return std::acos(std::clamp(cosine, -1.0, 1.0)) * 180 / std::numbers::pi;
}
} // namespace

void GuidedShots::start(const Args&) {
    scene_ = make<Scene_game>();
    scene_->tableLogic->setTableByID(tableId);
    seatPlayer(*scene_);
    scene_->titleBgWidget->addLeftBallHoles();
    const gameui::Symbols& symbols = scene_->symbols();
    coach_ = make<Widget_titleMaster>(symbols["cont_titleBg_unit_titleEnemy"]);
    steps_ = make<Widget_guideMasterStep>(symbols["cont_titleBg_unit_titleBallBg_r"]);
    table_ =
        make<Logic_poolGeneral>(*scene_, TableState::ofRecord(Config_master::getMapData(shot().map)["map"]));
    on(table_->evHitBegin, [this](const pool::Hit& hit) { begin(hit); });
    on(table_->evBall2Bag, [this](int ball, int, int) {
        scene_->titleBgWidget->leftBallBg->targetBallsInBagAni(ball);
        // One bit for each ball, so ball 3 sets 8. Balls that fall in a demonstration don't count
        // for the player.
        if (!isShowing_) fallen_ |= 1u << ball;
    });
    on(table_->evHitEnd, [this](bool, bool) { ended(); });
    on(table_->evLimitForce, [this](int force) {
        if (isLast() && force > 0) say(tooWeak, [] {});
    });
    lay();
    lock();
    prepare();
    own(rtAgent->after(beforeStart, [this] {
        // Locked again because prepare has run since the first lock and may have set open_; the
        // master's skip button gets through from here on.
        lock();
        greet([this] { enter(); });
    }));
}

// A voice that is missing, or switched off, still leaves the time to read.
void GuidedShots::say(const char* line, std::function<void()> next) {
    // A course may leave a line out with nullptr; the next step then follows at once.
    if (!line) return next();
    const Value& words = Config_guide::getGuideData(line)["basicData"];
    coach_->talkShow(words["tips"], std::max(2.0, voice_.playMusicOnce(words["sound"].text())),
                     bound(std::move(next)));
}

void GuidedShots::lock() {
    lock_ = ui::filter(open_);
}

void GuidedShots::halt() {
    table_->endMotion();
    scene_->turningLogic->hide();
    // finger_ is emptied before the removal, so nothing finds a finger that is already going.
    if (finger_) std::exchange(finger_, nullptr)->remove();
}

// Sets the table for the current level and reads its goal: ideal_ is the model stroke, wanted_ the
// balls that must fall, as bits. If balls 1 and 2 are to fall, wanted_ is 2 + 4 = 6. It can be
// called at any point of a shot, since it halts the motion first.
void GuidedShots::lay() {
    halt();
    const Value& map = Config_master::getMapData(shot().map);
    const MasterMap::Step& step = ::record<MasterMap>(shot().map).steps.front();
    ideal_ = step.ideal;
    wanted_ = 0;
    std::vector<int> balls;
    for (const pool::Fall& fall : step.falls) wanted_ |= 1u << fall.ball, balls.push_back(fall.ball);
    scene_->titleBgWidget->leftBallBg->initRadTBalls(balls);
    table_->resetPool(TableState::ofRecord(map["map"]));
    table_->createObjectBall(map["potStack"]);
    // Gives back the player's own cue, which a demonstration replaces.
    table_->setCue(net<Net_newCue>().getCueByID(userInfo().getCurCue()), false);
    steps_->showStepColor(static_cast<int>(level_) + 1);
}

// Aim, spin, power: each can be followed with the eye.
void GuidedShots::demonstrate() {
    isShowing_ = true;
    lay();
    // Only after lay, which would put the player's cue back.
    table_->setCue(net<Net_newCue>().getCueByID(masterCue), false);
    table_->showState();
    const auto pull = [this] { table_->masterAutoForce(ideal_, handTime, nullptr, strikePause); };
    const auto turn = [this, pull] {
        // A stroke without spin goes from the aim straight to the power, without spin line or
        // finger.
        if (ideal_.sx == 0 && ideal_.sy == 0) return say(shot().power, pull);
        say(shot().spin, [this, pull] {
            const auto turnBall = [this, pull] {
                table_->autoSpin(
                    {ideal_.sx, ideal_.sy}, handTime, true, [this, pull] { say(shot().power, pull); },
                    spinStays);
            };
            finger_ = make<Action_guideFinger>(scene_->symbols()["cont_act_guideFinger"]);
            finger_->showTapFingerOnce([this, turnBall] {
                std::exchange(finger_, nullptr)->remove();
                turnBall();
            });
        });
    };
    say(shot().aim, [this, turn] { table_->autoAiming({ideal_.ax, ideal_.ay}, handTime, turn); });
}

// Lays the balls anew, since a demonstration has moved them, and unlocks only when the table can
// take a stroke.
void GuidedShots::letTry() {
    isShowing_ = false;
    lay();
    table_->canHitState();
    lock_.cancel();
    mayStrike();
}

void GuidedShots::begin(const pool::Hit& hit) {
    // Cleared for each stroke, so that ended judges only what this one potted.
    fallen_ = 0;
    scene_->menuLogic->setLeftBtnState(false);
    if (isShowing_) return;
    // Sums over all the player's strokes, the last shot included: 75 points of power where 60 were
    // ideal add 15, and so would 45.
    strayedAngle_ += degreesBetween(hit, ideal_);
    strayedPower_ += std::abs(points(hit.force) - points(ideal_.force));
}

void GuidedShots::ended() {
    lock();
    // The last shot isn't judged here: whatever fell, it leads to finish.
    if (isLast()) return finish();
    if (isShowing_) return say(shot().shown, [this] { letTry(); });
    // Further balls do no harm: with wanted_ 6 and fallen_ 14, the masked value is 6 and the shot
    // is won.
    const bool isWon = (fallen_ & wanted_) == wanted_;
    tried(isWon);
    // Won or lost, the lesson goes on; only the line differs.
    say(isWon ? shot().won : shot().lost, [this] { settle([this] { advance(); }); });
}

// level_ is raised before lay, which reads the new shot through it. isShowing_ is cleared because
// a skip can come in the middle of a demonstration.
void GuidedShots::advance() {
    ++level_;
    isShowing_ = false;
    lay();
    isLast() ? openLast() : enter();
}

// Aim and spin are set: only the power is left to the player.
void GuidedShots::openLast() {
    lock();
    table_->setForceLimit(nearlyFull);
    table_->canHitState();
    // Both come from the ideal_ that lay has just read. The spin is then blocked, and the lock
    // holds until both lines are spoken.
    table_->updateAimView({ideal_.ax, ideal_.ay});
    table_->updateSpin({ideal_.sx, ideal_.sy});
    scene_->setIsCanSpin(false);
    scene_->gearBarWidget->lockUI();
    say(shot().opening, [this] {
        say(shot().aim, [this] {
            lock_.cancel();
            mayStrike();
        });
    });
}

void GuidedShots::leave() {
    leaveThroughLoading("main");
}

// The master's.

Logic_guideMasterGame::Logic_guideMasterGame() : GuidedShots(masterCourse) {}

// He can be skipped while he speaks, shows or watches.
void Logic_guideMasterGame::prepare() {
    scene_->menuLogic->setBtIcon("guide");
    scene_->titleBgWidget->setLeftBtn("club", false);
    scene_->setFriendBtnState(false);
    // With this button in open_, each later lock lets it through, and its tap arrives below as
    // evBtRight.
    open_ = {scene_->symbols()["btn_menuGame_r"].uiNode().weak_from_this()};
    on(scene_->menuLogic->evBtLeft, [this] {
        // No demonstration while one runs, on the last shot, while the server is asked, or while
        // balls roll.
        if (isShowing_ || isLast() || isAsking_ || table_->isMoving()) return;
        ++shows_;
        analysismanager::logEvent("_3plus1_lv" + std::to_string(level_ + 1) + "Enter");
        scene_->menuLogic->stopBtnFX();
        scene_->powerBarWidget->arrowHide();
        lock();
        demonstrate();
    });
    on(scene_->menuLogic->evBtRight, [this] { skip(); });
    on(table_->evTouchBar, [this] { scene_->powerBarWidget->arrowHide(); });
    on(table_->evSpinOver, [this] {
        // The first finished spin of a level points at the power bar and remembers it; after that
        // the handler below brings the arrow back.
        if (!std::exchange(pointsAtBar_.at(level_), true)) scene_->powerBarWidget->arrowShow();
    });
    on(table_->evLimitForce, [this](int) {
        if (pointsAtBar_.at(level_)) scene_->powerBarWidget->arrowShow();
    });
}

void Logic_guideMasterGame::greet(std::function<void()> next) {
    say("17108027", [this, next = std::move(next)] {
        scene_->menuLogic->showBtnFX();
        next();
    });
}

// Here the player tries at once; the demonstration comes only when asked for with the left button.
void Logic_guideMasterGame::enter() {
    lock();
    say(shot().opening, [this] { letTry(); });
}

// Who takes the first shot, or the last, may not know the bar yet.
void Logic_guideMasterGame::mayStrike() {
    scene_->menuLogic->setLeftBtnState(!isLast());
    if (level_ == 0 || isLast()) scene_->powerBarWidget->arrowShow();
}

void Logic_guideMasterGame::tried(bool isWon) {
    // Numbers from 1, and at most three of them: ended sends the last shot to finish before it
    // gets here, and skip doesn't call this.
    if (isWon) won_.add(static_cast<int>(level_) + 1);
}

// Whoever skips a shot has its reward, too: it pays for the lesson.
void Logic_guideMasterGame::settle(std::function<void()> next) {
    // A copy, because the reply needs the name and may come when shot() has moved on.
    const std::string guide = shot().reward;
    if (userInfo().getIsGuideEnd(guide)) return next();
    // Until go runs, this keeps skip, the demonstration and finish from starting a second course
    // of events.
    isAsking_ = true;
    const std::function<void()> unlock = bound([this] { lock_.cancel(); }),
                                go = bound([this, next = std::move(next)] {
                                    isAsking_ = false;
                                    next();
                                });
    // The callback itself doesn't hold this; what touches the lesson goes through unlock and go,
    // which are bound.
    net<Net_guide>().finishGuide(guide, [guide, unlock, go](const Value& error, const Value& reply) {
        // A failed request doesn't hold the player up: the lesson goes on without the reward being
        // booked.
        if (error.truth()) return go();
        userInfo().setFinishGuides(guide);
        const Value brings = Config_reward::obtain(reply["data"]["reward"]);
        if (brings.size() == 0) return go();
        // The rewards need touches to be closed, and go follows only after them.
        unlock();
        showRewards(brings, go);
    });
}

void Logic_guideMasterGame::skip() {
    if (isAsking_) return;
    ++skips_;
    // Voice, speech, arrow and motion all have to stop before the next shot is laid, or they would
    // run on into it.
    voice_.stopOnceMusic();
    coach_->talkRemove();
    scene_->powerBarWidget->arrowHide();
    halt();
    table_->notCanHitState();
    lock();
    if (isLast()) return finish();
    settle([this] { advance(); });
}

void Logic_guideMasterGame::openLast() {
    analysismanager::logEvent("_3plus1_lv4Enter");
    scene_->menuLogic->stopBtnFX();
    scene_->menuLogic->setLeftBtnState(false);
    GuidedShots::openLast();
}

void Logic_guideMasterGame::finish() {
    // The flag stays set until the reply, so a skip or another stroke's end can't send the report
    // twice.
    if (std::exchange(isAsking_, true)) return;
    // The divisor is fixed: a skipped shot adds no deviation but still counts. Angles that sum to
    // 10 degrees are reported as 2.5.
    const double shots = 4;
    net<Net_guide>().guideTitleRole(Value::of({{"winLevels", won_},
                                               {"totalJumpNum", skips_},
                                               {"totalBackTimes", shows_},
                                               {"averageAngle", strayedAngle_ / shots},
                                               {"averageVigor", strayedPower_ / shots}}),
                                    bound([this](const Value& error, const Value&) {
                                        isAsking_ = false;
                                        // Calls the base version, so the entry into the fourth
                                        // shot isn't logged a second time.
                                        if (error.truth()) return lay(), GuidedShots::openLast(); // once more
                                        lock_.cancel();
                                        openDialog("Dialog_playerInfo", {Value(), Value(), true},
                                                   bound([this] {
                                                       // Marks the lobby's guide as seen before going
                                                       // there, unless it is already.
                                                       if (!userInfo().getIsGuideEnd(seenLobby))
                                                           mark(seenLobby);
                                                       analysismanager::logEvent("_3plus1_titleGet");
                                                       leave();
                                                   }));
                                    }));
}

// The campaign's.

Logic_guideFamousGame::Logic_guideFamousGame() : GuidedShots(famousCourse) {}

void Logic_guideFamousGame::prepare() {
    scene_->titleBgWidget->setLeftBtn("club");
    // Repeats the demonstration on request; ended then gives the player another try from a fresh
    // table.
    on(scene_->evSkill, [this] {
        if (table_->isMoving()) return;
        lock();
        demonstrate();
    });
    Logic_gameMenu& menu = *scene_->menuLogic;
    menu.setBtIcon("famous");
    menu.setLeftBtnState(false);
    on(menu.evBtRight, [&menu] { menu.clubMenuShowOrHide("option"); });
    on(menu.optionWidget->evExitGame, [this] { leave(); });
}

// Unlike the master's lesson, each shot is shown first and tried afterwards.
void Logic_guideFamousGame::enter() {
    lock();
    say(shot().opening, [this] { demonstrate(); });
}

void Logic_guideFamousGame::openLast() {
    scene_->titleBgWidget->setLeftBtn("club", false);
    GuidedShots::openLast();
}

// No report to the server here: one closing line, then the dialog, which needs the lock gone to be
// closed.
void Logic_guideFamousGame::finish() {
    say("17108025", [this] {
        lock_.cancel();
        openDialog("Dialog_playerInfo", {}, bound([this] { leave(); }));
    });
}
} // namespace older

void Widget_guideMasterStep::showStepColor(int step) {
    // Exactly one of three pictures is visible at each place: at step 3, places 1 and 2 are green,
    // 3 is lit and 4 keeps its background.
    for (int i = 1; i <= 4; ++i) {
        const std::string number = std::to_string(i);
        get("spi_guide_checkpoint_bg_" + number).setVisible(i > step);
        get("spi_guide_checkpoint_green_" + number).setVisible(i < step);
        get("spi_guide_checkpoint_light_" + number).setVisible(i == step);
    }
}
