/*
 * Keeps items for the positions in view and offers those that leave it to getItem for reuse.
 * createList takes the size of one item, sets the scroll range and goes to the wanted position;
 * after that scrolled compares the view with items_, recycles what lies outside and obtains what
 * is missing. Unused items wait in scrapItems_. getItem must be set before createList, and made_
 * tells choose whether a listener has rebuilt or cleared the list.
 */
#include "framework/gameui/recycling_list.h"

#include "engine/view/hooks.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <utility>

namespace gameui {
namespace {
constexpr double outOfSight = -1e5;
}

void ListViewEx::createChilds(Tables& tables) {
    ScrollPanel::createChilds(tables);
    // catchScroll reads the elastic values when it is called, so they are pinned before a list is
    // made.
    if (!data().list.isBounceEnabled) pinEnds();
}

void ListViewEx::recycle(int position) {
    // The tap listener holds the old position, so it must go before the item serves another one.
    taps_[position].cancel();
    taps_.erase(position);
    scrap(std::move(items_[position]));
    items_.erase(position);
}

void ListViewEx::scrap(ListItem item) {
    item.setPosition(outOfSight, outOfSight); // until it is used again
    scrapItems_.push_back(std::move(item));
}

void ListViewEx::createList(int count, const How& how) {
    ++made_;
    while (!items_.empty()) recycle(items_.begin()->first);
    itemCount_ = std::max(count, 0);
    isSwitch_ = how.isSwitch;
    vertical_ = !how.horizontal;
    fitContainer();
    if (itemCount_ > 0 && !getItem) viewHooks().warn(name() + ": no getItem to make its items");
    if (itemCount_ == 0 || !getItem) return catchScroll(0, 0);
    // A curPos outside the list is brought to its nearest end.
    const int first = std::clamp(how.curPos, 1, itemCount_);
    // The first item tells the size of them all.
    items_[first] = obtain(first);
    itemSize_ = items_[first].getSize();
    if (itemSize_.width <= 0 || itemSize_.height <= 0) {
        viewHooks().warn("items without a size in the list " + name());
        // At least 1 each way, since measure and scrolled divide by these sizes.
        itemSize_ = {std::max(itemSize_.width, 1.0), std::max(itemSize_.height, 1.0)};
    }
    measure();
    setCurPos(first);
}

void ListViewEx::refill(int count, const std::function<int(const ListItem&)>& placeOf) {
    // Items change places here without new tap listeners, so a tap would still report the old
    // position.
    assert(!isSwitch_);
    if (itemCount_ == 0 || count <= 0) return createList(count);
    itemCount_ = count;
    // The old map is moved out first, because old and new positions overlap. An item whose data
    // are gone, or whose place is already taken, goes to the scrap.
    for (auto& [before, item] : std::exchange(items_, {}))
        if (const int place = placeOf(item); place < 1 || place > count || items_.count(place))
            scrap(std::move(item));
        else
            items_[place] = getItem(container(), item, place);
    measure();
    // Fills the gaps that are in view and recycles what was moved out of it.
    scrolled();
}

void ListViewEx::measure() {
    perLine_ = vertical_ ? std::max(1, static_cast<int>(UIBase::getSize().width / itemSize_.width)) : 1;
    // Rounded up, so a last row that is partly filled counts: a width of 320 with items of 100
    // takes 3 per row, and 10 items make 4 rows.
    const int lines = (itemCount_ + perLine_ - 1) / perLine_;
    catchScroll(0, std::max(0.0, lines * along(itemSize_) - length()));
}

void ListViewEx::resized() {
    ScrollPanel::resized();
    if (itemCount_ == 0 || isRemoved() || itemSize_.width <= 0) return;
    measure();
    scrolled();
}

void ListViewEx::setCurPos(int position) {
    if (itemCount_ == 0) return;
    scrollTo((std::clamp(position, 1, itemCount_) - 1) / perLine_ * along(itemSize_));
}

// Whatever is seen has its item; the others wait to be used again.
void ListViewEx::scrolled() {
    if (itemCount_ == 0 || itemSize_.width <= 0) return;
    const double extent = along(itemSize_), start = getScrollPosition();
    // With rows of 80, 3 per row, a panel of 200 and a scroll position of 100, the view runs from
    // position 4 to 12, cut to the item count. Pulled beyond the start, the negative row is
    // clamped to position 1.
    const int first = std::clamp(static_cast<int>(std::floor(start / extent)) * perLine_ + 1, 1, itemCount_);
    const int last =
        std::clamp(static_cast<int>(std::ceil((start + length()) / extent)) * perLine_, first, itemCount_);
    while (!items_.empty() && items_.begin()->first < first) recycle(items_.begin()->first);
    while (!items_.empty() && items_.rbegin()->first > last) recycle(items_.rbegin()->first);
    for (int position = first; position <= last; ++position) {
        if (!items_.count(position)) items_[position] = obtain(position);
        const int line = (position - 1) / perLine_, place = (position - 1) % perLine_;
        if (vertical_)
            items_[position].setPosition(place * itemSize_.width, line * extent);
        else
            items_[position].setPosition(line * extent, 0);
    }
}

ListItem ListViewEx::obtain(int position) {
    ListItem old;
    if (!scrapItems_.empty()) {
        old = std::move(scrapItems_.back());
        scrapItems_.pop_back();
    }
    ListItem item = getItem(container(), old, position);
    // getItem has made another item instead of reusing this one, which is now in neither
    // collection and would stay in the container.
    if (old && !(item == old)) old.remove();
    if (!isSwitch_ || !item.onTap) return item;
    // A reused item may still look chosen from its former position, so both states are set.
    item.select(position == curSelected_);
    taps_[position] = own(item.onTap([this, position] { choose(position); }));
    return item;
}

void ListViewEx::choose(int position) {
    const UIPtr self = shared_from_this(); // a listener may let go of the list
    if (position == curSelected_) return;
    // The chosen item may be out of view and have no item now; obtain gives it its look when it
    // returns.
    if (const auto old = items_.find(curSelected_); old != items_.end()) old->second.select(false);
    const ListItem item = items_[position]; // a listener may clear the list
    item.select(true);
    const int made = made_;
    evSelected(position, item);
    if (made_ == made)
        curSelected_ = position; // else the listener has made another list, which shows its own choice
}

void ListViewEx::clearItems() {
    ++made_;
    while (!items_.empty()) recycle(items_.begin()->first);
    // Recycling has just moved the seen items here, so this removes them all.
    for (const ListItem& item : std::exchange(scrapItems_, {})) item.remove();
    itemCount_ = curSelected_ = 0;
    if (!isRemoved()) catchScroll(0, 0);
}

void ListViewEx::onRemove() {
    clearItems();
    ScrollPanel::onRemove();
}
} // namespace gameui
