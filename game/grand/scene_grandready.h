// The lobby of the grand prix: first the places, then the search for an opponent below the same lamp.
#pragma once

#include "game/player/ready_scene.h"

class Layer_grandCity;
class Layer_grandList;
class Layer_grandMatch;

class Scene_grandReady : public ReadyScene {
  public:
    // With that session in the light.
    explicit Scene_grandReady(int session);

    const std::shared_ptr<Layer_grandList> listLayer;
    const std::shared_ptr<Layer_grandMatch> matchLayer;
    const std::shared_ptr<Layer_grandCity> cityLayer;

    void startMatch();
    void cancelMatch();
};
