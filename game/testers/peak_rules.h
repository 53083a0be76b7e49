// The peak challenge's rules: what pots are worth, and what misses cost. They know no table.
#pragma once

#include "engine/core/random.h"
#include "engine/core/value.h"

#include <string>

struct PeakRules {
    static constexpr int lives = 14, cost = 2; // of a shot without a pot, or one that pots the cue ball
    static constexpr int levels = 10,
                         mostBalls = 10; // on the table, the cue ball included, for the next level to come

    // What the cue adds: to every pot, and to those that follow another.
    struct CueBonus {
        double each = 0, following = 0;
    };

    void begin() { hasPotted_ = false; }
    // "red", "black", "colour" or "white", the cue ball.
    void pot(const std::string& kind, double score, const CueBonus& cue);
    // The balls lie. True: a colour ball has opened the next level, and so few are left that it may come.
    bool end(int onTable);

    bool isOver() const { return life <= 0; }
    double total() const { return runs + balls + cues; }

    int life = lives, run = 0;
    double runs = 0, balls = 0, cues = 0; // points

  private:
    bool hasPotted_ = false, isPassDue_ = false;
};

// One of the shares, which add up to 1: the key of a table, or the place in a list.
Value drawShare(const Value& shares, Random& random);
