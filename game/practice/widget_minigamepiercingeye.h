// Four balls look away; one of them has the number that is asked for.
#pragma once

#include "game/practice/minigame.h"

#include <vector>

namespace practice {
class Logic_piercingEyeBall;

class Widget_minigamePiercingEye : public Minigame {
  public:
    Widget_minigamePiercingEye(gameui::UIBase& father, const Value& game, Logic_gameCountDown& clock);

  private:
    void seen(size_t place);

    std::vector<std::shared_ptr<Logic_piercingEyeBall>> balls_;
    int target_ = 0, wrong_ = 0;
};
} // namespace practice
