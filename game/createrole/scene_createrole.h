// A new player gives the role a name.
#pragma once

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

  private:
    void release() override;
    void proposeName();

    std::shared_ptr<GameAction> action_;
    TextViewPtr field_;
};
