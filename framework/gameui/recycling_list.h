// A list of any length that keeps only the items that are seen.
#pragma once

#include "framework/gameui/list_item.h"
#include "framework/gameui/scroll_panel.h"

#include <functional>
#include <map>
#include <vector>

namespace gameui {
// All items have the size of the first. A vertical list flows them into rows of as many as fit its width, a
// horizontal one lays them side by side. Positions count from 1.
class ListViewEx : public ScrollPanel {
  public:
    using ScrollPanel::ScrollPanel;

    // Shows the data of a position: in `convertItem`, an item that is no longer seen, when there is one, or
    // in a new one made in `father`. It returns the item that it has used.
    std::function<ListItem(UIBase& father, const ListItem& convertItem, int position)> getItem;

    struct How {
        int curPos = 1;        // shown first
        bool isSwitch = false; // one item can be chosen
        bool horizontal = false;
    };
    void createList(int count, const How& how);
    void createList(int count) { createList(count, How()); }
    // The data have changed while the list is seen: what is there stays where the finger finds it. `placeOf` tells the
    // place that an item's data have now, 0 when they are gone. Not for lists to choose from.
    void refill(int count, const std::function<int(const ListItem&)>& placeOf);
    // Removes all items and forgets what was chosen.
    void clearItems();

    // Told before getSelected changes.
    Event<int, const ListItem&> evSelected;
    int getSelected() const { return curSelected_; } // 0: none

    // Its row, or its column, comes first, as far as the list goes.
    void setCurPos(int position);
    // The items that are there now, by their positions.
    const std::map<int, ListItem>& items() const { return items_; }

  protected:
    void createChilds(Tables& tables) override;
    void onRemove() override;
    void resized() override;
    void scrolled() override;

  private:
    void recycle(int position);
    void scrap(ListItem item);
    void measure();
    ListItem obtain(int position);
    void choose(int position);

    std::map<int, ListItem> items_;
    std::vector<ListItem> scrapItems_;
    std::map<int, Handle> taps_;
    Size itemSize_;
    int itemCount_ = 0, perLine_ = 1, curSelected_ = 0;
    int made_ = 0; // how often it was made or cleared
    bool isSwitch_ = false;
};
} // namespace gameui
