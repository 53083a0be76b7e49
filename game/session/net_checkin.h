// The check-in scene and its small games.
#pragma once

#include "game/frame/game_net.h"

class Net_checkIn : public GameNet {
  public:
    void getSignInInfo(Callback done) {
        sendRequest(std::move(done), "userProfile.getCheckinInfo", Value::of());
    }
    void getSignInGameResult(const Value& args, Callback done) {
        sendRequest(std::move(done), "userProfile.getCheckinResult", args);
    }
};
