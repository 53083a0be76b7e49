// A place on the ladder, and how matches and seasons move it.
#pragma once

#include "engine/core/value.h"

#include <algorithm>

// Level 15 is the lowest. Stars fill a level; the next one won begins the level above. At level 0 they only count.
struct LadderPlace {
    static constexpr int lowest = 15, crown = 61; // the first star of level 0

    int lv = lowest, star = 0;
    int starNum = 0; // all of them
    int streak = 0;  // matches won in a row

    static LadderPlace of(const Value& record);
    static LadderPlace with(int starNum);
    void write(const Value& record) const;

    // A win brings a star, from the second in a row on two; a loss takes one. Nobody falls from level 0, where the
    // stars make the rank.
    void play(bool isWon);
    // A new season begins a little lower down.
    void beginSeason() { *this = with(std::min(starNum, crown - 1) * 3 / 4); }

    // For whom players meet: see BattleMode.
    double standing() const { return starNum / 8.0; }

    static int starsOf(int lv) { return lv == 0 ? 0 : lv <= 5 ? 5 : lv <= 10 ? 4 : 3; }
};
