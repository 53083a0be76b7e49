/*
 * Moves a container inside a panel along one axis, with drags and flings left to the toolkit's
 * node. catchScroll hands the range, the elastic values and two callbacks to that node; positions
 * come back through place, which shifts the container, lets the derived list react in scrolled and
 * reports pulls beyond the ends. createContainer has to run before anything that places or fits
 * the container.
 */
#include "framework/gameui/scroll_panel.h"

#include "framework/gameui/built.h"

#include <algorithm>

namespace gameui {
namespace {
constexpr double friction = 1200, maxVelocity = 1000; // design pixels a second

DescriptionPtr containerDescription() {
    // One description serves the containers of all panels, so it must not be changed for a single
    // one.
    static const DescriptionPtr one = [] {
        auto made = std::make_shared<Description>();
        made->relateAnchorx = made->relateAnchory = made->anchorx = made->anchory = -0.5;
        return made;
    }();
    return one;
}
} // namespace

void ScrollPanel::createChilds(Tables& tables) {
    UIBase::createChilds(tables);
    createContainer(tables);
}

void ScrollPanel::createContainer(Tables& tables) {
    container_ = std::make_shared<Node>(containerDescription());
    add(container_, tables, getRtAgent());
    fitContainer();
    uiNode().evDragging.add([this](ui::Node&, ui::TouchEvent& touch) {
        // The finger's place is needed just for touchMask, so it isn't tracked while nobody
        // listens.
        if (touchMask.empty()) return;
        across_ = vertical_ ? touch.localPosition().x : touch.localPosition().y;
    });
}

void ScrollPanel::fitContainer() {
    const Size size = UIBase::getSize();
    // Along the scroll axis the size is 0; the range given to catchScroll, not the container, says
    // how long the content is.
    container_->setSize(vertical_ ? size.width : 0, vertical_ ? 0 : size.height);
}

void ScrollPanel::resized() {
    UIBase::resized();
    if (container_) fitContainer();
    // The touch area has to follow the panel's new size.
    if (scrolls_ && !isRemoved()) uiNode().withShape(getLocalRect());
}

void ScrollPanel::setElastic(std::optional<double> bound, std::optional<double> ratio,
                             std::optional<double> minVelocity) {
    elasticBound_ = bound;
    // No pull at all would leave the content outside for ever.
    elasticRatio_ = ratio == 0.0 ? std::nullopt : ratio;
    minElasticVelocity_ = minVelocity;
    // The node got the elastic values in an earlier catchScroll, so new ones need another call. It
    // passes true to keep a short list scrolling that was set up with `always`.
    if (scrolls_) catchScroll(minValue_, maxValue_, true);
}

void ScrollPanel::catchScroll(double minValue, double maxValue, bool always) {
    if (isRemoved()) return;
    minValue_ = minValue;
    // An end before the start leaves an empty range at minValue.
    maxValue_ = std::max(minValue, maxValue);
    scrolls_ = always || maxValue_ > minValue_;
    ui::Scrolling how;
    how.axis = vertical_ ? ui::Scrolling::Axis::y : ui::Scrolling::Axis::x;
    how.rtAgent = getRtAgent();
    how.getPosition = [this] { return position_; };
    how.setPosition = [this](double v) { place(v); };
    how.minValue = minValue_;
    how.maxValue = maxValue_;
    how.friction = friction;
    how.maxVelocity = maxVelocity;
    // A value that was never set keeps the toolkit's default, while 0 counts as set.
    how.elasticBound = elasticBound_.value_or(how.elasticBound);
    how.elasticRatio = elasticRatio_.value_or(how.elasticRatio);
    how.minElasticVelocity = minElasticVelocity_.value_or(how.minElasticVelocity);
    // Comes after all other settings, so a derived list can override any of them.
    customize(how);
    uiNode().withShape(getLocalRect()).catchScroll(std::move(how));
    if (!scrolls_) uiNode().stopCatchScroll();
}

void ScrollPanel::place(double position) {
    position_ = position;
    if (vertical_)
        container_->setPosition({}, -position);
    else
        container_->setPosition(-position);
    // The items are brought up to date before listeners hear of a pull beyond an end. With a range
    // up to 120, position 150 reports 30 and -1.
    scrolled();
    if (position < minValue_)
        touchMask(across_, minValue_ - position, 1);
    else if (position > maxValue_)
        touchMask(across_, position - maxValue_, -1);
}

void ScrollPanel::scrollTo(double position) {
    uiNode().setScrollPosition(std::clamp(position, minValue_, maxValue_));
}
} // namespace gameui
