// A bar with a ball that the finger drags along it.
#pragma once

#include "framework/gameui/widget.h"

class ProgressBar;

namespace gameui {
// The value runs from 0 to the length, which is the widget's width at first; the percent is their ratio, 0 to
// 1.
class Slider : public UIBase {
  public:
    using UIBase::UIBase;

    Event<Slider&> evChanged; // by a finger

    double getValue() const { return length_ * percent_; }
    void setValue(double value) { setPercent(value / length_); }
    double getPercent() const { return percent_; }
    void setPercent(double percent);
    double getLength() const { return length_; }
    // Keeps the value, as far as it goes. A length is above 0.
    void setLength(double length);

    // Follows fingers or not, and looks so.
    void setEnable();
    void setDisable();

  protected:
    void toNode(Tables& tables) override;
    void resized() override;

  private:
    void drag(const ui::TouchEvent& touch);
    void look(std::string_view role);
    void place();

    double percent_ = 0, length_ = 1;
    bool enabled_ = true;
    std::shared_ptr<ProgressBar> bar_;
};
} // namespace gameui
