// The club before a match: a room to play in, its task, and the search for an opponent.
#pragma once

#include "game/player/ready_scene.h"

#include <functional>
#include <memory>
#include <vector>

class Action_general;
class GameAction;
class Logic_generalCitys;
class MatchingHeads;
struct Config_club;

class Scene_clubReady : public ReadyScene {
  public:
    Scene_clubReady();

    const std::shared_ptr<Logic_generalCitys> citysLogic; // whose cities are the rooms
    const std::shared_ptr<MatchingHeads> matching;

    Event<> evGetTaskReward, evRefreshTask;

    void showRoom(const Config_club& room);
    // What is still to be done, and what it brings; without a record it is hidden.
    void setClubTaskInfo(const Value& task);

    // Both put down so many chips.
    void startMatch(double stake);
    void cancelMatch();
    // Shows who has come, and how the stakes go to the table.
    void found(const Value& enemy, std::function<void()> done);

  private:
    const std::shared_ptr<Action_general> rooms_;
    const std::shared_ptr<GameAction> clubPanel_;
    std::vector<std::shared_ptr<GameObject>> rewards_;
};
