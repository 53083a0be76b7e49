// The step from the launcher into the game, once the player has logged in.
#pragma once

#include "engine/core/removable.h"
#include "game/entry/invitation.h"

// Starts what listens until the game ends, then opens the first module: the one of the start mode of the
// debug settings.
class GameEntry {
  public:
    GameEntry();

  private:
    Invitation invitation_;
};
