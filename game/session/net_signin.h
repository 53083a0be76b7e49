// The check-ins: a board for each month, and seven days for new players.
#pragma once

#include "game/rules/days.h"
#include "game/session/booked.h"
#include "game/session/user_info.h"

class Net_signIn : public GameNet {
  public:
    // What the boards show: `isCheckIn`, today's claim has been made; `times`, how many were; `gameList`.
    void getMonthCheckInRewardList(Callback callback) {
        sendQuietly(dataTo(std::move(callback)), "userProfile.getMonthCheckInInfo", Value::of());
    }
    void getNewPlayerCheckInRewardList(Callback callback) {
        sendQuietly(dataTo(std::move(callback)), "userProfile.getWeekCheckInInfo", Value::of());
    }
    // Today's claim: its reward is booked. The reply also has the board as it then is.
    void confirmMonthCheckIn(Callback callback) {
        confirm("userProfile.monthCheckInConfirm", "isMonthSignIn", std::move(callback));
    }
    void confirmNewPlayerCheckIn(Callback callback) {
        confirm("userProfile.weekCheckInConfirm", "isWeekSignIn", std::move(callback));
    }

    int boardSeenOn = 0; // the day on which the month's board has opened by itself

  private:
    void confirm(const char* cmd, const char* flag, Callback callback) {
        sendRequest(booked(std::move(callback), [flag](const Value&) { userInfo().set(flag, true); }), cmd,
                    Value::of());
    }
};
