#include "game/master/master_score.h"

#include "framework/motion/transition.h"
#include "game/general/effects.h"
#include "game/match/stage_rewards.h"

#include <algorithm>

using gameui::Label;
using gameui::LoadingBar;

namespace {
constexpr double barStart = 0.15,
                 barLength = 0.82; // parts of the bar at no score, and what is added up to the last goal
constexpr double glowStart = 52, glowLength = 162; // its light, in pixels
constexpr double starPlaces[] = {0.5, 0.75, 0.97};
constexpr double growTime = 0.2, sweepTime = 0.4, medalTime = 0.8, countUpTime = 2;
constexpr double nearly = 0.000001;
} // namespace

Widget_titleMasterScore::Widget_titleMasterScore(gameui::UIBase& father, bool isVideo)
    : GameWidget("unit_titleMaserScore", father), isVideo_(isVideo),
      token_(make<FrameAction>(get("cont_titleMaserScore_score"), "ani_score_effect",
                               isVideo ? "waitP" : "waitM")),
      flash_(make<Action_scoreFX>(get("cont_titleMaserScore_score"))),
      glowRest_(get("spi_titleMaserScore_glow").getPosition()) {
    for (size_t i = 0; i < stars_.size(); ++i)
        stars_[i].sign = make<FrameAction>(get("cont_titleMaserScore_target_" + std::to_string(i + 1)),
                                           "ani_master_target", "undone");
    flash_->hide();
    get("spi_titleMaserScore_glow").hide();
    fill(0);
}

Point Widget_titleMasterScore::getScreenPos() const {
    return get("cont_titleMaserScore_score").getNode()->localToScreen({0, 0});
}

void Widget_titleMasterScore::fill(double part) {
    part_ = part;
    const double filled = barStart + barLength * part;
    get<LoadingBar>("nbar_titleMaserScore").setPercent(filled);
    get("sbar_titleMaserScore").setSize(glowStart + glowLength * part);
    for (size_t i = 0; i < stars_.size(); ++i) {
        if (stars_[i].isLit || filled < starPlaces[i] - nearly) continue;
        stars_[i].isLit = true;
        stars_[i].sign->playAction("done", [sign = stars_[i].sign.get()] { sign->changeAction("wait"); });
    }
}

void Widget_titleMasterScore::update(double part, std::function<void()> done) {
    flash_->play([this] { flash_->hide(); });
    if (!isTurning_) token_->playAction(isVideo_ ? "done" : "mine");
    growth_.cancel();
    growth_ = transition::timePeriod(
        rtAgent, growTime, [this, from = part_, part](double t) { fill(from + (part - from) * t); });
    gameui::UIBase& glow = get("spi_titleMaserScore_glow");
    glow.show();
    sweep_.cancel();
    sweep_ = transition::timePeriod(
        rtAgent, sweepTime * (1 + part),
        [this, &glow, part](double t) { glow.setPosition(glowRest_.x + t * part * glowLength, glowRest_.y); },
        [&glow, done = std::move(done)] {
            glow.hide();
            if (done) done();
        });
}

void Widget_titleMasterScore::turn(const char* motion, std::function<void()> done) {
    isTurning_ = true;
    token_->playAction(motion, [this, done = std::move(done)] {
        isTurning_ = false;
        if (done) done();
    });
}

void Widget_titleMasterScore::playMtoP() {
    turn("MtoP", [this] { token_->changeAction("waitP"); });
}

void Widget_titleMasterScore::playPtoM(std::function<void()> done) {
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
        transition::timePeriod(rtAgent, medalTime, [this, from, to](double t) {
            const Point at = Logic_gameFlyGoal::curve(from, to, t);
            setPosition(at.x, at.y);
        });
        action_->playAction("act_mastericonFX_in1", [this] { wait(); });
    });
}

void Widget_masterIconFX::wait() {
    lock_.cancel();
    lock_ = ui::filter({get("btn_mastericonFX").uiNode().weak_from_this()});
    action_->playAction("act_mastericonFX_in2", [this] { action_->repeatAction("act_mastericonFX_stay"); });
}

void Widget_masterIconFX::take() {
    lock_.cancel();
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
