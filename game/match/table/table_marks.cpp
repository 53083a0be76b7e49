/*
 * Keeps a sign on each of the six pockets and a glow for each rail. For the signs, mark() works
 * out which pockets no ball wants, and the two show methods play clips from that: initNoShow for a
 * fresh table, resetNoShow when signs may already be out. The glows are independent of this and
 * run one transition for each rail.
 */
#include "game/match/table/table_marks.h"

#include "engine/core/value.h"
#include "framework/gameui/widget.h"
#include "framework/motion/transition.h"
#include "game/frame/define.h"
#include "game/frame/formula.h"

#include <string>

namespace {
constexpr double apart = 0.1; // seconds between the signs as they come
constexpr double rise = 0.2;  // part of its second in which a cushion lights up
} // namespace

Logic_gameNoBag::Logic_gameNoBag(const Agent& agent, gameui::UIBase& father) : GameObject(agent) {
    for (size_t pocket = 0; pocket < signs_.size(); ++pocket) {
        signs_[pocket] = make<GameAction>("act_masterNo", father);
        const Point at = formula::table2ccs(T_HOLE[pocket].x, T_HOLE[pocket].y);
        signs_[pocket]->setPosition(at.x, at.y);
    }
}

void Logic_gameNoBag::mark(const Value& potStack) {
    // Every pocket starts marked and each ball with a pocket from 0 to 5 clears its own, so an
    // empty stack marks all six.
    isMarked_.fill(true);
    for (int ball = 0; ball <= 15; ++ball)
        if (const int pocket = potStack[ball].whole(-1); pocket >= 0 && pocket < 6)
            isMarked_[static_cast<size_t>(pocket)] = false;
}

void Logic_gameNoBag::initNoShow(const Value& potStack) {
    mark(potStack);
    // The delay follows the pocket's number, not the count of signs: pockets 0 and 3 come at 0 and
    // 0.3 seconds.
    for (size_t pocket = 0; pocket < signs_.size(); ++pocket)
        if (isMarked_[pocket])
            own(rtAgent->after(apart * static_cast<double>(pocket),
                               [sign = signs_[pocket]] { sign->playAction("masterNo_in"); }));
}

void Logic_gameNoBag::resetNoShow(const Value& potStack) {
    // Copied before mark() overwrites it, as only signs that were out have to leave first.
    const std::array<bool, 6> was = isMarked_;
    mark(potStack);
    for (size_t pocket = 0; pocket < signs_.size(); ++pocket) {
        GameAction& sign = *signs_[pocket];
        const auto come = [this, &sign, pocket](bool) {
            sign.hide();
            // Read when the sign has gone, so the marks of that moment decide whether it comes
            // back.
            if (isMarked_[pocket]) sign.playAction("masterNo_in");
        };
        if (was[pocket])
            sign.playAction("masterNo_out", come);
        else
            come(true);
    }
}

void Logic_gameNoBag::testInErrorBag(int pocket) {
    if (pocket >= 0 && pocket < 6 && isMarked_[static_cast<size_t>(pocket)])
        signs_[static_cast<size_t>(pocket)]->playAction("masterNo_error");
}

// Jaws are numbered in pairs behind the six rails.
void Logic_gameCushionLight::light(int cushion) {
    // Cushions 6 and 7 light rail 0, and 16 and 17 light rail 5; 18 would give 6 and is turned
    // away below.
    const int rail = cushion < 6 ? cushion : (cushion - 6) / 2;
    if (rail < 0 || rail > 5) return;
    gameui::UIBase& glow = symbols_["s9_tableGame_glow_" + std::to_string(rail)];
    Handle& run = glows_[static_cast<size_t>(rail)];
    // Two runs on one glow would both set its alpha, and the older would hide it while the newer
    // still shines.
    run.cancel();
    glow.show();
    // The alpha climbs to 1 at 0.2 and then falls evenly: at 0.6 it is 0.5.
    run = transition::timePeriod(
        rtAgent, 1, [&glow](double t) { glow.setAlpha(t < rise ? t / rise : 1 - (t - rise) / (1 - rise)); },
        [&glow] { glow.hide(); });
}
