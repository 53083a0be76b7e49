// Pages of the recharge dialog that no tab leads to, in the dialog's widgets for them.
#pragma once

#include "game/frame/game_object.h"
#include "game/frame/game_view.h"

#include <memory>

class GemPurchase;
class Widget_rechargeChip;

class SparePage : public GameObject {
  public:
    enum Page { luckyChips = 4, oneTicket, chipGoods }; // after the tabs

    SparePage(const gameui::Symbols& dialog, int page);

    Event<int> evTab; // the player wants that one

  private:
    void release() override;
    void showLuckyChips();
    void buyChips();
    void showOneTicket();
    void showChipGoods();

    const gameui::Symbols& dialog_;
    const std::shared_ptr<GemPurchase> purchase_;
    std::shared_ptr<Widget_rechargeChip> chipCell_;
};
