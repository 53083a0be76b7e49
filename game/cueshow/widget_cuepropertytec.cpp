/*
 * Shows how much technique is left of how much there is, and a ring split by the shares of three
 * properties. The ring is three wheels on top of each other, each filled up to the running sum of
 * the shares, so a lower wheel is seen only where those above it end. setInfo writes the numbers
 * at once and turns the wheels from where they stand.
 */
#include "game/cueshow/widget_cuepropertytec.h"

#include "engine/view/presentations.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/motion/transition.h"

#include <algorithm>
#include <string>

using gameui::Label;

namespace {
constexpr const char* ring = "res://ani/asset/system/cue/img/bar_data.png";
constexpr double size = 108; // of the ring, which is drawn twice as fine

// From the top on, clockwise.
constexpr CueProperty order[] = {CueProperty::nPow, CueProperty::nAccu, CueProperty::nRot};
} // namespace

Widget_cuePropertyTec::Widget_cuePropertyTec(gameui::UIBase& father) : GameWidget("slt_cueDebugTec", father) {
    get<Label>("txt_cueDebugTec_title").setText(Config_newCue::getCuePropertyNameList()[CueProperty::eTec]);
    // Made from last to first, so that the wheel with the smallest sum comes last and lies on top.
    for (size_t i = wheels_.size(); i-- > 0;) {
        wheels_[i] = newWheelProgress(get("cont_cueDebugTec_color").getNode(), ring, 2 * size, 0);
        wheels_[i]->setScale(size / 2);
        wheels_[i]->setMaskColor(cueColor(order[i]));
    }
}

void Widget_cuePropertyTec::setInfo(const Cue& cue) {
    const int all = cueValue(cue, CueProperty::eTec, mode_);
    const int left = std::min(cue.lostTec(), all); // without the parts there are fewer points
    get<Label>("fnt_cueDebugTec_num").setText(std::to_string(left) + "/" + std::to_string(all));
    double sum = 0, passed = 0;
    // The shares use total counts in either mode; mode_ affects only the technique number.
    for (const CueProperty key : order) sum += cue.totalPropertyCount(key);
    std::array<double, 3> from, to;
    for (size_t i = 0; i < wheels_.size(); ++i) {
        passed += cue.totalPropertyCount(order[i]);
        from[i] = wheels_[i]->getValue();
        // Counts of 20, 30 and 50 in this order stop the wheels at 0.2, 0.5 and 1. If all are 0,
        // there is nothing to divide by and the wheels go to 0.
        to[i] = sum > 0 ? passed / sum : 0;
    }
    const auto turn = [this, from, to](const transition::Mix& mix) {
        for (size_t i = 0; i < wheels_.size(); ++i) wheels_[i]->setValue(mix(from[i], to[i]));
    };
    turning_.cancel();
    turning_ = transition::interpolationTransition(rtAgent, cueGlideTime, turn);
}
