// The master's study: a city of the road, its levels on their shelf, what the chosen one brings, and the city's ring.
#pragma once

#include "game/frame/functions.h"
#include "game/player/ready_scene.h"

#include <memory>
#include <optional>
#include <vector>

class Logic_generalCitys;
class Widget_level;

class Scene_masterReady : public ReadyScene {
  public:
    Scene_masterReady();

    const std::shared_ptr<Logic_generalCitys> citysLogic;

    Event<int> evLevel; // was tapped, locked or not
    Event<> evGetRing;

    // The shelf of its levels, with that one chosen and in sight.
    void showCity(int city, int level);
    void setSelectedLevel(int level);
    // Records of rewards; whether the player has them already.
    void setLevelRewardInfo(const Value& records, bool isReceived);
    // As long as it is neither won nor ready, a finger on it is told what its medals are for.
    void showRing(const Value& ring, int medals, int needed, bool isHintGiven);

  private:
    void fill(const char* list, int first, int count);

    int city_ = 1, level_ = 1;
    bool isHintGiven_ = false;
    std::optional<publicFuncs::addSwitch> groups_;
    std::vector<std::shared_ptr<GameObject>> rewards_;
};
