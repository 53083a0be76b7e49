// VIP pages that no screen opens yet.
#pragma once

#include "game/frame/dialog.h"
#include "game/general/pattern.h"

class Action_vipBtn;

// All levels in a list, and how long the player still is a VIP.
class Dialog_vipDesc : public GameDialog {
  public:
    Dialog_vipDesc();

  private:
    void showList();
    void showTime();
    void leaveForGems();

    Pattern left_;
    std::shared_ptr<Action_vipBtn> coin_;
};

// A pack for VIPs.
class Widget_vipGift : public GameWidget {
  public:
    // `rewards` are records of drops; `basic` has `price` and `discountPrice`.
    Widget_vipGift(gameui::UIBase& father, const Value& rewards, const Value& basic);
    Event<> evBuy;
};
