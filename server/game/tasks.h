// The tasks of the day and of the career.
#pragma once

#include "server/game/server.h"

#include <initializer_list>
#include <string>
#include <utility>

// The player has done something that tasks count, by `taskData.type` of their records: {{"clubGame", 1},
// {"pot", 7}}. The lobby's red point follows at once.
void countTasks(const Player& player, std::initializer_list<std::pair<std::string, int>> deeds);
