// Buttons as large as their pictures.
#pragma once

#include "framework/gameui/button.h"
#include "framework/gameui/switch.h"

namespace older {
// A layout that doesn't say whether it is enabled gives one that looks disabled, and takes taps. Its record may name the
// `selector` that tells its taps; another button of the same name then tells them, too.
class Button3State : public gameui::Button {
  public:
    using Button::Button;

  protected:
    void toNode(gameui::Tables& tables) override;
};

// On or off, with a press scale for either state (`scale_selected_on`, `scale_selected_off`) and events of other names
// (`selectorOn`, `selectorOff`), and a tint for when it is disabled (`color_disabled`).
class ButtonSwitch : public gameui::ButtonSwitch {
  public:
    using gameui::ButtonSwitch::ButtonSwitch;

    bool getState() const { return isChecked(); }
    // Whether it shows presses by itself.
    void setAuto(bool flag = true) { auto_ = flag; }

  protected:
    void toNode(gameui::Tables& tables) override;
    void look() override;

  private:
    bool auto_ = true;
};
} // namespace older
