// Cards and rows that no tab of the shop leads to, of goods that it sells in other ways now.
#pragma once

#include "framework/touch/tree.h"
#include "game/general/pattern.h"
#include "game/shop/recharge_cells.h"

#include <vector>

// The same card for chips alone: a mark stands on those that the house recommends.
class Widget_rechargeChipNew : public Widget_rechargeDiamond {
  public:
    Widget_rechargeChipNew(gameui::UIBase& father, const Value& goods);
    Event<const Value&> evRechargeChip;
};

// Always the same number of tickets for gems.
class Widget_rechargeTicket : public GameWidget {
  public:
    Widget_rechargeTicket(gameui::UIBase& father, const Value& goods);

    Event<const Value&> evBuyTicket; // the goods' `basicData`

    // How often they were bought today.
    void setBuyAndGetInfo(int times);
    // A ticket is torn off.
    void showTicket(std::function<void()> done) { roll_->showTicket(std::move(done)); }

  private:
    const Value goods_;
    Pattern sum_;
    const std::shared_ptr<Action_buyTicket> roll_;
};

// What paying brings on top, and the way there.
class Widget_rechargePrivilege : public GameWidget {
  public:
    explicit Widget_rechargePrivilege(gameui::UIBase& father);
    Event<int> evRecharge; // the tab
};

// By how much chips are multiplied: all badges in turn, then the one that counts.
class Action_chipCri : public GameAction {
  public:
    explicit Action_chipCri(gameui::UIBase& father);
    void randomCri(int times, std::function<void()> done);

  private:
    void showBadge(int times);
    void roll(size_t badge, int times, const std::function<void()>& done);
};

// Chips for gems, up to sixteen times as many.
class Widget_rechargeChip : public GameWidget {
  public:
    Widget_rechargeChip(gameui::UIBase& father, const Value& goods);

    Event<const Value&> evBuyChip; // the goods' `basicData`

    // They have come, so many times: the badges roll, and chips fall.
    void buyChipsAction(int times, std::function<void()> done);
    // How often they were bought today.
    void setCostAndGetInfo(int count);
    // What the last purchase brought; 0 when there was none.
    void setHistoryBuyInfo(int times);

  private:
    const int gems_, chips_;
    Pattern sum_;
    const std::shared_ptr<Action_chipCri> badges_;
};

// A right of a VIP. A touch lets what it means slide out below it, and what lies below gives way; one is
// open at a time.
class Widget_rechargeVip : public GameWidget {
  public:
    using List = std::vector<std::shared_ptr<Widget_rechargeVip>>;

    // `all` are the rows of the list, from 1, which keeps them; this one will be there by the first touch.
    Widget_rechargeVip(gameui::UIBase& father, int place, const Value& right, const List& all);

    Size getSize() const;  // with the text, while it is open
    Event<double> evGrown; // the list, by so much

  private:
    void open();
    void close(std::function<void()> done);
    void setOpen(bool isOpen);
    // What lies below goes down or up with the text.
    void slide(bool isDown, std::function<void()> done);
    void move(gameui::UIBase& widget, double way, std::function<void()> done = {});

    const size_t place_;
    const List& all_;
    bool isOpen_ = false;
    ui::TouchLock lock_;
};
