// What there is to do today and in a career.
#pragma once

#include "game/frame/dialog.h"
#include "game/frame/functions.h"
#include "game/tasks/config_task.h"

#include <memory>
#include <optional>
#include <vector>

class Widget_taskBox;

class Dialog_task : public GameDialog {
  public:
    // The tab: 1 the day's tasks, 2 the career's.
    explicit Dialog_task(const Args& args);

  private:
    enum Tab { daily = 1, career = 2 };

    void onShown() override;
    void ask(Tab tab);
    void showTasks(Tab tab);
    void select(int tab);
    void showChosen();
    void showLiveness();
    void claim(Tab tab, const TaskRow& task);
    void open(const TaskBox& box);
    void go(const Value& where);
    void leave(std::function<void()> on);

    std::optional<publicFuncs::addSwitch> tabs_;
    Value data_[3];        // by tab, as the server has told it; what was claimed since is marked in it
    bool isEmpty_[3] = {}, hasFailed_[3] = {}; // by tab
    std::vector<std::shared_ptr<Widget_taskBox>> boxes_;
    Handle bar_;
};
