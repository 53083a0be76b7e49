// Whether something was earned: the one judge for prizes, experience and tasks, whatever the mode.
#pragma once

struct Battle;

struct Merit {
    static constexpr int fewPots = 3, fewStrokes = 3;

    int strokes = 0, potted = 0; // the player's own, not what the house has played meanwhile
    bool isWon = false, hasGivenUp = false;
    bool wasAway = false; // from most strokes: the house has played them

    // Whoever wins has potted some balls, and whoever gives up has tried to. Who is beaten before the first stroke has
    // played, too.
    bool hasPlayed() const {
        return isWon ? potted >= fewPots : !hasGivenUp || (potted > 0 && strokes >= fewStrokes);
    }
    // Who gives up at once learns nothing, nor does who lets the house win.
    bool learns() const { return !wasAway && (isWon || hasPlayed()); }
};

Merit meritOf(const Battle& battle, int seat);
