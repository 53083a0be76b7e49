// A prize: on a day's card, and larger where it is won.
#pragma once

#include "game/frame/game_view.h"

#include <memory>
#include <string>

class Widget_itemTips;

namespace practice {
class Widget_signInReward : public GameWidget {
  public:
    // {id, isReward, info}: what a day offers. It says more while it is pressed.
    Widget_signInReward(gameui::UIBase& father, const Value& slot);
    // A record of Config_reward's.
    struct Won {
        const Value& record;
    };
    Widget_signInReward(gameui::UIBase& father, const Won& won);

    void clearTips();

  private:
    Widget_signInReward(gameui::UIBase& father, const Value& record, const std::string& amount);
    void showTips(const Value& record);

    gameui::UIPtr above_; // all other cards
    std::shared_ptr<Widget_itemTips> tips_;
};
} // namespace practice
