// The cue ball in the player's hand: a finger carries it to where the shot begins.
#pragma once

#include "engine/core/removable.h"
#include "engine/view/geometry.h"
#include "framework/touch/touch_event.h"
#include "pool/physics.h"

#include <functional>

class Logic_gameBall;

// The sprite follows the finger, held clear of it so that it is seen; what the physics accepts last is where the
// ball lies in the end. Ending it, at any moment, puts the ball there.
class BallInHand : public Removable {
  public:
    struct Rules {
        bool isBehindLine = false; // only there
        // Told of a spot ten times a second while the ball moves, and at last where it lies.
        std::function<void(pool::Spot)> moved{};
    };
    BallInHand(pool::Physics& physics, Logic_gameBall& ball, Rules rules);

    Event<> evTaken, evLaid;

  protected:
    void onRemove() override;

  private:
    void down(ui::TouchEvent& touch);
    void follow(ui::TouchEvent& touch);
    void lay();

    pool::Physics& physics_;
    Logic_gameBall& ball_;
    const Rules rules_;
    pool::Spot legal_, told_;
    double toldAt_ = 0;
    bool isHeld_ = false;
};
