// Chips and gems for money, tickets for gems, and how far it is to the next level of VIP.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"

#include <memory>
#include <optional>
#include <string>

class GemPurchase;
class SparePage;
class Widget_rechargeTicketNew;

// openDialog("Dialog_recharge", {2}): opened on a tab, 1 chips, 2 gems, 3 tickets. While it is open it only turns to
// the tab. {2, 1} lights the first of the gems. No tab leads to 4, chips for gems with luck, 5, one ticket for gems,
// and 6, chips beside what paying brings.
class Dialog_recharge : public GameDialog {
  public:
    explicit Dialog_recharge(const Args& args);

  private:
    enum Tab { chips = 1, gems, tickets };

    void onShown() override;
    bool reopen(const Args& args) override;
    void select(int tab);
    void ask(Tab tab);
    void showGoods(Tab tab, const Value& goods);
    void buyTickets(int option);

    std::optional<publicFuncs::addSwitch> tabs_;
    std::shared_ptr<Widget_rechargeTicketNew> ticketCell_;
    std::shared_ptr<SparePage> sparePage_; // while it is open
    const std::shared_ptr<GemPurchase> purchase_;
    int lit_ = 0; // the place of the gems under a lamp
};
