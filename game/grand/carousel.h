// A row of cards under a lamp: one is in its light, its neighbours stand back. For the sessions of all contests.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_object.h"

#include <memory>
#include <vector>

class GameView;
namespace gameui {
class UIBase;
}

// Fingers on `strip` move `row`, in which the cards stand; their places count from 1.
class SessionCarousel : public GameObject {
  public:
    SessionCarousel(gameui::UIBase& strip, gameui::UIBase& row, std::vector<std::shared_ptr<GameView>> cards,
                    double width, int current);

    int current() const { return current_; }
    // Another card is nearest to the light; first the one that it was before.
    Event<int, int> evPin;
    // How far the row has gone: 0 at the first card, 1 at the last.
    Event<double> evMoved;

  private:
    void release() override { lock_.cancel(); }
    void place(double value);
    void pinned(int card);

    gameui::UIBase& row_;
    const std::vector<std::shared_ptr<GameView>> cards_;
    const double width_;
    double value_ = 0;
    int current_;
    ui::TouchLock lock_; // while it moves
};
