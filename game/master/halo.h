// The rings in which a shot should end, or which a ball should leave.
#pragma once

#include "game/frame/action.h"

#include <functional>
#include <memory>

// Their middle. It beats whenever an arrow arrives.
class Action_centerPoint : public GameAction {
  public:
    explicit Action_centerPoint(gameui::UIBase& father) : GameAction("act_masterCenterPoint", father) {}

    void appear(std::function<void()> done) { playAction("masterCenterPoint_in", std::move(done)); }
    void disappear(std::function<void()> done) { playAction("masterCenterPoint_out", std::move(done)); }
    void pop() { playAction("masterCenterPoint_wait"); }
};

class Action_halo : public GameAction {
  public:
    using Done = std::function<void()>;
    enum class Colour { blue, yellow };

    // The father is the rings' middle: it moves with them.
    Action_halo(gameui::UIBase& father, Colour colour);

    // Around a point of the table, in table units; at scale 1 they reach 85 far.
    void appear(Point at, double scale, Done done = nullptr);
    void disappear(Done done = nullptr);
    void moveHalo(Point at, double scale, Done done = nullptr);

    // Rings count from the inside, from 1; with 0 nothing is to be seen, and it is done at once.
    void haloGlow(int ring, int times, Done done = nullptr);
    void oneHaloDisappear(int ring);

    const std::shared_ptr<Action_centerPoint> centerPointAction;

  private:
    gameui::UIBase& father_;
};
