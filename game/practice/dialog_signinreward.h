// What a small game has won.
#pragma once

#include "game/frame/dialog.h"

namespace practice {
class Dialog_signInReward : public GameDialog {
  public:
    // The entries of the reply, which are booked.
    explicit Dialog_signInReward(const Value& entries);
};
} // namespace practice
