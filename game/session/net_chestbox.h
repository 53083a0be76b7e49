// The chests of the strongroom.
#pragma once

#include "game/session/booked.h"

class Net_chestBox : public GameNet {
  public:
    // `time`: milliseconds until the copper one opens for nothing.
    void getFreeTime(Callback callback) { sendQuietly(dataTo(std::move(callback)), "reward.freeBoxStatus"); }
};
