// What a box of treasure holds: it flies out one by one.
#pragma once

#include "game/frame/dialog.h"

#include <memory>
#include <vector>

class Action_ladderBoxOpen;

// Opened with a list of Config_reward's records. Once all have come out a tap closes it.
class Dialog_ladderRewardPop : public GameDialog {
  public:
    explicit Dialog_ladderRewardPop(const Args& args);

  private:
    void onShown() override { showNext(); }
    void showNext();
    void open(int place, const Value& record);

    const Value records_;
    int shown_ = 0;
    std::vector<std::shared_ptr<Action_ladderBoxOpen>> boxes_; // that are seen
    bool rewardIsEnd_ = false;
};
