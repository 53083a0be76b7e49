// The push button.
#pragma once

#include "framework/gameui/widget.h"

#include <optional>

namespace gameui {
// Its look follows the finger in the same frame. A press that slides off, or that a list takes over, does
// nothing. The record of one that code describes may hold a `downScale`, the factor of its size while it is pressed, and
// a tint for when it is disabled, `color_disabled`.
class Button : public UIBase {
  public:
    using UIBase::UIBase;

    // Told by the selector NAME_evTapped.
    Selector evTapped;
    Event<> evDisabledTouch;

    // A disabled button looks so, and refuses taps.
    void setEnabled(bool flag);
    bool isEnabled() const { return enabled_; }
    // The disabled look on a button that still takes taps, to say why it can't be used.
    void lookDisabled();

    // How bright it is while pressed. One without a picture of its own for that look darkens by itself.
    void setSelectedBrightness(double value) { downBrightness_ = value; }

    // Tells a press that lasts `time` seconds, and goes on telling every `interval` seconds (0: each frame).
    // Hold events also come while it is disabled.
    void setHoldingOn(double time, double interval = 0);
    void setHoldingOff();
    Event<> evHoldBegin, evHoldEnd;
    Event<double, double> evHolding; // seconds since the hold began, and since the last tick

    void setNormal();
    void setSelected();

  protected:
    void toNode(Tables& tables) override;

  private:
    enum class Look { normal, pressed, disabled };

    void press();
    void release();
    void tapped(const ui::Tap& tap);
    void hold(double delta);
    void look(Look look);

    bool enabled_ = true, looksDisabled_ = false;
    std::optional<double> downBrightness_;
    double title_ = 1;
    bool holdingOn_ = false, holding_ = false;
    double holdingTime_ = 0, holdingInterval_ = 0;
    double pressed_ = 0, gathered_ = 0, holdStart_ = 0; // seconds
    Handle hold_;
};
} // namespace gameui
