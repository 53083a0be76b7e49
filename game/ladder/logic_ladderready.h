// "ladderReady": the ladder's lobby.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/logic.h"

#include <memory>

class Matching;
class Scene_ladderReady;
class Value;

class Logic_ladderReady : public Logic {
  public:
    void start(const Args& args) override;

  private:
    // What a visit begins with, one after the other. It waits for the next visit when a match is looked for.
    void greet();
    void giveCue();
    void endSeason();
    void showPlace();

    void startMatch();
    void found(const Value& record);

    std::shared_ptr<Scene_ladderReady> scene_;
    std::shared_ptr<Matching> matching_;
    ui::TouchLock lock_;
};
