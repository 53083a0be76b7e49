// The lobby of the phone-fee contest: first the sessions, then the search for an opponent.
#pragma once

#include "game/player/ready_scene.h"

class Layer_grandMatch;
class Layer_phoneFeeList;

class Scene_phoneFeeReady : public ReadyScene {
  public:
    Scene_phoneFeeReady();

    const std::shared_ptr<Layer_phoneFeeList> listLayer;
    const std::shared_ptr<Layer_grandMatch> matchLayer;

    void startMatch();
    void cancelMatch();
};
