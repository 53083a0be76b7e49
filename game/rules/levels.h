// The player's levels, and the experience that matches bring.
#pragma once

struct PlayerLevel {
    int lv = 1;
    int exp = 0; // gathered since the last level

    // Experience for the next level; none is left at the last one, which gives 0 or less.
    int needExp() const;
    // Puts it in, over as many levels as it takes. Gives how many were gained.
    int add(int amount);
};

// The modes as messages and tables count them.
enum class MatchSystem { master = 1, club, famous, league, ladder, grand, phoneFee };

// `level` is the mode's city, room, scene, tier or session.
int matchExp(MatchSystem system, int level, bool isWon);
