// The chests of the strongroom.
#pragma once

#include "game/session/booked.h"

class Net_chestBox : public GameNet {
  public:
    // `time`: milliseconds until the copper one opens for nothing; `progress`: keys; `weekday`: 1 to 7.
    void getFreeTime(Callback callback) { sendQuietly(dataTo(std::move(callback)), "reward.freeBoxStatus"); }
    // One of the three by its id, or the bonus chest by its number.
    void openBox(const Value& boxId, Callback callback);
    // With a ticket of that kind.
    void openWithTicket(const char* indexType, Callback callback);
};
