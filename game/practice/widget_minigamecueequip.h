// Six parts of a cue are put on their names, against the clock.
#pragma once

#include "game/practice/minigame.h"

#include <vector>

namespace practice {
class Widget_minigameBallFX;
class Widget_minigameCueEquipChoose;

class Widget_minigameCueEquip : public Minigame {
  public:
    Widget_minigameCueEquip(gameui::UIBase& father, const Value& game, Logic_gameCountDown& clock);

  private:
    void offer(int part);
    void drop(Widget_minigameBallFX& piece, int part, Point at);
    void fitted();

    const Value& level_;
    std::vector<std::shared_ptr<Widget_minigameCueEquipChoose>> slots_;
    int fitted_ = 0;
};
} // namespace practice
