/*
 * Shows a level's score in three places: on the token in the goal bar, with a medal to be touched,
 * and as numbers counting up on the result. The token's turns and its goal motions are kept apart
 * by isTurning_. The medal goes through fly(), wait() and take(), and lock_ settles at each stage
 * which touches get through.
 */
#include "game/master/master_score.h"

#include "framework/motion/transition.h"
#include "game/general/effects.h"
#include "game/match/results/stage_rewards.h"

using gameui::Label;

namespace {
constexpr GoalBar::Look masterGoals = {
    "unit_titleMaserScore", "titleMaserScore", 162, "ani_master_target", {"", "", ""}};
// Both in seconds.
constexpr double medalTime = 0.8, countUpTime = 2;
} // namespace

Widget_titleMasterScore::Widget_titleMasterScore(gameui::UIBase& father, bool isVideo)
    : GoalBar(father, masterGoals), isVideo_(isVideo) {
    if (!isVideo) token_->changeAction("waitM");
}

void Widget_titleMasterScore::playToken() {
    // A goal's motion would break into the turn, so it is left out meanwhile. Afterwards the token
    // rests on the side that fits: "waitP" for ideal shots, "waitM" for the player's own.
    if (isTurning_) return;
    token_->playAction(isVideo_ ? "done" : "mine",
                       [this] { token_->changeAction(isVideo_ ? "waitP" : "waitM"); });
}

void Widget_titleMasterScore::turn(const char* motion, std::function<void()> done) {
    isTurning_ = true;
    token_->playAction(motion, [this, done = std::move(done)] {
        // The flag falls before `done` runs, so `done` may itself start the next motion. An empty
        // `done` is allowed here.
        isTurning_ = false;
        if (done) done();
    });
}

void Widget_titleMasterScore::playMtoP() {
    turn("MtoP", [this] { token_->changeAction("waitP"); });
}

void Widget_titleMasterScore::playPtoM(std::function<void()> done) {
    // A std::function must be copyable, so the lock is held through a shared_ptr. It filters
    // touches from this call until the token has turned. Unlike in turn(), `done` is called
    // without a check and must not be empty.
    turn("PtoM", [lock = std::make_shared<ui::TouchLock>(ui::filter()), done = std::move(done)] {
        lock->cancel();
        done();
    });
}

void Widget_titleMasterScore::hideToken() {
    token_->node().setVisible(false);
}

Widget_masterIconFX::Widget_masterIconFX(gameui::UIBase& father, std::function<void()> taken)
    : GameWidget("act_mastericonFX", father), action_(make<GameAction>("act_mastericonFX", symbols())),
      taken_(std::move(taken)) {
    hide();
    listen({{"btn_mastericonFX_evTapped", [this] { take(); }}});
}

void Widget_masterIconFX::fly(Point from, Point to) {
    lock_ = ui::filter();
    setPosition(from.x, from.y);
    show();
    action_->playAction("act_mastericonFX_jump1", [this, from, to] {
        // The flight runs beside the motion started below, and it is the end of that motion that
        // leads to wait().
        transition::timePeriod(rtAgent, medalTime, [this, from, to](double t) {
            const Point at = Logic_gameFlyGoal::curve(from, to, t);
            setPosition(at.x, at.y);
        });
        action_->playAction("act_mastericonFX_in1", [this] { wait(); });
    });
}

void Widget_masterIconFX::wait() {
    lock_.cancel();
    // From here only the medal's button can be touched, so the rest of the screen waits until the
    // medal is taken.
    lock_ = ui::filter({get("btn_mastericonFX").uiNode().weak_from_this()});
    action_->playAction("act_mastericonFX_in2", [this] { action_->repeatAction("act_mastericonFX_stay"); });
}

void Widget_masterIconFX::take() {
    lock_.cancel();
    // All touches are shut out again while the medal leaves, so a second tap cannot start this
    // twice. The lock is gone before taken_ runs, which leaves it free to set its own.
    lock_ = ui::filter();
    action_->playAction("act_mastericomFX_out", [this] {
        hide();
        lock_.cancel();
        if (taken_) taken_();
    });
}

void Widget_masterIconFX::showResultM() {
    get("btn_mastericonFX").hide();
    show();
    action_->playAction("act_mastericonFX_win_turnUP",
                        [this] { action_->repeatAction("act_mastericon_win_stay"); });
}

Widget_masterResult::Widget_masterResult(gameui::UIBase& father, const MasterScore& score,
                                         const Value& result)
    : GameWidget("unit_resultMaster", father) {
    for (const char* part : {"normal", "zouwei", "pengku"})
        get(std::string("fnt_resultMaster_") + part + "_cue").hide();
    // The score is copied into the callback, which runs on after the constructor. Fractions are
    // cut off: 45 points at t = 0.5 show as 22, and at t = 1 the full 45 stands.
    transition::timePeriod(rtAgent, countUpTime, [this, score](double t) {
        const auto count = [&](const char* text, int points) {
            get<Label>(text).setText(static_cast<int64_t>(points * t));
        };
        count("fnt_resultMaster_normal", score.inBag);
        count("fnt_resultMaster_zouwei", score.ring);
        count("fnt_resultMaster_pengku", score.cushion);
    });
    make<Widget_gameResultRewardContainer>(get("cont_resultRewardMaster_unit_resultRewardTarget"), result,
                                           false);
}
