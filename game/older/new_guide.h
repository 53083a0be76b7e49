// After the first lessons on the master road: on with the master, or through a gate of light to the club.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>

class Widget_masterNewGuide : public GameWidget {
  public:
    Widget_masterNewGuide(gameui::UIBase& father, std::function<void()> master);

  private:
    std::shared_ptr<GameAction> entry_, gate_;
};
