// The relief fund, for who has run out of chips.
#pragma once

#include "game/frame/game_net.h"

class Net_benefits : public GameNet {
  public:
    void getBenefitsInfo(Callback done) { sendRequest(std::move(done), "grand.getBankruptInfo"); }
    void getBenefitsReward(int times, Callback done) {
        sendRequest(std::move(done), "grand.getBankruptGiftReward", Value::of({{"times", times}}));
    }
    void askCanRefreshBenefits(Callback done) { sendRequest(std::move(done), "grand.resetBankruptInfo"); }
};
