/*
 * Keeps the score of a stage from pot to pot. pot() books a fallen ball with its run bonuses,
 * endShot() then judges the whole shot, ends the run if nothing fell and takes the fine, and
 * endTime() does so when no shot came. Stars and progress are read from the total.
 */
#include "game/rules/stage_score.h"

#include <algorithm>
#include <cmath>

using pool::Contact;

namespace {
// A quadratic in the place within a run, counted from 0, so the last coefficient alone is the
// worth of the first place.
double worthOf(const std::array<double, 3>& curve, int place) {
    return curve[0] * place * place + curve[1] * place + curve[2];
}
} // namespace

// The cue ball in a pocket outweighs all else. Otherwise a pot is enough, or else the cue ball
// must touch a ball and some ball a cushion, in either order.
StageFoul stageFoul(const pool::Contacts& shot) {
    bool hasPot = false, hasContact = false, hasCushion = false;
    for (const Contact& contact : shot) {
        if (contact.kind == Contact::pocket && contact.a == 0) return StageFoul::cueBall;
        hasPot |= contact.kind == Contact::pocket;
        hasCushion |= contact.kind == Contact::cushion;
        hasContact |= contact.kind == Contact::ball && (contact.a == 0 || contact.b == 0);
    }
    return hasPot || (hasContact && hasCushion) ? StageFoul::none : StageFoul::empty;
}

// A shot without a pot costs one life even if it is no foul.
int livesLost(const pool::Contacts& shot) {
    int lost = 1;
    for (const Contact& contact : shot) {
        if (contact.kind != Contact::pocket) continue;
        if (contact.a == 0) return 2;
        lost = 0;
    }
    return lost;
}

StageRecord withoutFines(StageRecord stage) {
    stage.specialFoul = stage.commonFoul = 0;
    return stage;
}

StageScore::StageScore(const StageRecord& stage, const CueState& cue)
    : stage_(stage), cueBall_(cue.totalPropertyCount(CueProperty::nPlus)),
      cueShot_(cue.totalPropertyCount(CueProperty::gPlus)),
      cueNumber_(cue.totalPropertyCount(CueProperty::hPlus)) {
    const Fields field(records::table("global.numeric.famous"), "numeric.famous");
    field("basicScore", base_);
    field("comboShotScore", shots_);
    field("comboNumberScore", numbers_);
}

double StageScore::pot(int ball) {
    if (ball == 0) {
        runs_.miss();
        return 0;
    }
    runs_.pot(ball);
    // The runs already include this ball, so a run of one is place 0 and earns no cue bonus.
    const int shots = shotRun() - 1, numbers = numberRun() - 1;
    const Points won{.balls = base_,
                     .shots = worthOf(shots_, shots),
                     .numbers = worthOf(numbers_, numbers),
                     .cueBalls = cueBall_,
                     .cueShots = shots > 0 ? cueShot_ : 0,
                     .cueNumbers = numbers > 0 ? cueNumber_ : 0};
    points_.balls += won.balls;
    points_.shots += won.shots;
    if (numbers > 0) points_.numbers += won.numbers; // a run's first ball only shows what it may bring
    points_.cueBalls += won.cueBalls;
    points_.cueShots += won.cueShots;
    points_.cueNumbers += won.cueNumbers;
    earned_ += won.total();
    return won.total();
}

double StageScore::fine(double part) {
    // Rounded down to whole points: a tenth of 1255 takes 125.
    const double lost = std::floor(earned_ * part);
    earned_ -= lost;
    points_.lost += lost;
    return lost;
}

double StageScore::endShot(const pool::Contacts& shot) {
    const StageFoul foul = stageFoul(shot);
    const bool hasPot = std::any_of(shot.begin(), shot.end(),
                                    [](const Contact& contact) { return contact.kind == Contact::pocket; });
    // A fallen cue ball counts as a pot here; pot(0) is what ends the run then.
    if (!hasPot) runs_.miss();
    if (foul == StageFoul::none) return 0;
    return fine(foul == StageFoul::cueBall ? stage_.specialFoul : stage_.commonFoul);
}

double StageScore::endTime() {
    runs_.miss();
    return fine(stage_.commonFoul);
}

int StageScore::stars() const {
    return static_cast<int>(std::count_if(stage_.targets.begin(), stage_.targets.end(),
                                          [this](double target) { return total() >= target; }));
}

double StageScore::progress() const {
    // Needs three targets, whereas stars() takes any number.
    return barProgress(total(), stage_.targets[0], stage_.targets[1], stage_.targets[2]);
}
