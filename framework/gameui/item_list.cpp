/*
 * Keeps run-time items in a scroll panel and lays them out as one row or column, or as lines that
 * wrap. Items come into the shared vector through enter, which places nothing; a refresh must
 * follow, which measures them anew, sets their positions and gives the scroll range to
 * catchScroll. Clearing also changes the filling number, by which a slow filling that is still
 * running notices that it has ended.
 */
#include "framework/gameui/item_list.h"

#include "engine/view/hooks.h"
#include "framework/gameui/built.h"

#include <algorithm>

namespace gameui {
void ItemPanel::clear() {
    ++filling_;
    // The vector is emptied before the first item is removed, so whatever a removal sets off finds
    // an empty list.
    for (const Item& item : std::exchange(items_, {})) item.object.remove();
    // onRemove comes through here too; a panel that is already removed is not scrolled any more.
    if (!isRemoved()) catchScroll(0, 0), scrollTo(0);
}

void ItemPanel::onRemove() {
    clear();
    ScrollPanel::onRemove();
}

void ItemPanel::resized() {
    ScrollPanel::resized();
    if (!items_.empty() && !isRemoved()) refresh();
}

// With three items, 1 to 3 give an item, 0 and 4 null. The pointer holds only until the vector
// changes.
const ItemPanel::Item* ItemPanel::find(int index) const {
    return index >= 1 && index <= static_cast<int>(items_.size()) ? &items_[static_cast<size_t>(index) - 1]
                                                                  : nullptr;
}

void ItemPanel::removeItemByIndex(int index) {
    if (!find(index)) return viewHooks().warn(name() + ": Item not found.");
    items_.erase(items_.begin() + index - 1);
    refresh();
}

// The size is read before the object is moved away. A place beyond the end means the end. There is
// no refresh here, so that fill can lay out once after its last item.
void ItemPanel::enter(ListItem object, size_t at) {
    const Size size = object.getSize();
    items_.insert(items_.begin() + static_cast<std::ptrdiff_t>(std::min(at, items_.size())),
                  {std::move(object), size});
}

void ItemPanel::setContainerPosition(int index) {
    // Sums the sizes of one item more than the index, at most of them all. With five items of 100
    // in a panel of 250, index 2 ends at 300 and scrolls to 50; index 0 ends at 100 and stays at
    // 0.
    const int count = static_cast<int>(items_.size()), last = index >= count ? count : index + 1;
    double end = 0;
    for (int i = 1; i <= last; ++i) end += along(find(i)->size);
    scrollTo(std::max(0.0, end - length()));
}

void ListViewPanel2::createChilds(Tables& tables) {
    vertical_ = data().list.vertical;
    margin_ = data().list.itemMargin;
    // Alignment works across the list, so a vertical one takes the horizontal type.
    alignment_ = vertical_ ? data().list.horizontalType : data().list.verticalType;
    ItemPanel::createChilds(tables);
    if (data().list.isBounceEnabled) return;
    pinEnds();
    uiNode().setZeroBounce(true); // a release stops the content where it is
}

void ListViewPanel2::grow(ItemFactory factory, int count, std::function<void()> done) {
    struct Work {
        Handle frames;
        int done = 0;
    };
    const auto work = std::make_shared<Work>();
    // The handler keeps the filling number of its start, and a clear makes the two differ. Three
    // items come on frames 1 to 3, and frame 4 cancels the handler and calls `done`; an ended
    // filling only cancels. Each item added lays out the whole list again.
    work->frames = own(getRtAgent()->onFrame([=, this, filling = filling_](double, double) {
        if (filling == filling_ && work->done < count) return addItem(factory(container(), ++work->done));
        work->frames.cancel();
        if (filling == filling_ && done) done();
    }));
}

void ListViewPanel2::addItem(ListItem object) {
    enter(std::move(object), items_.size());
    refresh();
}

void ListViewPanel2::insertItem(ListItem object, int index) {
    // The index is raised to 1 before the cast, as a negative one would become a huge place. So 0
    // inserts at the front, and enter limits the other end.
    enter(std::move(object), static_cast<size_t>(std::max(index, 1)) - 1);
    refresh();
}

void ListViewPanel2::removeObject(const ListItem& object) {
    const auto found =
        std::find_if(items_.begin(), items_.end(), [&](const Item& item) { return item.object == object; });
    // An object that isn't found gives the count plus 1, which removeItemByIndex reports as
    // missing.
    removeItemByIndex(static_cast<int>(found - items_.begin()) + 1);
}

void ListViewPanel2::setItemMargin(double margin) {
    margin_ = margin;
    refresh();
}

void ListViewPanel2::setAlignment(int type) {
    alignment_ = type;
    refresh();
}

void ListViewPanel2::setAlwaysScroll(bool flag) {
    alwaysScroll_ = flag;
    refresh();
}

void ItemPanel::measure() {
    for (Item& item : items_) item.size = item.object.getSize();
}

void ListViewPanel2::refresh() {
    measure();
    const Size panel = UIBase::getSize();
    double place = 0;
    for (const Item& item : items_) {
        const double room = vertical_ ? panel.width - item.size.width : panel.height - item.size.height;
        // In a panel 300 wide, an item of 200 leaves 100: alignment 0, 1 and 2 put it at 0, 50 and
        // 100.
        const double across = room * alignment_ / 2;
        item.object.setPosition(vertical_ ? across : place, vertical_ ? place : across);
        place += along(item.size) + margin_;
    }
    // The margin behind the last item counts too: two items of 100 with margin 10 make 220, so a
    // panel of 150 scrolls by 70.
    catchScroll(0, std::max(0.0, place - length()), alwaysScroll_);
}

void WaterflowLayoutPanel::createChilds(Tables& tables) {
    // Layouts that name no direction, or both, flow like vertical ones.
    vertical_ = data().scroll.scrollDirectionType != ScrollData::Direction::horizontal;
    ItemPanel::createChilds(tables);
    if (!data().scroll.isBounceEnabled) pinEnds();
}

void WaterflowLayoutPanel::setRowAndLineWidth(double row, double line) {
    rowGap_ = row, lineGap_ = line;
    refresh();
}

void WaterflowLayoutPanel::setAlignment(int type) {
    alignment_ = type;
    refresh();
}

void WaterflowLayoutPanel::refresh() {
    measure();
    const Size panel = UIBase::getSize();
    const double width = vertical_ ? panel.width : panel.height; // of a line
    // The gaps swap with the direction, so rowGap_ is the horizontal distance and lineGap_ the
    // vertical one either way.
    const double beside = vertical_ ? rowGap_ : lineGap_, between = vertical_ ? lineGap_ : rowGap_;
    const auto across = [&](const Item& item) { return vertical_ ? item.size.width : item.size.height; };
    double top = 0;
    for (size_t first = 0; first < items_.size();) {
        // A line takes what fits, and one item at least.
        size_t last = first;
        double extent = across(items_[first]), height = along(items_[first].size);
        // With width 100 and gap 10, items of 40 make 40, then 90; a third would need 140 and
        // starts the next line.
        while (++last < items_.size() && extent + beside + across(items_[last]) <= width) {
            extent += beside + across(items_[last]);
            height = std::max(height, along(items_[last].size));
        }
        // Centred, that line of 90 starts at 5 and its second item lies at 55. The loop leaves
        // `first` at `last`, where the next line begins.
        for (double place = (width - extent) * alignment_ / 2; first < last; ++first) {
            items_[first].object.setPosition(vertical_ ? place : top, vertical_ ? top : place);
            place += across(items_[first]) + beside;
        }
        top += height + between;
    }
    catchScroll(0, std::max(0.0, top - length()));
}
} // namespace gameui
