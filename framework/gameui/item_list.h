// Lists that screens fill at run time: one row or column of items, or lines of them.
#pragma once

#include "engine/core/value.h"
#include "framework/gameui/list_item.h"
#include "framework/gameui/scroll_panel.h"

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

namespace gameui {
// Items count from 1. What the layout puts into the panel itself lies still.
class ItemPanel : public ScrollPanel {
  public:
    using ScrollPanel::ScrollPanel;

    struct Item {
        ListItem object;
        Size size; // at the last refresh
    };

    // Shows these data and nothing else, from the start on: for each, `make(container, one)` makes the item, or
    // `make(container, one, place)`. `data` is anything to walk through, or a Value's list; a number stands for as
    // many items that need none, made by `make(container, place)`.
    template <class Data, class Make> void fill(const Data& data, const Make& make);
    // Removes every item. The panel goes on.
    void clear();
    const std::vector<Item>& getItems() const { return items_; }
    // None beyond the ends.
    const Item* find(int index) const;
    // The item stays alive; whoever made it removes it.
    void removeItemByIndex(int index);

    // Makes an item's end the end of what is seen: 0 shows the start, the count the end. Margins between
    // items are not counted.
    void setContainerPosition(int index);
    // The same items in new places: one has unfolded, or the panel has another size.
    virtual void refresh() = 0;

  protected:
    void onRemove() override;
    void resized() override;
    void measure();
    void enter(ListItem object, size_t at);

    std::vector<Item> items_;
    int filling_ = 0; // changes when the list is cleared: what fills it then ends
};

class ListViewPanel2 : public ItemPanel {
  public:
    using ItemPanel::ItemPanel;

    // As `fill`, one item a frame, for lists that are long. Filling the list again or clearing it ends that. `done` is
    // called once, on the frame after the last item, unless it was ended.
    template <class One, class Make>
    void fillSlowly(std::vector<One> data, Make make, std::function<void()> done = {});
    // Behind those that are there.
    void addItem(ListItem object);
    // Before the item at that index.
    void insertItem(ListItem object, int index);
    void removeObject(const ListItem& object);

    void refresh() override;
    void setItemMargin(double margin);
    // Across the list: 0 start, 1 centre, 2 end.
    void setAlignment(int type);
    // A list that is shorter than its panel gives way to the finger, too.
    void setAlwaysScroll(bool flag);

  protected:
    void createChilds(Tables& tables) override;

  private:
    void grow(ItemFactory factory, int count, std::function<void()> done);

    double margin_ = 0;
    int alignment_ = 0;
    bool alwaysScroll_ = false;
};

// Items of any size flow into lines across the panel, each as high as its highest item.
class WaterflowLayoutPanel : public ItemPanel {
  public:
    using ItemPanel::ItemPanel;

    void refresh() override;
    // The gaps between neighbours in a row, and between rows. Without a call there are none.
    void setRowAndLineWidth(double row = 10, double line = 10);
    // Where each line lies in the panel: 0 start, 1 centre, 2 end.
    void setAlignment(int type);

  protected:
    void createChilds(Tables& tables) override;

  private:
    double rowGap_ = 0, lineGap_ = 0;
    int alignment_ = 0;
};

// Makers need not take the place.
template <class Make, class One>
ListItem makeItem(const Make& make, UIBase& container, const One& one, int place) {
    if constexpr (std::is_invocable_v<const Make&, UIBase&, const One&, int>)
        return make(container, one, place);
    else
        return make(container, one);
}

template <class Data, class Make> void ItemPanel::fill(const Data& data, const Make& make) {
    if constexpr (std::is_same_v<Data, Value>) {
        const Value held = data; // as long as it is walked through
        if (const Table* table = held.table()) return fill(table->list(), make);
        clear();
    } else {
        clear();
        int place = 0;
        if constexpr (std::is_integral_v<Data>)
            while (place < data) ++place, enter(make(container(), place), items_.size());
        else
            for (const auto& one : data)
                ++place, enter(makeItem(make, container(), one, place), items_.size());
        refresh();
    }
}

template <class One, class Make>
void ListViewPanel2::fillSlowly(std::vector<One> data, Make make, std::function<void()> done) {
    clear();
    const int count = static_cast<int>(data.size());
    grow(
        [data = std::move(data), make = std::move(make)](UIBase& in, int place) {
            return makeItem(make, in, data[static_cast<size_t>(place) - 1], place);
        },
        count, std::move(done));
}
} // namespace gameui
