/*
 * Turns drags along a bar into a percent from 0 to 1 and shows it by the bar's filling and the
 * place of a ball. toNode makes the bar and connects the touch events; after that drag, setPercent
 * and resized all end in place, which draws from percent_. While enabled_ is false the touch
 * handlers do nothing, but code can still set the percent.
 */
#include "framework/gameui/slider.h"

#include "engine/view/presentations.h"
#include "framework/gameui/bar.h"
#include "framework/gameui/built.h"

#include <algorithm>

namespace gameui {
namespace {
const std::initializer_list<std::string_view> balls = {"ballNormal", "ballPressed", "ballDisabled"};
constexpr double heldScale = 1.12; // of the ball under the finger
} // namespace

void Slider::toNode(Tables& tables) {
    UIBase::toNode(tables);
    enabled_ = data().touchEnable;
    length_ = std::max(1.0, UIBase::getSize().width);
    bar_ = newBar(*this, "progressBar");
    createTouchListener();
    uiNode().catchDrag();
    // A drag takes the touch over: a release, and pressed again.
    for (auto* event : {&uiNode().evTouchDown, &uiNode().evDragBegin})
        event->add([this](ui::Node&, ui::TouchEvent&) {
            if (enabled_) look("ballPressed");
        });
    for (auto* event : {&uiNode().evTouchUp, &uiNode().evDragEnd})
        event->add([this](ui::Node&, ui::TouchEvent&) {
            if (enabled_) look("ballNormal");
        });
    uiNode().evDragging.add([this](ui::Node&, ui::TouchEvent& touch) { drag(touch); });
    look("ballNormal");
    // The layout counts in hundredths: 40 becomes 0.4.
    setPercent(data().percent / 100);
}

void Slider::look(std::string_view role) {
    showOnly(role, "ballNormal", balls);
    // Scales the hidden balls too, so none keeps the held size when it is shown later.
    for (const auto ball : balls)
        if (const NodePtr node = getPss(ball)) node->setScale(role == "ballPressed" ? heldScale : 1);
}

void Slider::drag(const ui::TouchEvent& touch) {
    if (!enabled_) return;
    const Box box = getLocalRect();
    const double old = percent_;
    // The touch is brought from the screen into the slider's own frame: 50 in a box from 0 to 200
    // gives 0.25. A box without width divides by 1.
    setPercent((uiNode().fromScreen({touch.x, touch.y}).x - box.left) / std::max(1.0, box.width()));
    // percent_ is clamped by now, so dragging on beyond an end tells nothing. Setting the percent
    // from code doesn't raise evChanged.
    if (percent_ != old) evChanged(*this);
}

void Slider::place() {
    if (bar_) bar_->setValue(percent_);
    const Box box = getLocalRect();
    double out = 0;
    for (const auto role : balls) {
        if (const NodePtr ball = getPss(role)) {
            ball->setAnchor(0, 0);
            ball->setPosition(box.left + box.width() * percent_, (box.top + box.bottom) / 2);
            out = ball->getSize().width / 2;
        }
    }
    // At an end half of the ball stands out, and can be taken there.
    uiNode().withShape(Box{box.left - out, box.top, box.right + out, box.bottom});
}

void Slider::resized() {
    UIBase::resized();
    if (bar_) bar_->setSize(UIBase::getSize().width, UIBase::getSize().height);
    place();
}

void Slider::setPercent(double percent) {
    percent_ = std::clamp(percent, 0.0, 1.0);
    place();
}

void Slider::setLength(double length) {
    // Read before length_ changes and set again after it, so the value stays and the ball moves.
    const double value = getValue();
    length_ = length;
    setValue(value);
}

void Slider::setEnable() {
    enabled_ = true;
    look("ballNormal");
}

void Slider::setDisable() {
    // Also stops a drag that is under way, and the release that follows leaves the disabled look
    // alone.
    enabled_ = false;
    look("ballDisabled");
}
} // namespace gameui
