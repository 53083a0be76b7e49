// How a puzzle ends: with the lives that are left, and after a lost one with two questions that win some back.
#pragma once

#include "engine/core/value.h"
#include "game/frame/game_view.h"

#include <functional>
#include <memory>
#include <string>

class WheelProgress;

class Widget_famousResultSpecialLose : public GameWidget {
  public:
    Widget_famousResultSpecialLose(gameui::UIBase& father, const std::string& stageId);

    // Lets the player choose: the questions, or the same puzzle once more.
    void showVipChoice();
    void startAnswer();

    Event<int> evAnswerEnd; // the lives that were won in all
    Event<> evReplay;

  private:
    void ask();
    void answer(int which);
    void send(const Value& question, int which);

    const std::string stageId_;
    const std::shared_ptr<WheelProgress> wheel_;
    int question_ = 0, correct_ = 0, won_ = 0;
    Value id_;
    Handle count_;
};

struct PuzzleOutcome {
    bool isWon = false;
    int before = 0, now = 0; // lives
    int answers = 0;         // lives that the questions have won
};

class Widget_famousResultSpecialWin : public GameWidget {
  public:
    Widget_famousResultSpecialWin(gameui::UIBase& father, const PuzzleOutcome& outcome);
};
