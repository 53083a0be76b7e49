/*
 * Runs the daily and the career tasks: what a player has done, what may be claimed and what has
 * been. Deeds are added to two counters at once, one for the day and one for ever, while some
 * career tasks are measured directly by what the player owns. A claim is checked against that
 * progress, marked as taken and then rewarded; daily ones also bring points that open chests.
 * Whenever a player's data changes, a listener counts the rewards that wait and tells the player
 * if their number is new.
 */
#include "game/rules/cue_state.h"
#include "game/rules/record.h"
#include "server/game/battles.h"
#include "server/game/counts.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"

#include <algorithm>

namespace {

struct TaskRecord {
    static constexpr const char* family = "task";

    std::string name, type, reward;
    int num = 1, points = 0;

    // Both sorts of task share one family of records, and this name alone tells them apart. It
    // must match the records' text exactly, or daily tasks would be treated as career ones.
    bool isDaily() const { return name == "每日任务"; }
    void read(const Fields& field) {
        field("basicData.name", name);
        field("taskData.type", type);
        field("taskData.num", num);
        field("reward.1.rewardId", reward);
        // Only some records have points; for the others they stay 0.
        field.maybe("basicData.activePoint", points);
    }
};

// What is counted and claimed today begins anew with the day.
void newDay(const Player& player) {
    // fresh makes none of these four, so they first appear here. "ever" and "taken" are left
    // alone, since the career goes on.
    const Value tasks = player.part("tasks");
    tasks.set("today", Value::of());
    tasks.set("takenToday", Value::of());
    tasks.set("points", 0);
    // The length of this list is also the number of chests that dailyTaskPointReward accepts.
    tasks.set("boxes", Value::list({false, false, false, false, false}));
}

// The highest value of a field in a list, which counts from 1; an empty list gives 0.
int most(const Value& list, const char* field) {
    int highest = 0;
    for (int i = 1; i <= list.size(); ++i) highest = std::max(highest, list[i][field].whole());
    return highest;
}

// Parts on the cue that wears the most.
int mostParts(const Player& player) {
    const Value cues = player.part("cues");
    int highest = 0;
    for (int i = 1; i <= cues.size(); ++i) {
        int parts = 0;
        for (int position = 1; position <= 6; ++position)
            parts += equipIndex(cues[i]["equips"][position]) != 0;
        // Parts aren't summed over cues: one with 2 and one with 4 make 4.
        highest = std::max(highest, parts);
    }
    return highest;
}

// How far the player is: what can be seen of the player needn't be counted.
int done(const Player& player, const TaskRecord& task) {
    const Value tasks = player.part("tasks");
    // Daily tasks look only at today's counter, so this must come before the types that are
    // measured by possessions.
    if (task.isDaily()) return tasks["today"][task.type].whole();
    const Value cues = player.part("cues");
    if (task.type == "level") return player.info()["lv"].whole(1);
    if (task.type == "cueOwned") return cues.size();
    if (task.type == "cueLevel") return most(cues, "lv");
    // A cue of quality 3 counts as 2 rises. Without any cue the difference would be -1, hence the
    // lower bound.
    if (task.type == "cueQuality") return std::max(most(cues, "quality") - 1, 0); // rises from the first
    if (task.type == "cueParts") return mostParts(player);
    if (task.type == "friend") return player.part("friends").size();
    // Any other type is a deed that has been added up under its own name, so a new one needs only
    // a call of countTasks with that name.
    return tasks["ever"][task.type].whole();
}

bool isTaken(const Player& player, const std::string& id, const TaskRecord& task) {
    return player.part("tasks")[task.isDaily() ? "takenToday" : "taken"][id].truth();
}

// All tasks of the day; of the career the next one of each kind.
Value list(const Player& player, bool isDaily) {
    const Value all = Value::of();
    std::vector<std::string> kinds;
    for (const std::string& id : records::idsOf(TaskRecord::family)) {
        const TaskRecord& task = record<TaskRecord>(id);
        if (task.isDaily() != isDaily) continue;
        const bool taken = isTaken(player, id, task);
        if (!isDaily) {
            // Taken tasks are skipped before their kind is noted; otherwise a finished one would
            // hide its successor. Of two "pot" tasks the second shows once the first is taken, and
            // the order is that of idsOf.
            if (taken || std::find(kinds.begin(), kinds.end(), task.type) != kinds.end()) continue;
            kinds.push_back(task.type);
        }
        // "num" is what remains, not the goal: a goal of 10 with 12 done gives -2, and zero or
        // less means ready to claim.
        all.add(Value::of({{"id", id}, {"num", task.num - done(player, task)}, {"isReward", taken}}));
    }
    return all;
}

int waiting(const Player& player, bool isDaily) {
    const Value tasks = list(player, isDaily);
    int count = 0;
    for (int i = 1; i <= tasks.size(); ++i)
        count += !tasks[i]["isReward"].truth() && tasks[i]["num"].whole() <= 0;
    return count;
}

// False when the counts are as they were.
bool updateCounts(const Player& player) {
    const Value counts = player.part("counts");
    bool isNew = false;
    for (const bool isDaily : {true, false}) {
        const char* name = isDaily ? "dailyTask" : "mainTask";
        const int now = waiting(player, isDaily);
        if (counts[name].whole() == now) continue;
        counts.set(name, now);
        isNew = true;
    }
    return isNew;
}

// Many tasks look at what the player has, whoever has brought it: the red points follow whatever changes.
class TaskWatch {
  public:
    explicit TaskWatch(GameServer& server) {
        // The listener holds a reference to the server and the uid is looked up at each change, so
        // no pointer to a player is kept between changes. Those who are offline are left out; tell
        // brings their counts up to date.
        server.players.evChanged.add([&server](const std::string& uid) {
            const Player* player = server.isOnline(uid) ? server.players.find(uid) : nullptr;
            if (player && updateCounts(*player)) tellCounts(server, *player);
        });
    }
};

// Each deed counts for the day and for ever, so one match can advance a daily and a career task
// together.
void add(const Player& player, const std::string& type, int amount) {
    for (const char* span : {"today", "ever"}) {
        const Value counts = player.part("tasks")[span];
        counts.set(type, counts[type].whole() + amount);
    }
}

Value dailyTask(Request& request) {
    const Player& player = *request.player;
    const Value tasks = player.part("tasks");
    return withData(Value::of({{"dailyTask", list(player, true)},
                               {"dailyTaskPoint", tasks["points"]},
                               {"dailyTaskRewardNum", tasks["boxes"].clone()}}));
}

Value mainTask(Request& request) {
    return withData(Value::of({{"mainTask", list(*request.player, false)}}));
}

Value claim(Request& request, const char* argument, bool isDaily) {
    const Player& player = *request.player;
    const std::string& id = request.args[argument].text();
    // The id comes from the client, so its family is checked before it is read as a task.
    if (records::familyOf(id) != TaskRecord::family) return failed(errors::badArguments);
    const TaskRecord& task = record<TaskRecord>(id);
    // Keeps a career task from being claimed as a daily one, which would mark it in the table that
    // is emptied each day.
    if (task.isDaily() != isDaily) return failed(errors::badArguments);
    if (isTaken(player, id, task)) return failed(errors::takenAlready);
    if (done(player, task) < task.num) return failed(errors::notYet);
    const Value tasks = player.part("tasks");
    tasks[isDaily ? "takenToday" : "taken"].set(id, true);
    if (isDaily) {
        tasks.set("points", tasks["points"].whole() + task.points);
        // Claiming is itself a deed: it advances tasks of the type "dailyTask".
        add(player, "dailyTask", 1);
    }
    const Value reward = giveReward(player, task.reward);
    return withData(withTotals(player, Value::of({{"reward", reward}})));
}

Value dailyTaskReward(Request& request) {
    return claim(request, "dailyTaskId", true);
}

Value mainTaskReward(Request& request) {
    return claim(request, "taskId", false);
}

Value dailyTaskPointReward(Request& request) {
    const Player& player = *request.player;
    const Value tasks = player.part("tasks"), boxes = tasks["boxes"];
    const Value& chests = records::table("global.liveness");
    // Chests count from 1, as the lists do, so 0 is refused.
    const int box = request.args["boxId"].whole();
    if (box < 1 || box > boxes.size()) return failed(errors::badArguments);
    if (boxes[box].truth()) return failed(errors::takenAlready);
    // Points are a threshold and aren't spent: with 60 of them a chest at 50 opens, and the 60
    // still count towards the next.
    if (tasks["points"].whole() < chests["liveness"][box].whole()) return failed(errors::notYet);
    boxes.set(box, true);
    const Value reward = giveReward(player, chests["rewardId"][box].text());
    return withData(withTotals(player, Value::of({{"reward", reward}})));
}

Value fresh() {
    return Value::of({{"ever", Value::of()}, {"taken", Value::of()}});
}

void grow(const Player& player) {
    for (const auto& [type, amount] : std::initializer_list<std::pair<const char*, int>>{
             {"clubGame", 3}, {"clubWin", 1}, {"pot", 12}, {"praise", 5}, {"openChest", 1}, {"grandGame", 1}})
        add(player, type, amount);
}

void entered(GameServer& server, const Player&) {
    // Called at each entry, but the server keeps a single watch, so the listener isn't added
    // again.
    server.keep<TaskWatch>();
}

void tell(GameServer& server, const Player& player) {
    // The result doesn't matter here, as the player is told the counts in any case.
    updateCounts(player);
    tellCounts(server, player);
}

void settled(const Settlement& match) {
    // A match from which nothing is learnt advances no task at all.
    if (!match.merit().learns()) return;
    // The mode's name is the front half of the type: "club" counts as "clubGame" and, if won,
    // "clubWin". Renaming a mode would cut its tasks off from their counters.
    const std::string mode = match.battle.mode.name;
    int fine = 0;
    for (const Value::Field& kind : match.praises().table()->fields()) fine += kind.value.whole();
    countTasks(match.player,
               {{mode + "Game", 1},
                {mode + "Win", match.isWon ? 1 : 0},
                {"pot", match.merit().potted},
                {"praise", fine}});
}

} // namespace

void countTasks(const Player& player, std::initializer_list<std::pair<std::string, int>> deeds) {
    // Zero is skipped, so a lost match leaves no entry for a win.
    for (const auto& [type, amount] : deeds)
        if (amount > 0) add(player, type, amount);
}

Feature featureOf_tasks() {
    return {
        .commands =
            {
                {"task.dailyTask", dailyTask},
                {"task.mainTask", mainTask},
                {"task.dailyTaskReward", dailyTaskReward},
                {"task.mainTaskReward", mainTaskReward},
                {"task.dailyTaskPointReward", dailyTaskPointReward},
            },
        .parts = {{"tasks", fresh, grow}},
        .newDay = newDay,
        .tell = tell,
        .entered = entered,
        .settled = settled,
    };
}
