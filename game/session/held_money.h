// Money that is booked, and still to be seen.
#pragma once

#include "game/frame/game_net.h"

#include <memory>

// Title bars keep the amounts that they show while somebody holds this: until the chest is open, or the reels
// stand. The player has the money all the same.
class HeldMoney : public GameNet {
  public:
    [[nodiscard]] std::shared_ptr<void> hold();
    bool isHeld() const { return !hold_.expired(); }

    Event<> evReleased;

  private:
    std::weak_ptr<void> hold_;
};
