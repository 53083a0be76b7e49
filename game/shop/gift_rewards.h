// What a purchase or a level brings, as small cells around the middle of a widget.
#pragma once

#include "game/frame/game_view.h"

#include <string>
#include <vector>

// One reward. `pictures` has `icon` and `iconBg`.
struct GiftCell {
    Value pictures;
    std::string count; // as it is shown
};
// The first drops of a list of {rewardId, num}. Records of drops know their amounts; of other things there are `num`.
std::vector<GiftCell> giftCells(const Value& rewards);
std::vector<GiftCell> giftCells(const std::vector<Value>& pictures, const std::vector<int>& counts);

class Widget_giftSingleReward : public GameWidget {
  public:
    Widget_giftSingleReward(gameui::UIBase& father, const GiftCell& cell);
};

// The same of a drop's record, with the plain number of what it gives.
class Widget_yearGiftSingleReward : public GameWidget {
  public:
    Widget_yearGiftSingleReward(gameui::UIBase& father, const Value& drop);
};

// In rows, the last one centred, too; the gaps lie between cells.
class GiftRewards : public GameObject {
  public:
    GiftRewards(gameui::UIBase& father, const std::vector<GiftCell>& cells, int inRow, double gapX,
                double gapY);
};
