// The campaign's map: scenes to go through, lives to spend, and the next stage to play.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/logic.h"

#include <memory>

class Logic_guideFamous;
class Scene_famousReady;

class Logic_famousReady : public Logic {
  public:
    // True when a champion was just beaten.
    void start(const Args& args) override;

  private:
    void open();
    void refresh();
    void showScene(int scene);
    void greet(int scene, int passed);
    void claimBox();
    void showBox(const Value& rewards, int scene);
    void showLives();
    void play();
    void enter(const std::string& module, const Args& args, int cost);
    void begin(int scene, int stage);
    void tooFewLives();
    void moreLives(const char* question);

    std::shared_ptr<Scene_famousReady> scene_;
    std::shared_ptr<Logic_guideFamous> guide_;
    ui::TouchLock lock_;
    Handle rest_;             // until the next life is back
    bool isStarting_ = false; // a stage
};
