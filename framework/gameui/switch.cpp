/*
 * Turns touches into a checked and a pressed state and shows them through named children. The
 * handlers hooked up in toNode set pressed_ or call turn, and what changes a flag ends in look().
 * That is virtual, so ButtonSwitch draws the same flags in its own way. evOn and evOff are told
 * through turn alone, which setState goes round.
 */
#include "framework/gameui/switch.h"

#include "framework/gameui/built.h"

namespace gameui {
void Switch::toNode(Tables& tables) {
    UIBase::toNode(tables);
    tables.selectors.enter(name() + "_evOn", shared_from_this(), evOn);
    tables.selectors.enter(name() + "_evOff", shared_from_this(), evOff);
    createTouchListener();
    uiNode().evTouchDown.add([this](ui::Node&, ui::TouchEvent&) { press(true); });
    uiNode().evTouchUp.add([this](ui::Node&, ui::TouchEvent&) { press(false); });
    uiNode().evTapped.add([this](ui::Node&, const ui::Tap& tap) {
        if (enabled_)
            turn(!checked_, &tap);
        else
            evDisabledTouch();
    });
    look();
}

void Switch::look() {
    showOnly(!enabled_  ? "disableBack"
             : pressed_ ? "pressBack"
                        : "normalBack",
             "normalBack", {"normalBack", "pressBack", "disableBack"});
    shade(pressed_ && !hasLook("pressBack", "normalBack") ? pressedShade : 1);
    if (checked_)
        showOnly(enabled_ ? "nodeNormal" : "nodeDisable", "nodeNormal", {"nodeNormal", "nodeDisable"});
    else
        hidePss("nodeNormal"), hidePss("nodeDisable");
    showChilds();
}

void Switch::showChilds() const {
    using State = Description::Shown;
    // Children marked always are left as they are; the others are seen when their state equals
    // checked_.
    for (const UIPtr& child : getChilds())
        if (const State state = child->data().shownFor; state != State::always)
            child->setVisible((state == State::on) == checked_);
}

void ButtonSwitch::look() {
    const std::string_view rest = isChecked() ? "nodeNormal" : "nodeDisable";
    const std::string_view down = isChecked() ? "normalBack" : "pressBack";
    showOnly(!isEnabled() ? "disableBack"
             : pressed()  ? down
                          : rest,
             rest, {"nodeNormal", "nodeDisable", "normalBack", "pressBack", "disableBack"});
    shade(pressed() && !hasLook(down, rest) ? pressedShade : 1);
    showChilds();
}

void Switch::press(bool down) {
    pressed_ = down && enabled_;
    look();
}

void Switch::turn(bool checked, const ui::Tap* tap) {
    // Holds the switch until look() is done, should a listener drop the last other pointer to it.
    // checked_ changes before the event, so listeners read the new state.
    const UIPtr self = shared_from_this();
    checked_ = checked;
    // A listener may turn it back at once.
    (checked ? evOn : evOff)({*this, tap});
    look();
}

void Switch::setState(bool checked) {
    checked_ = checked;
    look();
}

void Switch::changeState(bool checked) {
    if (checked != checked_) turn(checked, nullptr);
}

void Switch::setEnable() {
    enabled_ = true;
    look();
}

void Switch::setDisable() {
    // With pressed_ cleared too, a switch enabled again under a resting finger isn't drawn pressed
    // until the next touch down.
    enabled_ = pressed_ = false;
    look();
}
} // namespace gameui
