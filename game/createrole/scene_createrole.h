// A new player gives the role a name, or takes the first cue.
#pragma once

#include "engine/core/value.h"
#include "engine/host/textview.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <string>

class Scene_createrole : public GameScene {
  public:
    Scene_createrole();

    // The host comes in and asks; calls back when he has.
    void showNaming(std::function<void()> asked);
    // What is wrong with the name; an empty text takes the last one away.
    void setTipsInfo(const std::string& text);

    Event<std::string> evEnsureNickname;

    // The cue of that record instead.
    void showCue(const Value& cue);
    Event<> evEnter; // the player takes it

  private:
    void release() override;
    void proposeName();

    std::shared_ptr<GameAction> action_;
    TextViewPtr field_;
};
