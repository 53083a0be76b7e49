// What moves on the slot machine.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

// A window in which a ball falls.
class Widget_slotBall : public GameWidget {
  public:
    explicit Widget_slotBall(gameui::UIBase& father);

    // Some balls pass, then that one lands.
    void setNum(int ball, std::function<void()> landed);

  private:
    void fall(int left, int ball, const std::function<void()>& landed);
    void show(int ball);

    const std::shared_ptr<GameAction> action_;
};

// The lever.
class Widget_slotSlider : public GameWidget {
  public:
    explicit Widget_slotSlider(gameui::UIBase& father);

    Event<> evStart; // it was pulled down
    void sliderStart() { action_->playAction("act_slot_press"); }

  private:
    const std::shared_ptr<GameAction> action_;
    double pressedAt_ = 0;
};

// By how much the stake has grown. It goes by itself.
class Widget_slotAct : public GameWidget {
  public:
    Widget_slotAct(gameui::UIBase& father, int multiple);
};

// The chips that were won; then it goes, and calls back.
class Widget_slotNum : public GameWidget {
  public:
    Widget_slotNum(gameui::UIBase& father, double chips, std::function<void()> gone);
};
