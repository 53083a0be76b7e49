// What a score stage shows in the title bar: its points, and in the opponent's place balls in a row, balls in order,
// and which one continues the order.
#pragma once

#include "game/match/goal_bar.h"

#include <memory>

class GameAction;
class Logic_gameBall;

class Widget_titleFamousScore : public GoalBar {
  public:
    explicit Widget_titleFamousScore(gameui::UIBase& father);
};

class Widget_titleFamous : public GameWidget {
  public:
    // Lights on the table lie in that widget.
    Widget_titleFamous(gameui::UIBase& father, gameui::UIBase& table);

    void setComboAmount(int shots, int numbers);
    enum class Counter { shots, numbers };
    void cueComboAction(Counter counter); // it has grown

    // That ball rolls into the window, and light runs round it, in the window and on the table. None: the window
    // empties.
    void nextBallShow(const std::shared_ptr<Logic_gameBall>& onTable);

  private:
    void rollIn();
    void shine();

    gameui::UIBase& table_;
    std::shared_ptr<Logic_gameBall> next_, onTable_;
    std::shared_ptr<GameAction> windowLight_, tableLight_;
    bool isLeaving_ = false;
};
