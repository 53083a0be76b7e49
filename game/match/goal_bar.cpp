/*
 * Draws a score as a growing fill with a strip of light, three stars and a sweeping glow. Whatever
 * changes the score ends in fill, which sets bar and strip and flips the stars whose goal was
 * crossed. Growth and deduction never run together: runs_ tells which is on, and a call of the
 * other kind is parked in waiting_. When a run finishes, ended starts the parked call. There is
 * one such slot, so a newer parked call takes the place of an older one.
 */
#include "game/match/goal_bar.h"

#include "framework/motion/transition.h"
#include "game/general/effects.h"

#include <algorithm>
#include <cmath>

namespace {
// Part 0 fills 0.15 of the bar and part 1 fills 0.97, which is where the last star stands in
// goalPlaces.
constexpr double goalBarStart = 0.15,
                 goalBarLength = 0.82;        // parts of the fill at no score, and up to the last goal
constexpr double goalLightStart = 52;         // of the strip of light, in pixels
constexpr double goalPlaces[] = {50, 75, 97}; // of the stars, in percent of the fill
constexpr double goalGrowTime = 0.2, goalSweepTime = 0.4;

// In percent, rounded up to two digits: a goal that is reached exactly is reached.
double percentOf(double filled) {
    // The 0.001 swallows floating point noise: 9700.0000001 still gives 97 and not 97.01, while
    // 9699.9999999 gives 97 as well.
    return std::ceil(filled * 10000 - 0.001) / 100;
}
} // namespace

// Members are built in the order of the header: token_ comes before look_ and so reads the
// parameter, while flash_ and glowRest_ use widget(), which needs look_ to be set already.
GoalBar::GoalBar(gameui::UIBase& father, const Look& look)
    : GameWidget(look.key, father),
      token_(make<FrameAction>(get(std::string("cont_") + look.of + "_score"), "ani_score_effect", "waitP")),
      look_(look), flash_(make<Action_scoreFX>(widget("cont_", "_score"))),
      glowRest_(widget("spi_", "_glow").getPosition()) {
    for (size_t i = 0; i < stars_.size(); ++i)
        stars_[i].sign = make<FrameAction>(widget("cont_", ("_target_" + std::to_string(i + 1)).c_str()),
                                           look.signs, motion(i, "undone"));
    flash_->hide();
    widget("spi_", "_glow").hide();
    initScoreBar(0);
}

gameui::UIBase& GoalBar::widget(const char* before, const char* after) const {
    return get(std::string(before) + look_.of + after);
}

std::string GoalBar::motion(size_t star, const char* what) const {
    return std::string(look_.kinds[star]) + what;
}

Point GoalBar::getScreenPos() const {
    return widget("cont_", "_score").getNode()->localToScreen({0, 0});
}

void GoalBar::light(size_t star, bool isLit, bool isPlayed) {
    // Noted before the motion ends, so that fill, called on every step of a growth, doesn't start
    // the same motion again.
    stars_[star].isLit = isLit;
    FrameAction& sign = *stars_[star].sign;
    const std::string rest = motion(star, isLit ? "wait" : "undone");
    if (!isPlayed) return sign.changeAction(rest);
    sign.playAction(motion(star, isLit ? "done" : "deduction"), [&sign, rest] { sign.changeAction(rest); });
}

void GoalBar::fill(double part, bool isPlayed) {
    part_ = part;
    const double filled = goalBarStart + goalBarLength * part;
    get<gameui::LoadingBar>(std::string("nbar_") + look_.of).setPercent(filled);
    widget("sbar_").setSize(goalLightStart + look_.lightLength * part);
    for (size_t star = 0; star < stars_.size(); ++star) {
        // The second star, at 75, lights from a part of about 0.732, as 0.15 + 0.82 * 0.732 is
        // just over 0.75.
        const bool isReached = goalPlaces[star] <= percentOf(filled);
        if (isReached != stars_[star].isLit) light(star, isReached, isPlayed);
    }
}

void GoalBar::initScoreBar(double part) {
    fill(part, false);
}

// The fill goes there, and a glow sweeps along it, back when points were taken off.
void GoalBar::move(double part, double way, std::function<void()> done) {
    // The new growth starts from part_, what is seen now, so a bar stopped halfway goes on without
    // a jump.
    growth_.cancel();
    growth_ = transition::timePeriod(rtAgent, goalGrowTime, [this, from = part_, part](double t) {
        fill(from + (part - from) * t, true);
    });
    gameui::UIBase& glow = widget("spi_", "_glow");
    glow.show();
    sweep_.cancel();
    // Lasts from 0.4 seconds at part 0 to 0.8 at part 1, longer than the 0.2 of the growth.
    sweep_ = transition::timePeriod(
        rtAgent, goalSweepTime * (1 + part),
        [this, &glow, from = way > 0 ? 0 : glowWay_, way](double t) {
            // Growth sweeps from 0 up to way. A negative way starts where the last sweep stopped
            // and halts at the rest position: from 100 with way -120 it would reach -20 and is
            // held at 0.
            glowWay_ = std::max(0.0, from + t * way);
            glow.setPosition(glowRest_.x + glowWay_, glowRest_.y);
        },
        [&glow, done = std::move(done)] {
            // Hidden before done is called, since done may start a parked run that shows the glow
            // again.
            glow.hide();
            done();
        });
}

void GoalBar::playToken() {
    token_->playAction("done", [this] { token_->changeAction("waitP"); });
}

void GoalBar::update(double part, std::function<void()> done) {
    if (runs_ == Runs::deduction) {
        waiting_ = [this, part, done = std::move(done)] { update(part, done); };
        return;
    }
    runs_ = Runs::growth;
    flash_->play([this] { flash_->hide(); });
    playToken();
    move(part, part * look_.lightLength, [this, done = std::move(done)] {
        if (done) done();
        ended();
    });
}

void GoalBar::updateAfterDeduct(double part, int points, std::function<void()> done) {
    if (runs_ == Runs::growth) {
        waiting_ = [this, part, points, done = std::move(done)] { updateAfterDeduct(part, points, done); };
        return;
    }
    runs_ = Runs::deduction;
    // The number hangs on the light's end, and stays longer than the bar moves.
    const gameui::UIBase& light = widget("sbar_");
    gameui::UIBase& place = widget("cont_", "_deductionNum");
    // Read before move starts, so the number stands where the light ended before the loss.
    place.setPosition(light.getPosition().x + light.getSize().width);
    if (!deduction_) deduction_ = make<Action_deductScore>(place);
    deduction_->playAll(points, [this, done = std::move(done)] {
        deduction_->hide();
        if (done) done();
        ended();
    });
    // The number's end closes this run, not the sweep's, so the sweep has nothing to report.
    move(part, -part * look_.lightLength, [] {});
}

void GoalBar::ended() {
    // Must come before the parked call, which would otherwise find the old run and park itself
    // again. The slot is emptied first for the same reason: the call may fill it anew.
    runs_ = Runs::nothing;
    if (waiting_) std::exchange(waiting_, nullptr)();
}
