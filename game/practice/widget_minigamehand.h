// Two of four hands guide a cue well.
#pragma once

#include "game/practice/minigame.h"

namespace practice {
class Widget_minigameHand : public Minigame {
  public:
    Widget_minigameHand(gameui::UIBase& father, const Value& game, Logic_gameCountDown& clock);

  private:
    void choose(int hand);
    void showAll();

    const Value& level_;
    int chosen_ = 0, correct_ = 0;
};
} // namespace practice
