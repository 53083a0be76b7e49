// The hand that shows how: it swings over the table, pulls the power bar, or taps.
#pragma once

#include "game/frame/action.h"

class Action_guideFinger : public GameAction {
  public:
    explicit Action_guideFinger(gameui::UIBase& father);

    // Where its tip is, in whole pixels of the view, on each frame of a way: a control that hears it follows as it
    // follows a finger.
    Event<Point> evAim;

    void startMove() { run("act_guideFinger"); }             // over the table
    void startMoveFromUp() { run("act_guideFinger_slide"); } // down the power bar
    void tapAllTheTime() { repeatAction("act_guideFinger_tap"); }
    void showTapFingerOnce(gameui::ClipEnd ended = {}) {
        playAction("act_guideFinger_tap", std::move(ended));
    }
    void stopMove();

  private:
    void run(const char* clip);

    bool isMoving_ = false;
};
