// A place where a finger holds a control: to aim, to pull the cue, to turn the wheel.
#pragma once

#include "engine/core/removable.h"
#include "engine/view/geometry.h"

namespace gameui {
class UIBase;
}
namespace ui {
class TouchEvent;
}

// Switched off it leaves touches to what lies below, and lets go of the finger that holds it: what that one
// does afterwards counts no more, also when the control is on again before it is lifted.
class HoldArea : public Removable {
  public:
    explicit HoldArea(gameui::UIBase& area);

    void setEnabled(bool flag);
    bool isEnabled() const { return enabled_; }
    bool isHeld() const { return held_; }

    // Points of the view in pixels, as display nodes take them. A move also comes with each frame.
    Event<Point> evDown, evMove, evUp;
    // Instead of evUp: it was switched off, or the phone took the finger away.
    Event<> evLost;

  private:
    void down(ui::TouchEvent& touch);
    void follow(ui::TouchEvent& touch, int hold);
    void lose();

    gameui::UIBase& area_;
    bool enabled_ = false, held_ = false;
    int holds_ = 0; // tells a finger from an earlier one
};
