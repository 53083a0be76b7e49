// The market: goods for master tickets, and voices for matches.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"

#include <memory>
#include <optional>

class GrandExchange;
class Widget_shopTalkPack;

// Opened on a tab: 1 the exchange, 2 the voices.
class Dialog_shop : public GameDialog {
  public:
    explicit Dialog_shop(const Args& args);

  private:
    void onShown() override;
    void select(int tab);
    void showTalkPacks();
    void buy(const Value& pack);
    // Both ways: `pay` sends the request.
    void confirm(const std::shared_ptr<class Dialog_frameIcon>& box, const Value& pack, bool withTicket);

    std::optional<publicFuncs::addSwitch> tabs_;
    std::shared_ptr<GrandExchange> exchange_;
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
