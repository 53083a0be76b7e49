// Small helps for screens.
#pragma once

#include "engine/core/removable.h"
#include "framework/gameui/switch.h"

#include <functional>
#include <vector>

namespace publicFuncs {
// Check boxes of which one is on:
//     tabs_.emplace(std::vector{&get<Switch>("ckb_mail"), &get<Switch>("ckb_notice")});
//     on(tabs_->evSelected, [this](int place) { open(place); });
//     tabs_->select(1);
// Places count from 1; 0 is none of them.
class addSwitch : public Removable {
  public:
    explicit addSwitch(std::vector<gameui::Switch*> boxes);

    int selected() const { return selected_; }
    void select(int place);   // with the events below
    void setState(int place); // without them

    // A new one was chosen, by a finger or by `select`; before it, which one is left. A tap on the chosen one
    // chooses it again.
    Event<int> evSelected, evClearSelected;

  private:
    void show();

    std::vector<gameui::Switch*> boxes_;
    int selected_ = 0;
    bool isSetting_ = false;
};

// Places things in rows around x = 0, downwards from y = 0; a last row that isn't full is centred. The result
// gives the middle of the one at a place from 1, for cells of that size.
std::function<Point(int place, double width, double height)> itemPosFactory(int count = 1, int inRow = 3);

// The midnights around a moment, by this phone's clock; all in seconds since 1970.
double getCurDayStartSecs(double time);
double getCurDayEndSecs(double time);
} // namespace publicFuncs
