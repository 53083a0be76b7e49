// "guideMasterReady": the way to the coach's four shots.
#pragma once

#include "game/frame/game_view.h"
#include "game/frame/logic.h"

#include <memory>

// Declares the room before the guided shots: the scene turns its start button into evStart, and
// the logic owns the scene with its animations and takes the player on to the match.
class Action_guideGeneral;
class GameAction;
class Logic_generalTitle;

class Scene_guideMasterReady : public GameScene {
  public:
    Scene_guideMasterReady();

    const std::shared_ptr<Logic_generalTitle> titleLogic;
    Event<> evStart;
};

class Logic_guideMasterReady : public Logic {
  public:
    void start(const Args&) override;

  private:
    std::shared_ptr<Scene_guideMasterReady> scene_;
    std::shared_ptr<GameAction> master_;
    std::shared_ptr<Action_guideGeneral> guideTips_;
};
