// What leads a new player through the first shot: a hand, a line on the cloth, two lessons.
#pragma once

#include "game/frame/game_view.h"

#include <memory>

class Action_guideFinger;
class FrameAction;

// Lies over the match and takes no touches.
class Dialog_guideHitBall : public GameView {
  public:
    Dialog_guideHitBall();

    const std::shared_ptr<Action_guideFinger> fingerAction; // swings over the table

    void showLineTips();
    void removeLineTips();
    // 1: how to aim, 2: how to strike, 0: nothing.
    void changeGuideStep(int lesson);
    // One headline at a time, from 1; another number shows none.
    void titleTipsShow(int tip = 1);

  private:
    std::shared_ptr<FrameAction> line_;
};
