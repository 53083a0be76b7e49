// Stages: the layers of the screen, drawn one over the other.
#pragma once

#include "engine/view/node.h"

#include <string>

class Display;

// The root of a tree of nodes. Its world has the design's size, the origin at the top left.
class Stage2D : public DisplayNode {
  public:
    Stage2D* stage() override { return this; }

    std::string name; // for debugging

    // Touches reach the stage while nobody locks it; locks nest. The touch tree listens to evLocked.
    void lock();
    void unlock();
    int lockFlag() const { return lockFlag_; }
    Event<bool> evLocked; // dispatched by every lock and unlock, with whether touches are off now

  private:
    int lockFlag_ = 0;
};
using StagePtr = std::shared_ptr<Stage2D>;

// Fills the whole view, also beside the design's frame, with its mask colour. Black at first.
class BgColorStage : public Stage2D {
  public:
    BgColorStage() { setMaskColor({0, 0, 0, 1}); }

  protected:
    void draw(Canvas& canvas) override;
};
