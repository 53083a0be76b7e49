// Tickets off the roll, for gems.
#pragma once

#include "game/frame/game_view.h"
#include "game/general/pattern.h"
#include "game/rules/recharge.h"

#include <memory>

class Action_buyTicket;
class TestCircleList;

class Widget_rechargeTicketNew : public GameWidget {
  public:
    explicit Widget_rechargeTicketNew(gameui::UIBase& father);

    // So many are wanted: the place of that number, from 1.
    Event<int> evBuyTicket;

    // How often tickets were bought today.
    void setRightInfo(int times);
    // A ticket is torn off.
    void showTicket(std::function<void()> done);

  private:
    void build();
    void step(int by);
    void showOption();

    const RechargeRecord& goods_;
    Pattern sum_;
    std::shared_ptr<TestCircleList> numbers_;
    std::shared_ptr<Action_buyTicket> roll_;
    int curIndex_ = 1;
    int times_ = 0;
};
