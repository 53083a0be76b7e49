#include "framework/gameui/button.h"

#include "framework/gameui/built.h"

namespace gameui {
namespace {
constexpr double disabledTitle = 0.55; // alpha of what stands on a disabled button
} // namespace

void Button::toNode(Tables& tables) {
    UIBase::toNode(tables);
    tables.selectors.enter(name() + "_evTapped", shared_from_this(), evTapped);
    uiNode().evTouchDown.add([this](ui::Node&, ui::TouchEvent&) { press(); });
    uiNode().evTouchUp.add([this](ui::Node&, ui::TouchEvent&) { release(); });
    uiNode().evTapped.add([this](ui::Node&, const ui::Tap& tap) { tapped(tap); });
    look(Look::normal);
}

void Button::look(Look look) {
    const std::string_view role = look == Look::normal    ? "normal"
                                  : look == Look::pressed ? "pressed"
                                                          : "disabled";
    showOnly(role, "normal", {"normal", "pressed", "disabled"});
    const bool own = look == Look::normal || hasLook(role, "normal");
    if (look == Look::pressed)
        shade(downBrightness_.value_or(own ? 1 : pressedShade));
    else
        shade(own ? 1 : disabledShade);
    tint(look == Look::disabled);
    if (const Value& factor = data().own["downScale"]; factor.isNumber()) {
        const double by = look == Look::pressed ? factor.number() : 1;
        setScale(data().scalex * by, data().scaley * by);
    }
    sink(look == Look::pressed ? data().sink : 0);
    if (const double title = look == Look::disabled ? disabledTitle : 1; title != title_) {
        title_ = title;
        for (const UIPtr& child : getChilds()) child->setAlpha(child->data().alpha * title);
    }
}

void Button::setEnabled(bool flag) {
    enabled_ = flag;
    looksDisabled_ = !flag;
    look(flag ? Look::normal : Look::disabled);
}

void Button::lookDisabled() {
    enabled_ = true;
    looksDisabled_ = true;
    look(Look::disabled);
}

void Button::setNormal() {
    if (!looksDisabled_) look(Look::normal);
}

void Button::setSelected() {
    if (!looksDisabled_) look(Look::pressed);
}

void Button::tapped(const ui::Tap& tap) {
    if (enabled_)
        evTapped({*this, &tap});
    else
        evDisabledTouch();
}

void Button::press() {
    setSelected();
    if (!holdingOn_) return;
    pressed_ = gathered_ = 0;
    holding_ = false;
    hold_.cancel();
    hold_ = own(getRtAgent()->onFrame([this](double, double delta) { hold(delta); }));
}

void Button::release() {
    setNormal();
    hold_.cancel();
    if (!std::exchange(holding_, false)) return;
    pressed_ = 0;
    evHoldEnd();
}

void Button::hold(double delta) {
    // A listener may end the hold, or the button.
    const UIPtr self = shared_from_this();
    pressed_ += delta;
    if (pressed_ < holdingTime_) return;
    if (!holding_) {
        holding_ = true;
        holdStart_ = pressed_;
        evHoldBegin();
        if (!holding_) return;
    }
    if (holdingInterval_ <= 0) return evHolding(pressed_ - holdStart_, delta);
    if (gathered_ < holdingInterval_) {
        gathered_ += delta;
        return;
    }
    gathered_ -= holdingInterval_;
    evHolding(pressed_ - holdStart_, holdingInterval_);
}

void Button::setHoldingOn(double time, double interval) {
    holdingOn_ = true;
    holdingTime_ = time;
    holdingInterval_ = interval;
    evHoldBegin.clear(), evHolding.clear(), evHoldEnd.clear();
}

void Button::setHoldingOff() {
    holdingOn_ = holding_ = false;
    hold_.cancel();
    evHoldBegin.clear(), evHolding.clear(), evHoldEnd.clear();
}
} // namespace gameui
