// The month card: what every day brings, what it costs, and how long it still lasts.
#pragma once

#include "game/frame/dialog.h"
#include "game/general/pattern.h"

class Dialog_giftCard : public GameDialog {
  public:
    Dialog_giftCard();

  private:
    void ask();
    void follow();
    void showTime(int seconds);
    void showToday();
    void claim();

    Pattern left_;
    Handle ticks_;
    bool isClaiming_ = false;
};
