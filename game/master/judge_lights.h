// Three lights that say after a stroke how close aim, power and spin were to the ideal shot.
#pragma once

#include "game/frame/action.h"
#include "game/frame/game_view.h"

#include <array>
#include <memory>
#include <string>

class Action_guideLight : public GameAction {
  public:
    // 1 aim, 2 power, 3 spin.
    Action_guideLight(gameui::UIBase& father, int index);

    void ready() { playAction("masterLight_ready"); }
    void lightOn(bool isRight);
    // One that was never on stays dark.
    void lightOff();

  private:
    const char* colour_ = nullptr;
};

class Widget_guideLightBg : public GameWidget {
  public:
    // They come up one after the other.
    explicit Widget_guideLightBg(gameui::UIBase& father);

    void judge(const std::array<bool, 3>& isRight);
    void resetGuideLight();

  private:
    std::array<std::shared_ptr<Action_guideLight>, 3> lightGroups_;
};
