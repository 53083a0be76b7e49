// The mailbox. What mails bring is booked here; see booked.h.
#pragma once

#include "game/frame/game_net.h"

#include <vector>

class Net_mail : public GameNet {
  public:
    // The server's mails, in its order.
    void updateMailList(std::function<void(const Value& error, const std::vector<Value>& mails)> callback);
    // By the `id` as the mail has it. Two taps claim it once: while a claim is under way, others do nothing.
    void getMailReward(const Value& id, Callback callback);
    int getTotalMailNums() const { return static_cast<int>(mails_.size()); }

  private:
    std::vector<Value> mails_;
    bool isClaiming_ = false;
};
