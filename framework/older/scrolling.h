// A view that scrolls beside a bar with a thumb, and a grid of items that can be chosen.
#pragma once

#include "framework/gameui/scroll_panel.h"
#include "framework/gameui/widget.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <optional>
#include <set>
#include <vector>

class Scale9Sprite;

namespace older {
// Its record gives `value`, `length`, `containerLength`, `vertical`, the pictures `texFrame` and `texContainer` with the
// lines that cut them in nine (`insetFrame`, `insetContainer`: left, top, right, bottom), and `maxWidth` or `maxHeight`,
// to which it grows under the finger. Without pictures it is drawn plainly. It can be seized within `touchWidth` and
// `touchHeight`; without them, as wide as it grows.
class ScrollBar : public gameui::UIBase {
  public:
    using UIBase::UIBase;

    void setValue(double value = 0);
    void setLength(double length = 1);
    void setContainerLength(double length = 0.5); // of what is seen
    void setContainerRatio(double ratio = 0.1);   // the same as a share of the whole
    double getValue() const { return value_; }
    double getLength() const { return length_; }
    double getContainerRatio() const { return seen() / length_; }
    double getMaxWidth() const { return data().own["maxWidth"].number(getSize().width); }

    Event<double> evValueChanged; // by the finger

  protected:
    void toNode(gameui::Tables& tables) override;

  private:
    double seen() const { return ratio_ > 0 ? ratio_ * length_ : containerLength_; }
    double track() const;
    void swell(bool isDragged);
    void drag(Point at);
    void redraw();

    bool isVertical_ = true, isDragged_ = false;
    double value_ = 0, length_ = 1, containerLength_ = 0.5, ratio_ = 0;
    NodePtr origin_, frame_, thumb_;
};

// What is put into its container scrolls up and down, once setScroll was called.
class ScrollView : public gameui::ScrollPanel {
  public:
    using ScrollPanel::ScrollPanel;

    void setContentSize(std::optional<double> width, std::optional<double> height);
    void setScrollBar(std::shared_ptr<ScrollBar> bar);
    void setScroll();
    // Cuts drawing and touches at this part of the view's own frame: without numbers at the view, with room for half of
    // a swollen bar.
    void setScissor(std::optional<double> x = {}, std::optional<double> y = {},
                    std::optional<double> width = {}, std::optional<double> height = {});
    // Changes any setting of the scroll gesture, from the next setScroll on.
    void setCustomizedArgs(std::function<void(ui::Scrolling&)> change) { customized_ = std::move(change); }
    double getVal() const { return getScrollPosition(); }
    double getLength() const { return std::max(0.0, content_.height - getSize().height); }

  protected:
    void scrolled() override;
    void customize(ui::Scrolling& how) const override;

  private:
    Size content_;
    std::function<void(ui::Scrolling&)> customized_;
    std::shared_ptr<ScrollBar> bar_;
};

// Rows of items, of which one or several can be chosen: buttons by taps, switches by being on.
class ListView : public gameui::UIBase {
  public:
    struct Item {
        gameui::UIPtr widget;
        int row, line;
    };
    using ItemPtr = std::shared_ptr<Item>;
    using Factory = std::function<gameui::UIPtr(ListView& list, int index, int row, int line)>;
    using Filter = std::function<bool(const Item&)>;

    using UIBase::UIBase;

    // Places without an item of their own come first: they have the indices 0 and below.
    void createList(int count, int line, int row, int reserve, const Factory& factory);
    // Each in the middle of its cell.
    void setItemPosition(double width, double height);
    void removeItems();
    const std::vector<ItemPtr>& listItems() const { return items_; }

    void setSingleChoose(const Filter& filter = {});
    void setMultiChoose(const Filter& filter = {}, size_t limit = std::numeric_limits<size_t>::max());
    void catchItemHold(const Filter& filter = {});
    void lockAllUnSelected();
    void unlockAllUnSelected();
    void confirmMultiChoose() { evConfirmChoose({choosed_.begin(), choosed_.end()}); }
    void clearChoose();

    Event<const ItemPtr&> evItemClicked, evItemHolded, evItemSelected, evClearSelected;
    Event<const std::vector<ItemPtr>&> evConfirmChoose;
    Event<> evAllCleared;

  private:
    template <class F> void each(const Filter& filter, F f);
    void choose(const ItemPtr& item, bool isChosen, size_t limit);

    int line_ = 1, row_ = 1;
    std::vector<ItemPtr> items_;
    std::set<ItemPtr> choosed_, autoDisabled_;
};
} // namespace older
