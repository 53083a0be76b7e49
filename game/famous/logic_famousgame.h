// The campaign's two kinds of stages that are played alone.
#pragma once

#include "game/famous/logic_famousstage.h"
#include "game/rules/stage_score.h"

class Logic_gameFlyGoal;
class Widget_famousResultSpecialLose;
class Widget_titleFamous;
class Widget_titleFamousScore;
struct PuzzleOutcome;

// "famousGameNormal": the table is cleared for points.
class Logic_famousGameNormalNew : public Logic_famousStage {
  public:
    void start(const Args& args) override;

  protected:
    double score() const override { return score_->total(); }
    void opened() override;
    void settled(const Value& reply, int lives) override;
    // The shot is over, or its time, and has cost so many points.
    virtual void ended(StageFoul foul, double lost);
    virtual void timeOut();
    virtual void nextShot();
    virtual void retry();

    void recordHand();
    void showScore();
    bool isCleared() const;
    void takeInHand();

    const StageRecord* stage_ = nullptr;
    std::unique_ptr<StageScore> score_;
    int times_ = 1; // the number of the shot
    bool isInHand_ = true, isWon_ = false;

  private:
    void listenToTable();
    void listenToPlayer();
    void begin(const pool::Hit& hit);
    void pot(int ball, int pocket);
    void rest();

    void startAnew();
    void tellChanges(const Value& reply, const Value& bonus);
    void showResult(const Value& reply, const Value& bonus);

    std::shared_ptr<Widget_titleFamous> title_;
    std::shared_ptr<Widget_titleFamousScore> bar_;
    std::shared_ptr<Logic_gameFlyGoal> flights_;
    bool isOpen_ = false;         // a stroke has been played
    bool isStartingAnew_ = false; // the server is being asked
    Handle arrival_;              // of the points that fly
};

// "famousGameSpecial": one stroke, and all balls that are shown have to fall.
class Logic_famousGameSpecial : public Logic_famousStage {
  public:
    void start(const Args& args) override;

  private:
    void opened() override;
    void settled(const Value& reply, int lives) override;

    void showResult(bool isWon, int before, int now);
    void askQuestions(int before, int now);
    void showLives(const PuzzleOutcome& outcome);

    Value data_; // of the server's start, for a VIP who plays it again
    std::shared_ptr<Widget_famousResultSpecialLose> quiz_;
};
