// Balls that fall: slow ones slide in, quicker ones circle the pocket, hard ones strike its back and come half out
// again.
#pragma once

#include "engine/view/geometry.h"
#include "game/frame/game_object.h"
#include "pool/physics.h"

#include <memory>
#include <vector>

class Logic_gameBall;
namespace gameui {
class UIBase;
}

class Logic_gameInBag : public GameObject {
  public:
    // The balls are drawn in that widget, and turn on as the physics has them.
    Logic_gameInBag(const Agent& agent, gameui::UIBase& father, const pool::Physics& physics);

    // From where it fell, in the skin that it wore; the speed is that of the physics.
    void inBagAnimation(const Logic_gameBall& ball, int pocket, int speed);

  private:
    // A stretch of the way, in table units: straight, or around `to`.
    struct Stretch {
        double duration;
        Point from, to;
        double size, shrinks; // at its start, and by how much until its end
        double light, dims;
        double swirl = 0; // radians a second
    };
    struct Fall {
        std::shared_ptr<Logic_gameBall> ball;
        std::vector<Stretch> way;
        double time = 0;
        bool isMirrored = false;
    };
    static std::vector<Stretch> wayOf(Point from, int pocket, double speed);
    void show(Fall& fall, double delta);

    gameui::UIBase& father_;
    const pool::Physics& physics_;
    std::vector<Fall> falling_;
};
