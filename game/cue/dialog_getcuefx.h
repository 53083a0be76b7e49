// A cue as a gift: a tap takes it. openDialog("Dialog_getCueFX", {"10402004", "master"}) tells `true` once the cue is
// the player's, or the error.
#pragma once

#include "game/frame/dialog.h"

class Dialog_getCueFX : public GameDialog {
  public:
    explicit Dialog_getCueFX(const Args& args);

  private:
    void take();

    const std::string cueId_, flag_;
    bool isTaken_ = false;
};
