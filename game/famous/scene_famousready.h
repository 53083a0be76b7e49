// The campaign: a landscape, who waits there, the next stages on the road, and the player's lives.
#pragma once

#include "framework/touch/tree.h"
#include "game/player/ready_scene.h"

#include <functional>
#include <memory>
#include <vector>

class BallRow;
class Logic_famousSceneChange;

class Scene_famousReady : public ReadyScene {
  public:
    Scene_famousReady();

    const std::shared_ptr<Logic_famousSceneChange> sceneLogic;
    const std::shared_ptr<BallRow> lives;

    Event<> evLevel; // a stage was tapped
    Event<> evBuyLife;

    // What is left of a scene in which so many stages are passed.
    void showStages(int passed, const Value& scene);
    // A box falls and opens, and is gone once its rewards were seen.
    void openTheBox(const Value& rewards, std::function<void()> done);

  private:
    ui::TouchLock lock_;
};
