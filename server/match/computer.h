// How the computer plays a turn, for somebody who watches: it looks, aims past and back, and thinks longer at
// hard shots.
#pragma once

#include "engine/core/random.h"
#include "pool/ai.h"
#include "server/match/referee.h"

#include <vector>

// What a finger does to the table, as phones stream it.
struct Gesture {
    enum Kind { place, aim, spin };
    Kind kind;
    double at; // seconds from the turn's beginning
    int x, y;  // a spot of the cue ball, an aim, a spin
};

struct ComputerTurn {
    std::vector<Gesture> gestures; // in their order
    pool::Placed stroke;
    double strikeAt = 0;

    // All in that part of the time.
    void hurry(double part) {
        for (Gesture& one : gestures) one.at *= part;
        strikeAt *= part;
    }
};

// The computer's whole turn. Strengths reach from 1, who clears most open tables, through 0 to -1, who hardly hits a
// ball. The same chance gives the same turn.
pool::Placed strokeOf(const Referee& referee, const pool::Character& who, Random& random);

// `aim` is where the cue points now; who is kind lets the other win. The referee's table isn't touched.
ComputerTurn planTurn(const Referee& referee, const pool::Character& who, const pool::CueLimits& cue,
                      pool::Spot aim, Random& random, bool isKind = false);
