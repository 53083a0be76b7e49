// The check-ins: a board for each month, and seven days for new players.
#pragma once

#include "game/session/booked.h"

class Net_signIn : public GameNet {
  public:
    // What the boards show: `isCheckIn`, today's claim has been made; `times`, how many were; `gameList`.
    void getMonthCheckInRewardList(Callback callback) {
        sendQuietly(dataTo(std::move(callback)), "userProfile.getMonthCheckInInfo", Value::of());
    }
    void getNewPlayerCheckInRewardList(Callback callback) {
        sendQuietly(dataTo(std::move(callback)), "userProfile.getWeekCheckInInfo", Value::of());
    }
};
