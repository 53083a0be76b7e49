// Offers that no screen opens yet.
#pragma once

#include "game/frame/action.h"
#include "game/frame/dialog.h"

#include <string>

// For who has lost much: as many chips again, and more. Opened with what was lost, and what there was of it.
class Dialog_returnGift : public GameDialog {
  public:
    explicit Dialog_returnGift(const Args& args);
};
// The pack for such a loss; empty for less than half of what there was.
std::string returnPack(double lost, double total);

// Light over a button that leads to the first payment.
class Action_firstPayFX : public GameAction {
  public:
    explicit Action_firstPayFX(gameui::UIBase& father) : GameAction("act_firstPay_btn", father) { hide(); }
    void repeatFirstPayFX() { repeatAction("act_firstPay_btn_stay"); }
};

// What the first payment brings, and the way to the gems.
class Dialog_firstPay : public GameDialog {
  public:
    Dialog_firstPay();
};
