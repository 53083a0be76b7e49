/*
 * Draws a scroll bar, ties it to a scrolling view, and keeps a grid of items that can be chosen.
 * Bar and view speak both ways: a drag on the bar tells `evValueChanged`, which the view answers
 * with `scrollTo`, while the view's own scrolling comes back through `setValue`, which tells no
 * event and so starts no circle. In the list, taps and switches end in `choose`, which keeps the
 * chosen set and locks the other items at the limit.
 */
#include "framework/older/scrolling.h"

#include "engine/view/presentations.h"
#include "framework/gameui/button.h"
#include "framework/gameui/converter.h"
#include "framework/gameui/gameui.h"
#include "framework/gameui/switch.h"

#include <algorithm>

namespace older {
namespace {
constexpr double plainFrame = 0.25, plainThumb = 0.8; // alphas, without pictures
constexpr double viewSpeed = 4000;                    // design pixels a second

// A picture cut in nine, or without one a plain rectangle; `alpha` counts only for the latter,
// `inset` only for the former.
NodePtr newPart(const NodePtr& node, const std::string& uri, const Value& inset, Size size, double alpha) {
    if (!uri.empty()) {
        const Size texture = gameui::getImageSize(uri);
        return newScale9Sprite(node, uri, texture.width, texture.height, size.width, size.height,
                               gameui::boxOf(inset));
    }
    const auto rect = newRectWithSize(node, size.width, size.height);
    rect->setAlpha(alpha);
    return rect;
}

void resize(DisplayNode& part, Size size) {
    if (auto* picture = dynamic_cast<Scale9Sprite*>(&part)) picture->setSize(size.width, size.height);
    if (auto* rect = dynamic_cast<::Rect*>(&part)) rect->resize(size.width, size.height);
}
} // namespace

void ScrollBar::toNode(gameui::Tables& tables) {
    UIBase::toNode(tables);
    const Value& own = data().own;
    isVertical_ = own["vertical"] != false;
    length_ = own["length"].number(1);
    containerLength_ = own["containerLength"].number(0.5);
    value_ = own["value"].number();
    const auto uri = [&](const char* name) {
        return own[name].text().empty() ? "" : toAbsUri(own[name].text());
    };
    frame_ = newPart(getNode(), uri("texFrame"), own["insetFrame"], getSize(), plainFrame);
    frame_->setAnchor(getAnchor().x, getAnchor().y);
    origin_ = getNode()->createNode();
    thumb_ = newPart(origin_, uri("texContainer"), own["insetContainer"], getSize(), plainThumb);
    // Anchored at its beginning along the track and at its middle across it, so its place is that
    // of its upper or left edge.
    thumb_->setAnchor(isVertical_ ? 0 : -0.5, isVertical_ ? -0.5 : 0);
    // The touches hang on the origin, not on the thumb: the whole track can be seized, and points
    // count from the beginning of the track.
    ui::Node& touch = ui::getOrRegisterNode(origin_)->catchTouch().catchDrag();
    touch.evDragBegin.add([this](ui::Node&, ui::TouchEvent&) { swell(true); });
    touch.evDragging.add([this](ui::Node& node, ui::TouchEvent& event) {
        drag(node.fromScreen({event.x, event.y}));
    });
    touch.evDragEnd.add([this](ui::Node&, ui::TouchEvent&) { swell(false); });
    redraw();
}

double ScrollBar::track() const {
    return isVertical_ ? getSize().height : getSize().width;
}

void ScrollBar::swell(bool isDragged) {
    isDragged_ = isDragged;
    redraw();
}

// The thumb's middle follows the finger.
void ScrollBar::drag(Point at) {
    const double along = isVertical_ ? at.y : at.x;
    // Takes off half the thumb, then turns pixels into a value. On a track of 200 with a length of
    // 1000, of which 250 are seen, the thumb is 50 long; a finger at 100 gives (100 - 25) * 1000 /
    // 200 = 375, and the thumb stands from 75 to 125. `setValue` keeps a finger beyond the ends
    // within range.
    setValue((along - track() * seen() / length_ / 2) * length_ / track());
    evValueChanged(value_);
}

void ScrollBar::redraw() {
    // The setters may be called before `toNode` has made the parts. What they set by then gives
    // way to the record's values.
    if (!thumb_) return;
    const Box box = getLocalRect();
    Size size = getSize();
    const double most = data().own[isVertical_ ? "maxWidth" : "maxHeight"].number();
    // Swelling goes across the track only. The frame is resized before `size` is cut down to the
    // thumb's length.
    if (isDragged_ && most > 0) (isVertical_ ? size.width : size.height) = most;
    resize(*frame_, size);
    (isVertical_ ? size.height : size.width) = track() * std::min(1.0, seen() / length_);
    resize(*thumb_, size);
    const double way = track() * value_ / length_;
    const Value &width = data().own["touchWidth"], &height = data().own["touchHeight"];
    // Without a touch size of its own, the bar can be seized as wide as it ever gets, even at
    // rest: 10 wide and swelling to 30, it reaches 15 to either side.
    const double grown = std::max(most, isVertical_ ? getSize().width : getSize().height);
    const double reach = (isVertical_ ? width : height).number(grown) / 2;
    const double along = (isVertical_ ? height : width).number(track());
    if (isVertical_) {
        origin_->setPosition((box.left + box.right) / 2, box.top);
        thumb_->setPosition(0, way);
        ui::getOrRegisterNode(origin_)->withShape(Box{-reach, 0, reach, along});
    } else {
        origin_->setPosition(box.left, (box.top + box.bottom) / 2);
        thumb_->setPosition(way, 0);
        ui::getOrRegisterNode(origin_)->withShape(Box{0, -reach, along, reach});
    }
    // A bar with nothing to scroll is hidden.
    setVisible(seen() < length_);
}

void ScrollBar::setValue(double value) {
    // The end of the range is where the last part comes into view: 750 for a length of 1000 with
    // 250 seen. The inner `max` keeps the upper bound from falling below the lower one, which
    // `std::clamp` does not allow, when more is seen than there is.
    value_ = std::clamp(value, 0.0, std::max(0.0, length_ - seen()));
    redraw();
}

void ScrollBar::setLength(double length) {
    // Never zero, since `drag` and `redraw` divide by it.
    length_ = std::max(length, 1e-6);
    redraw();
}

void ScrollBar::setContainerLength(double length) {
    containerLength_ = length;
    // A ratio above zero goes before the container length in `seen`, so it must be cleared for the
    // new length to count.
    ratio_ = 0;
    redraw();
}

void ScrollBar::setContainerRatio(double ratio) {
    ratio_ = ratio;
    redraw();
}

void ScrollView::setContentSize(std::optional<double> width, std::optional<double> height) {
    // A side that is not given keeps its former size.
    content_ = {width.value_or(content_.width), height.value_or(content_.height)};
    if (!bar_) return;
    // The bar counts in the content's pixels, so its value is the scroll position itself: content
    // 1000 high in a view of 250 lets both run from 0 to 750.
    bar_->setContainerLength(getSize().height);
    bar_->setLength(content_.height);
}

void ScrollView::setScrollBar(std::shared_ptr<ScrollBar> bar) {
    bar_ = std::move(bar);
    on(bar_->evValueChanged, [this](double value) { scrollTo(value); });
    // Changes no size, but hands the new bar those known so far.
    setContentSize({}, {});
    setScroll();
}

void ScrollView::setScroll() {
    // Needs the content's size beforehand. Content that fits into the view catches no scrolling.
    if (getLength() > 0) catchScroll(0, getLength());
}

void ScrollView::customize(ui::Scrolling& how) const {
    how.friction = how.maxVelocity = viewSpeed;
    // Comes last, so that it can override the speeds above.
    if (customized_) customized_(how);
}

void ScrollView::setScissor(std::optional<double> x, std::optional<double> y, std::optional<double> width,
                            std::optional<double> height) {
    const Box view = getLocalRect();
    const double left = x.value_or(view.left), top = y.value_or(view.top);
    // The bar swells about its middle, so half its greatest width is added on the right: 15 for a
    // `maxWidth` of 30.
    const double more = bar_ ? bar_->getMaxWidth() / 2 : 0;
    const Box part{left, top, left + width.value_or(view.width()) + more,
                   top + height.value_or(view.height())};
    getNode()->setScissor(part);
    uiNode().withScissor(part);
}

void ScrollView::scrolled() {
    if (bar_) bar_->setValue(getVal());
}

void ListView::createList(int count, int line, int row, int reserve, const Factory& factory) {
    removeItems();
    line_ = line, row_ = row;
    // With 5 items, 2 places in reserve and 3 by 3 cells, the rows get -1, 0, 1, then 2, 3, 4,
    // then 5. The factory is called for the reserved places too. Items that find no cell are left
    // out.
    int index = 1 - reserve;
    for (int i = 1; i <= row; ++i)
        for (int j = 1; j <= line && index <= count; ++j, ++index)
            items_.push_back(std::make_shared<Item>(Item{factory(*this, index, i, j), i, j}));
}

// The sizes are those of the whole grid: a width of 300 with 3 in a row puts the middles at 50,
// 150 and 250.
void ListView::setItemPosition(double width, double height) {
    for (const ItemPtr& item : items_)
        item->widget->setPosition(width / line_ * (item->line - 0.5), height / row_ * (item->row - 0.5));
}

void ListView::removeItems() {
    // The sets share the items, so they are emptied along with the list. The list itself is empty
    // before the first widget is removed.
    choosed_.clear(), autoDisabled_.clear();
    for (const ItemPtr& item : std::exchange(items_, {})) item->widget->remove();
}

// An empty filter lets all items through. `f` must not change `items_`, which is being walked
// here.
template <class F> void ListView::each(const Filter& filter, F f) {
    for (const ItemPtr& item : items_)
        if (!filter || filter(*item)) f(item);
}

// Binds only the items that are there now, so it comes after `createList`. Widgets that are not
// buttons are passed over.
void ListView::setSingleChoose(const Filter& filter) {
    each(filter, [this](const ItemPtr& item) {
        if (auto* button = dynamic_cast<gameui::Button*>(item->widget.get()))
            on(button->evTapped, [this, item](const gameui::Press&) { evItemClicked(item); });
    });
}

// Switches tell what they are; a button is chosen and let go in turn.
void ListView::setMultiChoose(const Filter& filter, size_t limit) {
    choosed_.clear(), autoDisabled_.clear();
    each(filter, [this, limit](const ItemPtr& item) {
        if (auto* one = dynamic_cast<gameui::Switch*>(item->widget.get())) {
            on(one->evOn, [=, this](const gameui::Press&) { choose(item, true, limit); });
            on(one->evOff, [=, this](const gameui::Press&) { choose(item, false, limit); });
        } else if (auto* button = dynamic_cast<gameui::Button*>(item->widget.get())) {
            // Whether the item is chosen is looked up at each tap, not when the listener is added.
            on(button->evTapped,
               [=, this](const gameui::Press&) { choose(item, !choosed_.contains(item), limit); });
        }
    });
}

// With a limit of 2, the second choice locks all the others, and letting one go frees them again.
// Both events are told before the set changes: a `confirmMultiChoose` from their listeners still
// sends the former choice.
void ListView::choose(const ItemPtr& item, bool isChosen, size_t limit) {
    if (isChosen) {
        evItemSelected(item);
        choosed_.insert(item);
        if (choosed_.size() >= limit) lockAllUnSelected();
    } else {
        evClearSelected(item);
        choosed_.erase(item);
        if (choosed_.size() < limit) unlockAllUnSelected();
    }
}

// Tells whether the widget was enabled before. What is neither switch nor button is left alone and
// gives false.
static bool setEnabled(gameui::UIBase& widget, bool flag) {
    if (auto* one = dynamic_cast<gameui::Switch*>(&widget)) {
        const bool was = one->isEnabled();
        flag ? one->setEnable() : one->setDisable();
        return was;
    }
    auto* button = dynamic_cast<gameui::Button*>(&widget);
    const bool was = button && button->isEnabled();
    if (button) button->setEnabled(flag);
    return was;
}

// Only items that were still enabled are noted, so unlocking does not wake those that had been
// disabled for another reason. Locking again keeps the earlier notes.
void ListView::lockAllUnSelected() {
    for (const ItemPtr& item : items_)
        if (!choosed_.contains(item) && setEnabled(*item->widget, false)) autoDisabled_.insert(item);
}

void ListView::unlockAllUnSelected() {
    for (const ItemPtr& item : std::exchange(autoDisabled_, {})) setEnabled(*item->widget, true);
}

// Those that were disabled meanwhile stay so.
void ListView::clearChoose() {
    evAllCleared();
    // The chosen set is emptied before the switches are turned off, so the loop walks a set that
    // no handler can change. Buttons have nothing to turn back; leaving the set is enough for
    // them.
    for (const ItemPtr& item : std::exchange(choosed_, {}))
        if (auto* one = dynamic_cast<gameui::Switch*>(item->widget.get())) one->setState(false);
}

// Holds are caught on widgets of any kind, but again only on the items there are now; a new list
// needs a new call.
void ListView::catchItemHold(const Filter& filter) {
    each(filter, [this](const ItemPtr& item) {
        item->widget->uiNode().catchHold().evHolded.add(
            bound([this, item](ui::Node&, ui::TouchEvent&) { evItemHolded(item); }));
    });
}
} // namespace older
