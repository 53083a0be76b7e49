// "leagueGame": a match of the league. Each player has one clock for all of it.
#pragma once

#include "game/match/online/logic_pvpgame.h"

#include <array>
#include <memory>

class LeagueClock;

// Which round it is, before the rack comes.
class Action_leagueGameBegin : public GameAction {
  public:
    Action_leagueGameBegin(gameui::UIBase& father, int round);
    void showGameAction(std::function<void()> shown) { playAction("act_league_gamebegin", std::move(shown)); }
};

class Widget_leagueResult : public Widget_clubResult {
  public:
    explicit Widget_leagueResult(gameui::UIBase& father);
    void winOrLose(bool isWon);
};

class Logic_leagueGame : public Logic_pvpGame {
  public:
    // The match's record.
    void start(const Args& args) override;

  private:
    void seated(Scene_game& scene, Logic_battleGame& battle) override;
    std::shared_ptr<Widget_clubResult> newPanel(gameui::UIBase& father) override;
    void decided(bool isWon) override;
    void showButtons(Scene_game& scene) override;

    // By what has told the turn.
    void takeClocks(const Logic_poolEight& table);
    // Milliseconds as the server told them, the own ones first; whose clock runs, 0 the own one, and for how many
    // seconds it has since.
    void setClocks(const Value& left, int player, double since = 0);
    void stopClocks();
    void outOfTime();
    void countDown(Scene_game& scene, int seconds);

    Value record_;
    std::array<std::shared_ptr<LeagueClock>, 2> clocks_; // the own one first
    std::shared_ptr<Widget_leagueResult> panel_;
    std::shared_ptr<Action_leagueGameBegin> banner_;
    bool hasReported_ = false; // that the own time is over
};
