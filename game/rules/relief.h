// The relief fund: who can't pay the club's smallest stake gets some chips, a few times a day.
#pragma once

#include "game/rules/records.h"

#include <string>

namespace relief {
// Who has fewer chips is broke.
inline int smallestStake() {
    return records::byID("10701001")["modeData"]["admission"][1][2].whole();
}

struct Claim {
    std::string reward;
    int wait = 0; // seconds since the one before
};
// The claims of a day count from 1.
inline int count() {
    return records::table("global.numeric.relief").size();
}
inline Claim claim(int number) {
    const Value& row = records::table("global.numeric.relief")[number];
    return {row[1].text(), row[2].whole()};
}
} // namespace relief
