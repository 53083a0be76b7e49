/*
 * Raises a player's level as experience comes in, and looks up what a match brings.
 */
#include "game/rules/levels.h"

#include "game/rules/records.h"

#include <cstdio>

int PlayerLevel::needExp() const {
    return records::table("global.numeric.roleExp")[lv].whole(-1);
}

int PlayerLevel::add(int amount) {
    const int before = lv;
    exp += amount;
    while (exp >= needExp()) {
        // A level without a row gives -1, and without this check the loop would run on past the
        // last level.
        if (needExp() <= 0) {
            exp = 0;
            break;
        }
        exp -= needExp();
        ++lv;
    }
    return lv - before;
}

int matchExp(MatchSystem system, int level, bool isWon) {
    char row[16];
    // System 2 at level 3 is row "203" of section "2".
    std::snprintf(row, sizeof row, "%d%02d", static_cast<int>(system), level);
    const Value& section = records::table("global.numeric.exp")[std::to_string(static_cast<int>(system))];
    return section[row][isWon ? "winExp" : "loseExp"].whole();
}
