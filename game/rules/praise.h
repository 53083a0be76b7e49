// What fine shots bring in chips.
#pragma once

#include "game/rules/records.h"

#include <array>

// Of a match with so many praises of level 1 to 4. `bases` are the chips for a point, less in each of the four bands
// that a match's points fall into.
int praiseChips(const std::array<int, 4>& levels, const std::vector<double>& bases);
