// Loads ahead what a module will show.
#pragma once

#include "engine/core/removable.h"

#include <functional>
#include <string>
#include <vector>

// The loading groups of a module; none for one that needs no loading.
std::vector<std::string> loadingGroups(const std::string& moduleKey);

// Pictures, sounds and layouts of these groups, spread over frames for as long as the owner lives. `progress` is told after
// each one, with how many are done and how many there are; `done` when all are there. What the call before had loaded and
// this one doesn't name is let go.
void seriesLoad(Removable& owner, const std::vector<std::string>& groups,
                std::function<void(int count, int total)> progress, std::function<void()> done);
