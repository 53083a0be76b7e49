// The club before a match: a room to play in, its task, and the search for an opponent.
#pragma once

#include "game/frame/game_view.h"

#include <memory>
#include <vector>

class Action_general;
class Action_matchingFx;
class FrameAction;
class GameAction;
class Logic_generalCitys;
class Logic_generalTitle;
class Widget_clubHead;
class Widget_readyStart;
struct Config_club;

class Scene_clubReady : public GameScene {
  public:
    Scene_clubReady();

    const std::shared_ptr<Logic_generalTitle> titleLogic;
    const std::shared_ptr<Logic_generalCitys> citysLogic; // whose cities are the rooms
    const std::shared_ptr<Widget_readyStart> startWidget;
    const std::shared_ptr<Widget_clubHead> leftClubHeadWidget, rightClubHeadWidget;
    const std::shared_ptr<Action_matchingFx> matchingFxAction;

    Event<> evCancel, evGetTaskReward, evRefreshTask;

    void showRoom(const Config_club& room);
    // What is still to be done, and what it brings; without a record it is hidden.
    void setClubTaskInfo(const Value& task);

    void startMatch();
    void cancelMatch();
    void hideCancel();
    // Faces come and go in the opponent's place, until there is one.
    void matchHeadStart();
    void matchHeadEnd();
    // The stakes go to the table.
    void matchChipsStart();

  private:
    std::vector<std::shared_ptr<Action_general>> panels_;
    std::shared_ptr<GameAction> clubPanel_;
    std::vector<std::shared_ptr<GameObject>> rewards_;
    std::shared_ptr<FrameAction> heads_, chips_;
};
