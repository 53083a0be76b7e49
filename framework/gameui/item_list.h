// Lists that screens fill at run time: one row or column of items, or lines of them.
#pragma once

#include "framework/gameui/list_item.h"
#include "framework/gameui/scroll_panel.h"

#include <functional>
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

    std::vector<Item> items_;
    int filling_ = 0; // changes when the list is cleared: what fills it then ends
};

class ListViewPanel2 : public ItemPanel {
  public:
    using ItemPanel::ItemPanel;

    void createList(const ItemFactory& factory, int count);
    // One item a frame; calls back on the frame after the last. Clearing the list ends it without a call.
    void createListAsync(ItemFactory factory, int count, std::function<void()> callback = nullptr);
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
    void enter(ListItem object, size_t at);

    double margin_ = 0;
    int alignment_ = 0;
    bool alwaysScroll_ = false;
};

// Items of any size flow into lines across the panel, each as high as its highest item.
class WaterflowLayoutPanel : public ItemPanel {
  public:
    using ItemPanel::ItemPanel;

    // Lays nothing out yet.
    void addItem(const ItemFactory& factory, int count);
    // The gaps between columns and between rows.
    void setRowAndLineWidth(double row = 10, double line = 10);
    // Lines lie at the start (0), in the middle (1) or at the end (2) of the panel's width.
    void createList(int alignType = 0);
    void refresh() override;

  protected:
    void createChilds(Tables& tables) override;

  private:
    double row_ = 0, line_ = 0;
    int alignType_ = 0;
};
} // namespace gameui
