// A player's clock for a whole match, on the player's card in the title bar.
#pragma once

#include "game/frame/action.h"

#include <memory>
#include <string>

// The clips of a card's clock; `who` is "titlePlayer" or "titleEnemy".
class LeagueCountTime : public GameAction {
  public:
    LeagueCountTime(const std::string& who, const gameui::Symbols& card)
        : GameAction("unit_" + who, card), clip_("act_" + who + "_") {}

    void showTime() { playAction(clip_ + "1"); }
    void stay() { playAction(clip_ + "2"); }
    // The last minute has begun; it still runs.
    void oneTips() {
        playAction(clip_ + "3", [this] { endTips(); });
    }
    void endTips() { repeatAction(clip_ + "4"); }

  private:
    const std::string clip_;
};

class Action_leaguePlayerCountTime : public LeagueCountTime {
  public:
    explicit Action_leaguePlayerCountTime(const gameui::Symbols& card)
        : LeagueCountTime("titlePlayer", card) {}
};

class Action_leagueEnemyCountTime : public LeagueCountTime {
  public:
    explicit Action_leagueEnemyCountTime(const gameui::Symbols& card) : LeagueCountTime("titleEnemy", card) {}
};

// It keeps parts of seconds: many quick turns cost what they last.
class LeagueClock : public GameObject {
  public:
    LeagueClock(const gameui::Symbols& card, const std::string& who, std::shared_ptr<LeagueCountTime> action);

    void set(double seconds);
    // It comes into sight, where it isn't yet.
    void appear();
    void start();
    void stop();

    Event<> evOver; // it has run out

  private:
    void step(double delta);
    void show();

    gameui::UIBase& clock_;
    gameui::Label& text_;
    const std::shared_ptr<LeagueCountTime> timeAction_;
    double left_ = 0;
    int shown_ = -1;
    bool isSeen_ = false, isRunning_ = false;
    bool isWarning_ = false, hasWarned_ = false;
    Handle run_;
};
