/*
 * Keeps one running task per player and club room, moves it on as matches end and trades it for a
 * reward once done. The tasks lie in the player's "clubTasks" part under the room's number as
 * text, and one is drawn the first time it is asked for. Ended matches reach the stored count
 * through settled, while claiming or paying for a reset puts a new task in its place. Both the
 * commands and the match hook go through clubTasks::of, so neither has to care whether a task
 * exists yet.
 */
#include "engine/core/app.h"
#include "game/rules/clubs.h"
#include "game/rules/prices.h"
#include "server/game/battles.h"
#include "server/game/clubtasks.h"
#include "server/game/rewards.h"

namespace {

constexpr int notDone = 220711;
constexpr int rarest = 5; // quality of a task
// Wins "with a cue to trust" ask for one of such a level, by the room.
constexpr int trusted[] = {0, 2, 4, 7, 10, 15, 20, 30};

struct ClubTask {
    static constexpr const char* family = "clubTask";

    std::string type; // what it counts
    int num = 0;      // how much of it
    int quality = 0; // 1 to 5
    std::string reward;

    void read(const Fields& field) {
        field("taskData.type", type);
        field("taskData.num", num);
        field("taskData.quality", quality);
        field("taskData.reward.1.rewardId", reward);
    }
};

// Any of the room's tasks but the last one.
std::string draw(int room, const std::string& last) {
    // A copy, since the last task is erased from it and the room's own list must stay whole.
    auto tasks = Config_club::of(Config_club::idOf(room)).tasks;
    std::erase_if(tasks, [&](const auto& one) { return one.first == last; });
    double sum = 0;
    for (const auto& one : tasks) sum += one.second;
    // A draw by weight: with weights 2, 3 and 5 and a draw of 4, the first leaves 2 and the second
    // leaves -1, so the second is taken. A larger weight covers more of the range.
    double left = app().random.randomf(0, sum);
    for (const auto& one : tasks)
        if ((left -= one.second) < 0) return one.first;
    // Reached when rounding or a draw of the full sum leaves nothing below zero, or when no task
    // remains after the erasing.
    return tasks.empty() ? "" : tasks.back().first;
}

int roomOf(const Request& request) {
    const int room = request.args["clubId"].whole();
    // 0 stands for a room that doesn't exist; the callers turn it into badArguments.
    return room >= 1 && room <= clubRooms ? room : 0;
}

Value clubTask(Request& request) {
    const int room = roomOf(request);
    return room ? withData(clubTasks::of(*request.player, room)) : failed(errors::badArguments);
}

Value resetClubTask(Request& request) {
    const int room = roomOf(request);
    if (!room) return failed(errors::badArguments);
    const auto& [currency, amount] = servicePrice(services::clubTask).at(room);
    // Paid before the renewal, so a player who can't afford it keeps the task and its progress.
    if (!pay(*request.player, currency, amount)) return tooFew(currency);
    // The totals go onto a copy, which keeps them out of the task stored with the player.
    return withData(withTotals(*request.player, copyOfTop(clubTasks::renew(*request.player, room))));
}

Value rewardClubTask(Request& request) {
    const int room = roomOf(request);
    if (!room) return failed(errors::badArguments);
    const Value task = clubTasks::of(*request.player, room);
    const ClubTask& wanted = record<ClubTask>(task["clubTaskId"].text());
    // A task with a num of 0 can't be claimed; without that test it would count as done at once.
    if (wanted.num == 0 || task["num"].whole() < wanted.num) return failed(notDone);
    const Value reward = giveReward(*request.player, wanted.reward);
    if (wanted.quality == rarest) request.server.announce(*request.player, "12702001");
    // The finished task is replaced in the same request, so its reward can't be claimed again.
    clubTasks::renew(*request.player, room);
    return withData(withTotals(*request.player, Value::of({{"reward", reward}})));
}

Value fresh() {
    return Value::of();
}

// A match in the room has ended.
void settled(const Settlement& match) {
    if (!match.isOf("club")) return;
    const Player& player = match.player;
    const Merit merit = match.merit();
    const int room = match.level();
    clubTasks::count(player, room, "holeBall", merit.potted);
    const Value& cue =
        match.battle.room->plan().seats[static_cast<size_t>(match.seat)].card["currentCueInfo"];
    // The room's number is the index into trusted, whose entry 0 only fills the place before room
    // 1. In room 3 the cue must be of level 7 or more.
    if (match.isWon && merit.learns() && cue["lv"].whole() >= trusted[room])
        clubTasks::count(player, room, "gradeCueWin");
    // Read after the counts above, so it holds their result. For a "winRate" task of 3, a loss at
    // 2 goes back to 0, while a loss at 3 leaves it ready to claim. A win without learns() adds
    // nothing but doesn't break the row either.
    const Value task = clubTasks::of(player, room);
    const ClubTask& wanted = record<ClubTask>(task["clubTaskId"].text());
    // In a row, unless it is done already.
    if (match.isWon)
        clubTasks::count(player, room, "winRate", merit.learns());
    else if (wanted.type == "winRate" && task["num"].whole() < wanted.num)
        task.set("num", 0);
}

} // namespace

Value clubTasks::of(const Player& player, int room) {
    const Value task = player.part("clubTasks")[std::to_string(room)];
    return task.isTable() ? task : renew(player, room);
}

// Overwrites whatever is there, progress included. The old id is read first so that draw can leave
// it out; the new count starts at 0.
Value clubTasks::renew(const Player& player, int room) {
    const Value tasks = player.part("clubTasks"), last = tasks[std::to_string(room)];
    const Value task = Value::of({{"clubTaskId", draw(room, last["clubTaskId"].text())}, {"num", 0}});
    tasks.set(std::to_string(room), task);
    return task;
}

// Does nothing unless the room's task is of this type, so callers may report everything that
// happened. The count stops at the goal: 4 of 5 plus 3 gives 5.
void clubTasks::count(const Player& player, int room, const std::string& type, int amount) {
    const Value task = of(player, room);
    const ClubTask& wanted = record<ClubTask>(task["clubTaskId"].text());
    if (wanted.type == type) task.set("num", std::min(wanted.num, task["num"].whole() + amount));
}

Feature featureOf_clubtask() {
    return {
        .commands =
            {
                {"task.clubTask", clubTask},
                {"task.resetClubTask", resetClubTask},
                {"task.rewardClubTask", rewardClubTask},
            },
        .parts = {{"clubTasks", fresh}},
        .settled = settled,
    };
}
