// Check boxes and two-state buttons.
#pragma once

#include "framework/gameui/widget.h"

namespace gameui {
// A check box: a tap turns it on or off. It starts checked and taking touches, whatever its layout says;
// screens set what they want.
class Switch : public UIBase {
  public:
    using UIBase::UIBase;

    // Told by the selectors NAME_evOn and NAME_evOff.
    Selector evOn, evOff;
    Event<> evDisabledTouch;

    bool isChecked() const { return checked_; }
    // Without an event.
    void setState(bool checked);
    // With the event of the new state, when it is another one.
    void changeState(bool checked);

    // Takes or refuses taps, and looks so.
    void setEnable();
    void setDisable();
    bool isEnabled() const { return enabled_; }

  protected:
    void toNode(Tables& tables) override;
    // Shows what the state is.
    virtual void look();

    bool pressed() const { return pressed_; }
    // Of the children that belong to one state, those of this one are seen.
    void showChilds() const;

  private:
    void turn(bool checked, const ui::Tap* tap);
    void press(bool down);

    bool checked_ = true, enabled_ = true, pressed_ = false;
};

// Each state has a whole look of its own: nodeNormal on, nodeDisable off, normalBack and pressBack the same
// two pressed, disableBack when it refuses taps.
class ButtonSwitch : public Switch {
  public:
    using Switch::Switch;

  protected:
    void look() override;
};
} // namespace gameui
