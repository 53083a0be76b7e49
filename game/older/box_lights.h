// What shines around the older campaign's box of treasure.
#pragma once

#include "game/frame/action.h"

#include <array>
#include <functional>
#include <memory>

class WheelProgress;

// A ring that tells how far it is to the box's next level.
class Action_famousBoxBar : public GameAction {
  public:
    explicit Action_famousBoxBar(gameui::UIBase& father);

    void setScore(double part = 0.5);
    void wait(gameui::ClipEnd ended = {}) { playAction("act_treasureBar_wait", std::move(ended)); }
    void light() { repeatAction("act_treasureBar_light"); } // the box can be opened
    void disappear(gameui::ClipEnd ended) { playAction("act_treasureBar_disappear", std::move(ended)); }

  private:
    std::array<std::shared_ptr<WheelProgress>, 2> rings_; // the second is the first one's light
};

// The spark of a light, which flies down into the box.
class Action_famousBoxLightFX : public GameAction {
  public:
    // Levels 1 to 3: from the left, above the box, and from the right.
    Action_famousBoxLightFX(gameui::UIBase& father, int level);

    void move(std::function<void()> arrived);
    void disappear(gameui::ClipEnd ended) { playAction("act_box_lightfx_disappear", std::move(ended)); }

  private:
    const int level_;
    Handle flight_;
};

// One of the three lights that the chapters of a city light.
class Action_famousBoxLight : public GameAction {
  public:
    Action_famousBoxLight(gameui::UIBase& father, int level);

    // Each calls back in any case, at once when there is nothing to change.
    void appear(std::function<void()> done);
    void disappear(std::function<void()> done);

    const std::shared_ptr<Action_famousBoxLightFX> fxAction;

  private:
    bool isShown_ = false;
};
