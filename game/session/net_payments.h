// The one door to purchases with money.
#pragma once

#include "game/frame/game_net.h"

class Net_payments : public GameNet {
  public:
    // Purchases are closed: whoever taps a price is told so, and nothing is sent.
    void pay();
};
