// How long what was bought still runs: VIP, month card, gifts, and what can be bought today.
#pragma once

#include "game/frame/game_net.h"

class Net_terms : public GameNet {
  public:
    // The player has seen what an error means.
    void getVipExpirationDate(Callback done);  // hours left
    void getCardExpirationDate(Callback done); // hours left of the month card
    void getMonthCardReward(Callback done);    // what today brings, as a reward list
    void getTodayBuyTimes(Callback done);
    void getGiftStatus(Callback done); // which packs are left: the player's record has it
};
