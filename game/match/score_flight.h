// Scores of levels and stages: a number is thrown out where it was earned, a token flies from there to the
// score bar, and the bar grows.
#pragma once

#include "game/frame/action.h"

#include <functional>
#include <memory>

class Scene_game;

// The mode's bar, in the title bar.
class ScoreBar {
  public:
    virtual ~ScoreBar() = default;
    virtual Point getScreenPos() const = 0; // where scores fly to, in pixels of the view
    // Shows that part, 0 to 1. One that is overtaken by the next drops `done`.
    virtual void update(double part, std::function<void()> done) = 0;
};

struct Score {
    enum class From { inBag, cushion, ring };
    From from = From::inBag;
    int index = 0; // of the pocket or the cushion
    Point at;      // of the ball or the ring, as layouts count; a pocket knows its own
    int score = 0;
    double newPer = 0; // what the bar shows with it
};

class Logic_gameFlyGoal : public GameObject {
  public:
    // Both live as long. A result waits for all that flies.
    Logic_gameFlyGoal(Scene_game& scene, ScoreBar& bar);

    void flyGoalStart(const Score& score);
    bool testFlyGoalIsOver() const { return flying_ == 0; }
    Event<> evFlyGoalEnd; // the last one has arrived

    // The way of all that is won: it leaves level, and bends towards its end.
    static Point curve(Point from, Point to, double part);

  private:
    void fly(const Score& score, const std::shared_ptr<void>& presentation);

    Scene_game& scene_;
    ScoreBar& bar_;
    gameui::UIBase& place_;
    int flying_ = 0;
};

// On the bar: a flash as it grows, and points that are taken off.
class Action_scoreFX : public GameAction {
  public:
    explicit Action_scoreFX(gameui::UIBase& father) : GameAction("act_scoreFX", father) {}
    void play(gameui::ClipEnd ended = {}) { playAction("scoreFX", std::move(ended)); }
};

class Action_deductScore : public GameAction {
  public:
    explicit Action_deductScore(gameui::UIBase& father) : GameAction("act_deductionNum", father) {}
    void playAll(int points, gameui::ClipEnd ended = {});
};
