// The balls that are missing are put into the triangle, against the clock.
#pragma once

#include "game/practice/minigame.h"

namespace practice {
class Widget_minigameBallFX;

class Widget_minigameDragBall : public Minigame {
  public:
    Widget_minigameDragBall(gameui::UIBase& father, const Value& game, Logic_gameCountDown& clock);

  private:
    using Piece = std::shared_ptr<Widget_minigameBallFX>;

    Piece newBall(const std::string& place, int ball, bool isPlaced);
    void offer(int place, int slot, int ball);
    bool isInTriangle(Point onScreen) const;
    void drop(Widget_minigameBallFX& piece, int slot, int ball);
    void landed();

    const Value& level_;
    const std::shared_ptr<GameAction> triangle_;
    int missing_ = 0, dropped_ = 0, landed_ = 0, stars_ = 1;
};
} // namespace practice
