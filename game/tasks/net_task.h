// The tasks of the day and of the career, and the chests that the day's points open. What they bring is booked
// here; see booked.h.
#pragma once

#include "game/frame/game_net.h"

#include <string>

class Net_task : public GameNet {
  public:
    // `mainTask`; `dailyTask`, `dailyTaskPoint`, `dailyTaskRewardNum`. The lists hold {id, num, isReward}, where
    // num is what is still missing.
    void getMainTasks(Callback callback);
    void getDailyTasks(Callback callback);

    // Each gives `reward`.
    void mainTaskReward(const std::string& taskId, Callback callback);
    void dailyTaskReward(const std::string& dailyTaskId, Callback callback);
    void getDailyBoxReward(int boxId, Callback callback);
};
