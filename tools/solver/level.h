// What shall happen on a table, as the solver reads it; main.cpp tells the words.
#pragma once

#include "pool/ai_solver.h"

#include <istream>
#include <optional>
#include <vector>

struct Level {
    struct Shot {
        pool::Wish wish;
        std::optional<pool::Hit> stroke; // known already
    };

    std::vector<int> spots = std::vector<int>(2 * pool::BALLS);
    unsigned off = 0xffff;
    std::vector<Shot> shots;
};

// False, and the line is told, when there is one that can't be read.
bool read(std::istream& in, Level& level);
