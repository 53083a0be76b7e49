// How long what was bought still runs: VIP, month card, gifts, and what can be bought today.
#pragma once

#include "game/frame/game_net.h"

class Net_terms : public GameNet {
  public:
    // The player has seen what an error means.
    using Done = std::function<void(const Value& error, const Value& data)>;

    void getVipExpirationDate(Done done);  // hours left
    void getCardExpirationDate(Done done); // hours left of the month card
    void getMonthCardReward(Done done);    // what today brings, as a reward list
    void getGiftStatus(Done done);
    void getTodayBuyTimes(Done done);
};
