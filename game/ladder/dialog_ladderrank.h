// The ladder's ten best, and the player's own place.
#pragma once

#include "game/frame/dialog.h"

class Dialog_ladderRank : public GameDialog {
  public:
    // The rows.
    explicit Dialog_ladderRank(const Args& args);

  private:
    void showSelf(const Value& own);
    void turnTo(bool isList);

    const bool isEmpty_;
};
