// A player's clock for a whole match, on the player's card in the title bar.
#pragma once

#include "game/frame/action.h"

#include <string>

// It keeps parts of seconds: many quick turns cost what they last.
class LeagueClock : public GameAction {
  public:
    // `who` is "titlePlayer" or "titleEnemy".
    LeagueClock(const gameui::Symbols& card, const std::string& who);

    void set(double seconds);
    // It comes into sight, where it isn't yet.
    void appear();
    void start();
    void stop();

    Event<> evOver; // it has run out

  private:
    void step(double delta);
    void showTime();
    void warn();

    const std::string clips_;
    gameui::UIBase& clock_;
    gameui::Label& text_;
    double left_ = 0;
    int shown_ = -1;
    bool isSeen_ = false, isRunning_ = false;
    bool isWarning_ = false, hasWarned_ = false;
    Handle run_;
};
