/*
 * Turns drags and button taps into a whole number of points for one property. Both ways of input
 * end in move(), which limits the value, redraws and reports it. create() sets the value without
 * reporting, so opening another property does not write to the cue. Positions are measured from
 * the middle of the groove, and show() computes the reverse of what the drag does.
 */
#include "game/cue/widget_cuedebugslider.h"

#include "engine/view/presentations.h"
#include "framework/gameui/trailer_effects.h"
#include "game/cue/cue_trials.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr const char* barPicture = "res://ani/asset/system/cue/img/spi_cueDebug_slide_sight.png";
constexpr double barWidth = 480, barHeight = 18, ballSize = 72;
constexpr double clickDistance = 25; // of the finger, in pixels

struct SliderName {
    CueProperty key;
    const char* text;
};
constexpr SliderName sliderNames[] = {{CueProperty::nPow, "txt_cueDebug_slide_power"},
                                      {CueProperty::nAccu, "txt_cueDebug_slide_aim"},
                                      {CueProperty::nRot, "txt_cueDebug_slide_circle"}};
} // namespace

// sound_ must stay declared before slips_, which is made from it in the initializer list.
Widget_cueDebugSlider::Widget_cueDebugSlider(gameui::UIBase& father)
    : GameWidget("unit_cueDebug_Slide", father), slips_(sound_.playBySpeed(rtAgent, clickDistance)) {
    gameui::UIBase& groove = get("cont_cueDebug_slide_is_spi");
    // limit_ is the faint bar that reaches to most_, and bar_ the full one that reaches to value_.
    for (auto* bar : {&limit_, &bar_})
        *bar = newProgressBarWithTexture(groove.getNode(), barPicture, Box{0, 0, 2 * barWidth, 2 * barHeight},
                                         0, 1, barWidth, barHeight); // it is drawn twice as fine
    limit_->setAlpha(0.2);
    own(trailer::brightnessBreath(rtAgent, limit_, 0.03)); // there is room left
    ball_ = newImage(groove.getNode(), "res://ani/asset/system/cue/img/img_drag_2.png");
    pressedBall_ = newImage(groove.getNode(), "res://ani/asset/system/cue/img/img_drag.png");
    for (const auto& ball : {ball_, pressedBall_}) ball->setSize(Size{ballSize, ballSize});
    arrow_ = make<Widget_cueDebugArrow>(groove, true);
    press(false);

    ui::Node& area = get("area_cueDebug_slide").uiNode();
    area.withShape(get("area_cueDebug_slide").getLocalRect()).catchTouch();
    on(area.evTouchDown, [this](ui::Node&, ui::TouchEvent& touch) {
        last_ = touch.x;
        press(true);
    });
    on(area.evTouching, [this](ui::Node&, ui::TouchEvent& touch) {
        if (touch.x == last_) return; // a touch alone moves nothing
        slips_(std::exchange(last_, touch.x), touch.x);
        // x runs from -240 to 240 along the bar. With all_ at 100, x = 120 gives (0.25 + 0.5) *
        // 100 = 75 points.
        const double x = get("cont_cueDebug_slide_is_spi").getNode()->screenToLocal({touch.x, touch.y}).x;
        move(static_cast<int>(std::lround((x / barWidth + 0.5) * all_)));
    });
    on(area.evTouchUp, [this](ui::Node&, ui::TouchEvent&) { press(false); });
    listen({{"btn_cueDebug_Slide_delete_evTapped", [this] { move(value_ - 1); }},
            {"btn_cueDebug_Slide_add_evTapped", [this] { move(value_ + 1); }}});
}

void Widget_cueDebugSlider::press(bool pressed) {
    ball_->setVisible(!pressed);
    pressedBall_->setVisible(pressed);
}

void Widget_cueDebugSlider::create(CueProperty key, int value, int most, int all) {
    // all is kept at 1 or more because show() divides by it. most must not be negative, or the
    // clamp in move() would have its bounds reversed.
    value_ = value, most_ = most, all_ = std::max(1, all);
    bar_->setMaskColor(cueColor(key));
    for (const SliderName& one : sliderNames) get(one.text).setVisible(one.key == key);
    show();
}

void Widget_cueDebugSlider::move(int value) {
    // With most_ at 50, a drag to 75 gives 50, and dragging on to the right then reports nothing,
    // as the value no longer changes.
    value = std::clamp(value, 0, most_);
    if (std::exchange(value_, value) == value) return;
    show();
    evUpdate(value);
}

void Widget_cueDebugSlider::show() {
    // The reverse of the drag: 75 of 100 points gives 480 * (0.75 - 0.5) = 120.
    const double x = barWidth * (1.0 * value_ / all_ - 0.5);
    limit_->setLength(all_), limit_->setValue(most_);
    bar_->setLength(all_), bar_->setValue(value_);
    ball_->setPosition(x, 0);
    pressedBall_->setPosition(x, 0);
    arrow_->setInfo(value_, {x, -30});
}
