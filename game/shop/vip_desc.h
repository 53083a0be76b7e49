// VIP pages that no screen opens yet.
#pragma once

#include "game/frame/dialog.h"
#include "game/general/pattern.h"
#include "game/shop/spare_cells.h"

class Action_vipBtn;

// All levels in a list, and how long the player still is a VIP. Opened with 1 each says more when it is touched; with 2
// there is a pack for VIPs in their place.
class Dialog_vipDesc : public GameDialog {
  public:
    explicit Dialog_vipDesc(const Args& args);

  private:
    void showList();
    void showRights();
    void showPack();
    void showTime();
    void leaveForGems();

    Pattern left_;
    Widget_rechargeVip::List rights_;
    std::shared_ptr<Action_vipBtn> coin_;
};

// A pack for VIPs.
class Widget_vipGift : public GameWidget {
  public:
    // `rewards` are records of drops; `basic` has `price` and `discountPrice`.
    Widget_vipGift(gameui::UIBase& father, const Value& rewards, const Value& basic);
    Event<> evBuy;
};
