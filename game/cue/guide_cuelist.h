// The first lesson on cues: hold the button, and a cue grows. Then it wants finer parts.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/game_object.h"

class Layer_newCuePropertyPanel;

class Guide_cueList : public GameObject {
  public:
    Guide_cueList(const Agent& agent, Layer_newCuePropertyPanel& panel) : GameObject(agent), panel_(panel) {}

    void start();
    // Only on a cue of the player's does the hand point at the level button: on others it is the one that buys.
    void cueChosen(bool isOwned);
    // It is the refit's turn: the hand stays there, whatever else asks for it.
    bool pointsAtRefit() const;
    // The player has let the level button go.
    void holdEnded(bool hasRaised);

  private:
    Layer_newCuePropertyPanel& panel_;
    ui::TouchLock lock_;
    bool isPointing_ = false;
};
