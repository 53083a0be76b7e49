// The hall while the league is played: one round's tables at a time, or what the league has come to for the player.
#pragma once

#include "framework/touch/tree.h"
#include "game/frame/action.h"
#include "game/frame/game_view.h"
#include "game/league/bracket_widgets.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class Logic_generalTitle;
class Widget_leagueCup;
class Widget_leagueHistory;

// Slides from one round's tables to another's.
class Action_leagueAreaChange : public GameAction {
  public:
    explicit Action_leagueAreaChange(const gameui::Symbols& symbols)
        : GameAction("layer_leagueList", symbols) {}
    // Calls back unless another change begins meanwhile.
    void changeArea(int from, int to, std::function<void()> changed) {
        playAction("act_leagueList_" + std::to_string(from) + "to" + std::to_string(to), std::move(changed));
    }
};

// Three, two, one. Nothing takes touches meanwhile.
class Action_leagueGameReady : public GameAction {
  public:
    explicit Action_leagueGameReady(gameui::UIBase& father) : GameAction("act_league_ready", father) {}
    void showGameReady(std::function<void()> shown);

  private:
    ui::TouchLock lock_;
};

class Scene_newLeagueReady : public GameScene {
  public:
    Scene_newLeagueReady();

    const std::shared_ptr<Logic_generalTitle> titleLogic;
    const std::shared_ptr<Widget_leagueCup> cupWidget;
    const std::shared_ptr<Widget_leagueHistory> historyWidget;

    Event<> evExit;
    Event<> evLastProgress, evNextProgress; // a swipe to the round before, to the next one
    Event<const Value&, LeagueSpot> evPlayerInfo;

    void setTitleInfo(int mode, const Value& record);
    // Calls back once the round's tables are there.
    void showLeagueMatch(int round, std::function<void()> shown);
    void showLeagueCup(bool isChampion, int round, const Value& reward);
    void changeLeagueSche(int from, int to, std::function<void()> changed);
    void showCountDown(std::function<void()> shown) { ready_->showGameReady(std::move(shown)); }

    // The tables of a round, by their parts; none before it was shown.
    const std::vector<std::shared_ptr<Widget_leagueType>>& tables(int round) { return leagueGroups_[round]; }
    void setAllNormal();

  private:
    void catchSwipes();
    void showRound(int round, std::function<void()> shown);
    void enterTables(int round, size_t first, std::function<void()> shown);

    const std::shared_ptr<Widget_leagueSchedule> schedule_;
    const std::shared_ptr<Action_leagueAreaChange> areaChange_;
    const std::shared_ptr<Action_leagueGameReady> ready_;
    Value cup_; // its picture, as the record has it
    std::map<int, std::vector<std::shared_ptr<Widget_leagueType>>> leagueGroups_;
};
