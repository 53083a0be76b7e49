/*
 * Reads the four goals and rewards of a treasure box, counts how many goals a player has reached,
 * and finds the record and the stage that belong to a city. The first three goals are measured
 * against points, the last against what was gathered.
 */
#include "game/rules/famous_box.h"

#include <algorithm>
#include <cstdlib>

void FamousBox::read(const Fields& field) {
    constexpr const char* names[] = {"1", "2", "3", "special"};
    for (size_t i = 0; i < goals.size(); ++i) {
        const std::string target = std::string("targetData.target_") + names[i];
        field(target + ".score", goals[i]);
        field(target + ".reward", rewards[i]);
    }
}

int FamousBox::level(double points, double gathered) const {
    // The last goal alone gives 4, even when the points reach none of the others.
    if (gathered >= goals[3]) return 4;
    return static_cast<int>(
        std::count_if(goals.begin(), goals.end() - 1, [&](double goal) { return points >= goal; }));
}

double FamousBox::worth(int level) const {
    return level > 0 ? goals[static_cast<size_t>(std::min(level, 3)) - 1] : 0;
}

const std::string& FamousBox::idOf(int city, int box) {
    return records::byID(records::idOf(101, city, 1))["linkData"]["famousBox"][box].text();
}

std::string FamousBox::stageOf(const std::string& levelId) {
    constexpr int scored[] = {2, 3, 5, 6}, puzzles[] = {1, 4, 7};
    if (levelId.size() != 8) return "";
    // Level 6 has one puzzle before it, so it takes scored[(6 - 1 - 1) % 4], which is stage 2.
    const int level = std::atoi(levelId.c_str() + 5), before = (level - 1) / ofBox;
    if (level < 1 || level > levels) return "";
    const int stage = level % ofBox == 0 ? puzzles[before % 3] : scored[(level - 1 - before) % 4];
    return levelId.substr(0, 5) + "00" + std::to_string(stage);
}
