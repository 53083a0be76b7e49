// The master road's map: choose a city and a level, and play it.
#pragma once

#include "game/frame/logic.h"

#include <memory>

class Logic_guideMaster;
class Scene_masterReady;

class Logic_masterReady : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void open();
    void changeCity(int city, int level = 1);
    void chooseLevel(int level);
    void showReward();
    void showRing();
    void play();

    std::shared_ptr<Scene_masterReady> scene_;
    std::shared_ptr<Logic_guideMaster> guide_;
    int city_ = 1, level_ = 1;
};
