// The lobby of the phone-fee contest: first the sessions, then the search for an opponent.
#pragma once

#include "game/frame/game_view.h"

#include <memory>

class Action_general;
class Layer_grandMatch;
class Layer_phoneFeeList;
class Logic_generalTitle;

class Scene_phoneFeeReady : public GameScene {
  public:
    Scene_phoneFeeReady();

    const std::shared_ptr<Logic_generalTitle> titleLogic;
    const std::shared_ptr<Layer_phoneFeeList> listLayer;
    const std::shared_ptr<Layer_grandMatch> matchLayer;

    void startMatch();
    void cancelMatch();

  private:
    const std::shared_ptr<Action_general> titleAction_;
};
