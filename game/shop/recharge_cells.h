// What is sold for money, as cards of a page. They say what the player wants; the page buys it.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

// The lamp over one card of many.
class Action_barFX : public GameAction {
  public:
    explicit Action_barFX(gameui::UIBase& father) : GameAction("act_barFX", father) { hide(); }
    void fxShow() { repeatAction("act_barFX"); }
    void stopAll() {
        finish();
        hide();
    }
};

// A ticket is torn off its roll.
class Action_buyTicket : public GameAction {
  public:
    explicit Action_buyTicket(gameui::UIBase& father) : GameAction("act_rechargeTicket", father) { hide(); }
    void showTicket(std::function<void()> done) {
        playAction("act_rechargeTicket_open", [this, done = std::move(done)] {
            hide();
            done();
        });
    }
};

// Chips or gems for money.
class Widget_rechargeDiamond : public GameWidget {
  public:
    Widget_rechargeDiamond(gameui::UIBase& father, const Value& goods, int place = 0);

    Event<const Value&> evRechargeGem;

    // Lights the card when that is its place.
    void playFX(int place);
    void stopFX();

  private:
    const int place_;
    const std::shared_ptr<Action_barFX> lamp_;
    bool isLit_ = false;
};
