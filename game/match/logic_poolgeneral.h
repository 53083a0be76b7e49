// The table of one player: no server, and the mode judges each shot.
#pragma once

#include "game/match/logic_pool.h"
#include "game/match/logic_praise.h"

#include <functional>
#include <string>

class Logic_poolGeneral : public Logic_pool {
  public:
    Logic_poolGeneral(Scene_game& scene, const TableState& map, const std::string& gameType = "");

    Event<int> evLimitForce; // a pull that was too weak, or called off (0)
    Event<> evTouchBar;      // the power bar was touched
    Event<> evSpinOver;      // a spin was chosen

    void startGame() { canHitState(); }
    void aimHelpFunc(int ball) { aimAt(ball); }
    // The cue ball glides to the place where it starts, out of a pocket, too, or as near to it as the others let it.
    void bringCueBall(std::function<void()> done);
    // Pulls up to this number of the power scale, 0 to 99, don't shoot.
    void setForceLimit(int number);

    // What is played when the player lets go; a lesson has its own. None: what the controls show.
    std::function<pool::Hit(const pool::Hit&)> strokeOf;

  protected:
    void onSpin(Moment moment) override;
    void onPull(Moment moment) override;
    bool isStroke(int force) override;
    void strikeOwn() override;

  private:
    int limitForce_ = 0;
};
