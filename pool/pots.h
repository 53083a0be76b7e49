// What modes and their server reckon from balls that fall.
#pragma once

#include "pool/physics.h"

#include <span>
#include <vector>

namespace pool {

// Runs of pots, as contests and stages pay for them. Of either kind the last run is the one that still grows;
// it may be empty. Those before it have two balls or more.
struct Runs {
    using Run = std::vector<int>; // of ball numbers

    std::vector<Run> shots{{}};   // without a miss between them
    std::vector<Run> numbers{{}}; // each with the number after the last one's; no miss ends them

    void pot(int ball); // 1 to 15
    void miss();        // a shot that potted nothing, or the cue ball
};

struct Fall {
    int ball, pocket;
};

// Whether just these balls fell in a shot, each into its pocket.
bool fellExactly(const Contacts& shot, std::span<const Fall> wanted);

} // namespace pool
