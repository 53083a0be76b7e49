// What the tasks' page is made of.
#pragma once

#include "game/frame/game_view.h"
#include "game/tasks/config_task.h"

class GameAction;

class Widget_task : public GameWidget {
  public:
    Widget_task(gameui::UIBase& father, const TaskRow& row);

    Event<const TaskRow&> evGet;
    Event<const Value&> evGo; // where it is done: the list `skip` of its record

  private:
    void showReward();
    void showProgress();

    const TaskRow row_;
};

// A chest on the bar of the day's points.
class Widget_taskBox : public GameWidget {
  public:
    Widget_taskBox(gameui::UIBase& father, const TaskBox& box);

    Event<const TaskBox&> evGet;

  private:
    const TaskBox box_;
};
