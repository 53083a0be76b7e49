// The base of every screen's logic: what the director opens by its key.
#pragma once

#include "game/frame/by_key.h"
#include "game/frame/game_object.h"

// A module makes its scene and its request modules in `start`, from where it may already leave for another
// screen.
class Logic : public GameObject {
  public:
    using Args = ::Args;

    Logic();

    // Once, right after construction.
    virtual void start(const Args& args) = 0;
};
