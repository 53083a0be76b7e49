// The time of a turn: a strip that burns down along the foot of the title bar's plate.
#pragma once

#include "engine/view/color.h"
#include "game/frame/game_object.h"

#include <memory>
#include <string>

class GameAction;
class ProgressBar;
class WheelProgress;
namespace gameui {
class Symbols;
}

// It hangs on the layer "time". Green, orange, then red, which blinks; the last five seconds are counted. All
// times are in seconds.
class Logic_gameCountDown : public GameObject {
  public:
    // In the places whose names begin so: 1 to 3 for the strip's pieces, and "ptc" for its end.
    explicit Logic_gameCountDown(const gameui::Symbols& symbols,
                                 const std::string& places = "cont_menuGame_timebar_");

    Event<> evTimeOver;

    void setCDTime(double turn = 30) { time_ = turn; } // of a whole turn
    void start(double turn = 30);
    // With so much left of the turn; it may be more than a turn, which shows as a full strip.
    void resetCD(double left);
    void cancel();                               // where it is, silently
    void continueCD();                           // the same, and in plain colour: nothing blinks or blends
    double getLostTime() const { return left_; } // what is left

  private:
    void step(double delta);
    void draw();
    void setColor(double delta);
    void count();

    const std::shared_ptr<GameAction> ball_; // on the strip's end
    std::shared_ptr<WheelProgress> right_, end_;
    std::shared_ptr<ProgressBar> middle_;
    double time_ = 30, left_ = 0;
    int phase_ = 0;        // of the colours
    double phaseTime_ = 0; // seconds in it
    int counted_ = 0;      // the digit that is seen
    Handle run_;
};
