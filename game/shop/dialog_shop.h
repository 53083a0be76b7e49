// The market: goods for master tickets, and voices for matches.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"

#include <memory>
#include <optional>

class GrandExchange;
class ShopOffers;
class Widget_shopTalkPack;

// Opened on a tab: 1 the exchange, 2 the voices. 3 and 4 are offers to which no tab leads yet.
class Dialog_shop : public GameDialog {
  public:
    explicit Dialog_shop(const Args& args);

  private:
    void onShown() override;
    void select(int tab);
    void showTalkPacks();
    // Goods of the player's own offers have their place among them.
    void buy(const Value& goods, int place = 0);
    void confirmed(const Value& goods, int place, bool withTicket);

    std::optional<publicFuncs::addSwitch> tabs_;
    std::shared_ptr<GrandExchange> exchange_;
    std::shared_ptr<ShopOffers> offers_;
    bool isBuying_ = false;
};

// The exchange as a page of its own.
class Dialog_grandShop : public GameDialog {
  public:
    Dialog_grandShop();

  private:
    void onShown() override;

    std::shared_ptr<GrandExchange> exchange_;
};
