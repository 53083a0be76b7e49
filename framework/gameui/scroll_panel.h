// What all lists share: a container within the panel, dragged along one axis.
#pragma once

#include "framework/gameui/widget.h"

#include <optional>

namespace gameui {
// The scroll position is how far the content has moved up (or left) from the panel's left top corner.
class ScrollPanel : public UIBase {
  public:
    using UIBase::UIBase;

    // How far and how hard the ends give; 0 for the bound pins the content to them.
    void setElastic(std::optional<double> bound, std::optional<double> ratio,
                    std::optional<double> minVelocity);

    double getScrollPosition() const { return position_; }
    // How far it can be scrolled.
    double getScrollLength() const { return maxValue_ - minValue_; }
    // Back to the start, or to any position within the range. A fling ends.
    void resetContainerPosition() { scrollTo(0); }
    void scrollTo(double position);

    // Told as long as the content lies beyond an end: the finger's place across the list, in the panel's frame, how far
    // it is, and which end (1 start, -1 end).
    Event<double, double, int> touchMask;

    // Where the items live.
    UIBase& container() const { return *container_; }

  protected:
    // The layout's own children lie still beside the container.
    void createChilds(Tables& tables) override;
    void createContainer(Tables& tables);
    // It begins at the panel's left top corner and is as wide as the panel; as high, if the list runs across.
    void fitContainer();
    void resized() override;

    double along(Size size) const { return vertical_ ? size.height : size.width; }
    double length() const { return along(UIBase::getSize()); } // of the panel, along the axis
    // Takes drags within the range from now on. A list that is shorter than its panel moves only with
    // `always`.
    void catchScroll(double minValue, double maxValue, bool always = false);
    // The content can't be pulled beyond its ends.
    void pinEnds() { elasticBound_ = minElasticVelocity_ = 0; }
    virtual void scrolled() {}                      // the content has moved
    virtual void customize(ui::Scrolling&) const {} // a kind of list may scroll in its own way

    bool vertical_ = true;

  private:
    void place(double position);

    UIPtr container_;
    double position_ = 0, minValue_ = 0, maxValue_ = 0;
    double across_ = 0; // of the finger
    std::optional<double> elasticBound_, elasticRatio_, minElasticVelocity_;
    bool scrolls_ = false;
};
} // namespace gameui
