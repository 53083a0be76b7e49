// What the grand prix asks the server beside its matches.
#pragma once

#include "game/session/booked.h"

class Net_grand : public GameNet {
  public:
    // How a match was settled, for who has missed it: `settleInfo`. The player's totals are booked.
    void getSettleData(const Value& gameId, Callback callback) {
        sendRequest(booked(std::move(callback)), "grand.settle", Value::of({{"gameId", gameId}}));
    }
};
