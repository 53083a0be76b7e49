// The loading screen: a percentage, a bar, a ball that rolls along, and tips that change.
#pragma once

#include "game/frame/game_view.h"

class Scene_loading : public GameScene {
  public:
    Scene_loading();

    // From 0 to 1.
    void setProgress(double fraction);
};
