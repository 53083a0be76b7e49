/*
 * Turns the server's task data and the local tables into rows and chests ready to be drawn. Tasks
 * already rewarded are left out, and the state of each remaining one follows from what is still
 * missing.
 */
#include "game/tasks/config_task.h"

#include <algorithm>

const Value& TaskRow::reward() const {
    // Takes two lookups: the task's first reward id leads to a reward record, whose first entry
    // names the drop.
    const Value& reward = GameConfig::readDataByID(record()["reward"][1]["rewardId"].text());
    return GameConfig::readDataByID(reward["rewardData"][1][1].text());
}

std::vector<TaskRow> Config_task::getTaskArgs(const Value& tasks) {
    std::vector<TaskRow> rows;
    for (int i = 1; i <= tasks.size(); ++i) {
        const Value& task = tasks[i];
        if (task["isReward"].truth()) continue;
        TaskRow row{task["id"].text()};
        const int missing = task["num"].whole();
        row.state = missing <= 0 ? TaskRow::claimable : TaskRow::running;
        // At least 1, because the progress bar divides by it. With a total of 10, 3 missing gives
        // 7 done, and 12 missing is clamped to 0.
        row.total = std::max(1, row.record()["taskData"]["num"].whole());
        row.done = std::clamp(row.total - missing, 0, row.total);
        rows.push_back(std::move(row));
    }
    std::stable_sort(rows.begin(), rows.end(),
                     [](const TaskRow& a, const TaskRow& b) { return a.state < b.state; });
    return rows;
}

std::vector<TaskBox> Config_task::getTaskBoxArgs(const Value& daily) {
    const Value& liveness = readData("global.liveness")["liveness"];
    std::vector<TaskBox> boxes;
    for (int i = 1; i <= liveness.size(); ++i) {
        const int needed = liveness[i].whole();
        const bool isReached = daily["dailyTaskPoint"].whole() >= needed;
        // The opened mark is tested first, since an opened chest normally has its points reached
        // as well.
        boxes.push_back({i, needed,
                         daily["dailyTaskRewardNum"][i].truth() ? TaskBox::opened
                         : isReached                            ? TaskBox::ready
                                                                : TaskBox::closed});
    }
    return boxes;
}
