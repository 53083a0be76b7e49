// The relief fund, for who has run out of chips.
#pragma once

#include "game/session/booked.h"

class Net_benefits : public GameNet {
  public:
    // `spaceTime`: seconds until the next claim, `times`: its number; neither when there is none for the player.
    void getBenefitsInfo(Callback done) { sendQuietly(dataTo(std::move(done)), "grand.getBankruptInfo"); }
    // What it brings is booked.
    void getBenefitsReward(int times, Callback done) {
        sendRequest(booked(std::move(done)), "grand.getBankruptGiftReward", Value::of({{"times", times}}));
    }
    // Whether the day's claims begin anew.
    void askCanRefreshBenefits(Callback done) { sendQuietly(std::move(done), "grand.resetBankruptInfo"); }
};
