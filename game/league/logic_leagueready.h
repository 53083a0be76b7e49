// "leagueReady": between the matches of a league, and at its end. With an argument it is the league that ran on while the
// game was closed.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/logic.h"
#include "game/league/bracket_widgets.h"

#include <map>
#include <memory>

class Dialog_frameIcon;
class Scene_newLeagueReady;

class Logic_newLeagueReady : public Logic {
  public:
    void start(const Args& args) override;

  private:
    void open();
    void fill(int round);
    void changeTo(int round, std::function<void()> changed = nullptr);
    void tapped(const Value& player, LeagueSpot spot);
    void updated(const Value& entries);
    void lookForEnd();
    void showEnd();
    void beginMatch();
    void askToQuit();
    void release() override;

    std::shared_ptr<Scene_newLeagueReady> scene_;
    std::shared_ptr<Dialog_frameIcon> question_;
    int curProgressNum_ = 8; // the round that is seen
    std::map<int, bool> isFirstLoading_ = {{8, true}, {4, true}, {2, true}};
    bool isEnding_ = false; // the league is over for the player
    bool isEndShown_ = false;
    bool isLeaving_ = false; // by a way that the league knows
    ui::TouchLock lock_;     // while a match is announced
};
