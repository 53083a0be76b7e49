// The lessons to look up again: the first shot to play once more, the others in pictures.
#pragma once

#include "game/frame/dialog.h"

class Dialog_guide : public GameDialog {
  public:
    // The marks that are set, by guide; if it isn't told, those of the player.
    explicit Dialog_guide(const Args& args);

  private:
    void go(int place);

    const Value finished_;
};
