// "grandReady": the player chooses a place of the grand prix, and an opponent is looked for.
#pragma once

#include "game/frame/logic.h"

#include <memory>

class Matching;
class Scene_grandReady;

class Logic_grandReady : public Logic {
  public:
    // Whether it is the first lesson, which begins by itself; whether to play at once where the player was last.
    void start(const Args& args) override;

  private:
    void startMatch(int session);
    void found(const Value& record);

    std::shared_ptr<Scene_grandReady> scene_;
    std::shared_ptr<Matching> matching_;
    bool isGuide_ = false;
    int playedIn_ = 0; // the session that an opponent is looked for in
};
