// The first shot: a new player learns to aim and to strike, and pots a ball.
#pragma once

#include "game/frame/logic.h"
#include "pool/physics.h"

#include <memory>

class Dialog_guideHitBall;
class Logic_poolGeneral;
class Scene_game;

class Logic_guideHitBall : public Logic {
  public:
    void start(const Args&) override;

  private:
    enum class Step {
        shown,  // the hand swings, and the aim with it
        aiming, // the player does
        found,  // the aim has met the ball
        pulling // the power bar is out
    };

    void clearTable();
    void teachAim();
    void teachPower();
    void finish(int tries = 3);

    std::shared_ptr<Scene_game> scene_;
    std::shared_ptr<Dialog_guideHitBall> overlay_;
    std::shared_ptr<Logic_poolGeneral> table_;
    pool::Hit ideal_;
    Step step_ = Step::shown;
    int target_ = -1; // the ball that the aim meets
};
