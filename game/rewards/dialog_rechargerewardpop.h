// What the player has just received: prizes on their cards, in the light of a lamp.
#pragma once

#include "game/frame/dialog.h"

#include <memory>

class Action_rewardTips;

// Opened with a list of Config_reward's records; showRewards() in game/session/reward_queue.h waits for the
// right moment. It books nothing. A tap brings all cards at once, the next one closes it.
class Dialog_rechargeRewardPop : public GameDialog {
  public:
    explicit Dialog_rechargeRewardPop(const Args& args);

  private:
    void onShown() override;
    void tapped();

    std::shared_ptr<Action_rewardTips> tips_;
    bool rewardIsEnd_ = false; // the next tap closes it
};
