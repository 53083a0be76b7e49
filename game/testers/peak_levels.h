// The peak challenge's map, "peakLevels": a run begins at any of its levels.
#pragma once

#include "game/frame/logic.h"
#include "game/player/ready_scene.h"

class Scene_peakLevels : public ReadyScene {
  public:
    Scene_peakLevels();

    // Scrolls there.
    void setLevelPosition(int level);
};

class Logic_peakLevels : public Logic {
  public:
    void start(const Args& args) override; // the level to show, from 1
};
