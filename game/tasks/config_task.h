// What the lists of tasks mean.
#pragma once

#include "game/frame/data.h"

#include <string>
#include <vector>

// A task that isn't paid for yet.
struct TaskRow {
    enum State { claimable = 0, running = 1, taken = 2 };

    std::string id;
    State state = running;
    int done = 0, total = 1;

    const Value& record() const { return GameConfig::readDataByID(id); }
    // Those of the day give points for its chests.
    bool isDaily() const { return record()["basicData"]["name"].text() == "每日任务"; }
    int points() const { return record()["basicData"]["activePoint"].whole(); }
    // The first thing that it brings: a record of the drop table.
    const Value& reward() const;
};

struct TaskBox {
    enum State { closed = -1, ready = 0, opened = 1 };

    int index = 1; // 1 to 5
    int liveness = 0;
    State state = closed;
};

class Config_task : public GameConfig {
  public:
    // Those that can be claimed come first, each kind in the server's order.
    static std::vector<TaskRow> getTaskArgs(const Value& tasks);
    // From the data of "task.dailyTask".
    static std::vector<TaskBox> getTaskBoxArgs(const Value& daily);
};
