// What a chest may hold today, one thing after another.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <memory>
#include <vector>

class Widget_chestBoxReward : public GameWidget {
  public:
    // A chest from 1 to 3, and the day of the week.
    Widget_chestBoxReward(gameui::UIBase& father, int chest, int weekday);

    // Of another day: from the next change on.
    void setInfo(int weekday);

  private:
    void change();
    void next();

    const int chest_;
    const std::shared_ptr<GameAction> action_;
    Value things_;
    std::vector<double> weights_;
    size_t shown_ = 0; // from 1; 0: none
};
