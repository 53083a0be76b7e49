// The daily practice: a small game a day, and a prize for each of its stars.
#pragma once

#include "game/session/booked.h"
#include "game/session/config_reward.h"
#include "game/session/user_info.h"

class Net_checkIn : public GameNet {
  public:
    // `times`, how many days were played; the seven days' prizes, `rewardInfo`, and their games, `gameList`. Refused
    // when today's was played.
    void getSignInInfo(Callback done) {
        sendRequest(dataTo(std::move(done)), "userProfile.getCheckinInfo", Value::of());
    }
    // How today's game went, in 1 to 3 stars. Gives the entries of what it has won: they are booked.
    void getSignInGameResult(int stars, Callback done) {
        const auto book = [done = std::move(done)](const Value& error, const Value& reply) {
            if (!error.truth()) {
                Config_reward::bookReward(reply["data"]);
                userInfo().updateUserInfo(reply);
            }
            if (done) done(error, reply["data"]);
        };
        sendRequest(book, "userProfile.getCheckinResult", Value::of({{"stars", stars}}));
    }
};
