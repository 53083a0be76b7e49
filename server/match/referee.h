// The judge of one table: balls, rules, and what either player has done so far. Knows no time and nobody's name.
#pragma once

#include "game/rules/shot_trace.h"
#include "pool/pots.h"
#include "pool/rules.h"

#include <array>

// What a player has done in a match.
struct Figures {
    int strokes = 0, fouls = 0;
    int potted = 0;   // of their own balls
    int ownBalls = 0; // of the player's group that are off the table, and the black that won
    pool::Runs runs;
    std::vector<Praise> praises; // that the strokes have deserved, in their order
};

class Referee {
  public:
    // Racks the balls for the player who breaks.
    Referee(const pool::Rules& rules, int first, const pool::Chance& chance);

    const pool::Physics& table() const { return table_; }
    const pool::Match& match() const { return match_; }
    const Figures& figures(int player) const { return figures_[player]; }
    bool isOver() const { return match_.winner != -1; }
    pool::Reason ending() const { return ending_; } // when it is over

    // Whether the shooter holds the cue ball and may put it there, as far as the line goes. Who has lost sight of
    // the table isn't held to it, but for the break: the phone doesn't know any more where the foul came from.
    bool mayPlace(const pool::Spot& spot, bool sawFoul = true) const;
    // Puts it there; false, and nothing changed, when it can't lie there.
    bool place(const pool::Spot& spot, bool sawFoul = true);

    struct Shot {
        bool played = false; // else nothing has changed
        double seconds = 0;  // until the balls rest
        pool::Reason reason{};
    };
    Shot strike(const pool::Hit& hit);
    pool::Reason timeOut();
    void giveUp(int player);

  private:
    // The balls roll until all lie; gives the seconds that takes.
    double roll(const pool::Hit& hit, pool::Contacts& contacts);
    void book(int player, const pool::Contacts& contacts, pool::Reason reason);

    pool::Rules rules_;
    pool::Physics table_;
    pool::Match match_;
    pool::Reason ending_{};
    std::array<Figures, 2> figures_;
};
