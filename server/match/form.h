// How strong a player is, as the server learns it from match to match. It chooses opponents by it, and lets the
// computer play so that either wins about every other match.
#pragma once

struct Form {
    double strength = -0.75; // as the computer's, -1 to 1; at first so low that most beginners win
    double best = strength;  // of late: who loses on purpose still meets somebody near it
    int matches = 0;
    bool hasWon = false;

    // The computer is kind to them: see mercy.h.
    bool isNew() const { return !hasWon && matches < 3; }

    // What a match against that strength tells.
    void learn(double other, bool won);
};
