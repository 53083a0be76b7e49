// What a day brings, claimed over lines that refuse, stay silent or break, and by games that are killed meanwhile.
#include "game/frame/by_key.h"
#include "game/session/user_info.h"
#include "server/game/rewards.h"
#include "server/game/tasks.h"
#include "tests/journeys/journey.h"

namespace {
// Comes into the game on its own; the test calls come() again after a kill.
struct Claimant : Journey {
    Claimant() { come(); }
    // Whatever shows it is gone, and the game says what the server has.
    void settle() {
        // Twenty rounds of 0.7 seconds, about 14 in all, leave time for a new connection and a
        // repeated request. Reward frames are tapped away as they appear, since they would catch
        // the taps of the next claim.
        for (int i = 0; i < 20; ++i) {
            wait(0.7);
            for (const char* button : {"btn_frameTreasure", "btn_chestBoxReward_confirm"})
                if (sees(button)) tapAt(middle(*find(button)));
        }
        checkPurse();
    }
};

// One kind of claim. The command is the one whose answer is scripted, and the screen is a dialog
// if its key begins with D. prepare changes the server's record before that screen opens, ask taps
// for the claim, and count reads from the server how many were booked.
struct Claim {
    const char *cmd, *screen;
    void (*prepare)(Claimant& player);
    void (*ask)(Claimant& player);
    int (*count)(Claimant& player); // how often it was done
};

const Claim claims[] = {
    {"task.dailyTaskReward", "Dialog_task",
     [](Claimant& player) {
         // Four tasks get their counts, as the test asks four times and up to three of these
         // claims are booked.
         countTasks(player.kept(), {{"clubWin", 2}, {"clubGame", 3}, {"grandGame", 1}, {"praise", 5}});
     },
     [](Claimant& player) { // in the first row
         const char* list = "ver_taskFrame_dailyTask";
         player.tapIn(list, {player.find(list)->getLocalRect().width() - 90, 50});
     },
     [](Claimant& player) {
         return static_cast<int>(player.kept().part("tasks")["takenToday"].table()->fields().size());
     }},
    {"task.dailyTaskPointReward", "Dialog_task",
     [](Claimant& player) {
         countTasks(player.kept(), {{"clubGame", 1}});
         player.kept().part("tasks").set("points", 125);
     },
     [](Claimant& player) {
         const Value boxes = player.kept().part("tasks")["boxes"];
         // Finds the first box not yet taken, so each claim goes to a new one: with boxes 1 and 2
         // taken it taps the third.
         int next = 1;
         while (boxes[next].truth()) ++next;
         player.tapIn("cont_taskFrame_act_treasure_" + std::to_string(next), {0, 0});
     },
     [](Claimant& player) {
         const std::vector<Value>& boxes = player.kept().part("tasks")["boxes"].table()->list();
         return static_cast<int>(std::count(boxes.begin(), boxes.end(), Value(true)));
     }},
    {"reward.openRewardBox", "chestBox", [](Claimant&) {},
     [](Claimant& player) { player.tapIn("cont_chestBox_unit_chestBox_Copper", {144, 381}); },
     [](Claimant& player) { return player.kept().part("chests")["points"].whole(); }},
    {"props.useProps", "chestBox", [](Claimant&) {},
     [](Claimant& player) { player.tapIn("cont_chestBox_unit_chestBox_Copper", {236, 92}); },
     [](Claimant& player) { return player.kept().part("chests")["points"].whole(); }},
};
} // namespace

TEST_CASE("each claim is booked once or not at all, whatever becomes of its answer") {
    for (const Claim& claim : claims) {
        CAPTURE(std::string(claim.cmd));
        Claimant player;
        const auto open = [&] {
            claim.prepare(player);
            if (claim.screen[0] == 'D')
                openDialog(claim.screen, {1});
            else
                leaveFor(claim.screen);
            player.wait(3);
        };
        open();
        int before = claim.count(player);

        // Refused: the server books nothing, and the purse has to be as before.
        player.server->scripted = {{claim.cmd, failed(errors::notSaved)}};
        claim.ask(player);
        player.settle();
        CHECK(claim.count(player) == before);

        // An empty answer stands for a server that stays silent. The script is removed before the
        // line is cut, so the repeated request is handled in earnest, and it has to count once.
        player.server->scripted = {{claim.cmd, Value()}};
        claim.ask(player);
        player.wait(2);
        player.server->scripted = {};
        player.network->cut(); // it is asked again
        player.settle();
        CHECK(claim.count(player) == ++before);

        claim.ask(player);
        player.wait(0.015);
        player.network->cut(); // with the answer on its way
        player.settle();
        CHECK(claim.count(player) == ++before);

        claim.ask(player);
        player.wait(0.015);
        player.start(); // killed
        player.come();
        player.settle();
        // The game may have been killed before or after its request got through, so one more or
        // none are both right. Two would mean that it was booked twice.
        CHECK(claim.count(player) <= before + 1);
    }
}
