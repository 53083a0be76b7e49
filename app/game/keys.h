// The keys that count everywhere.
#pragma once

#include "engine/core/removable.h"

class Strings;
struct KeyInput;

// The phone's back key closes the uppermost dialog; without one it leaves the game, once the player has agreed. For
// those who build the game: "L" reads the texts anew; game/testers/debug_aids.h tells the others.
class Keys : public Removable {
  public:
    explicit Keys(Strings& strings);

    bool hasLayers = false; // the launcher is there: before, the testers' keys would look into nothing

  private:
    void press(const KeyInput& key);

    Strings& strings_;
    bool isBackDown_ = false;
};
