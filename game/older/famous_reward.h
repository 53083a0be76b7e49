// What the older campaign's box holds: up to four prizes at once, laid out by their number.
#pragma once

#include "game/frame/dialog.h"

#include <memory>
#include <vector>

namespace older {
class Action_famousBoxOpen;

// Opened with a list of Config_reward's records. A tap closes it at any moment, or brings those that had no place.
class Dialog_famousReward : public GameDialog {
  public:
    explicit Dialog_famousReward(const Args& args);

  private:
    void showReward();

    const Value records_;
    int shown_ = 0;
    std::vector<std::shared_ptr<Action_famousBoxOpen>> cards_; // that are seen
};
} // namespace older
