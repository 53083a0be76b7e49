// Finds strokes for what a level, a video or a lesson wants to happen on a table.
#pragma once

#include "pool/ai_planner.h"

namespace pool {

struct Wish {
    static constexpr int any = -1;

    struct Rest {
        int ball;
        Spot middle;
        int radius;
        bool isOutside = false; // it has to leave that circle instead
    };
    enum class Side { any, top, back, left, right };

    // What has to happen in this order, whatever lies between; b may be `any`, speeds aren't looked at. A
    // ball that isn't told to fall here must not fall.
    Contacts course;
    Contacts also;           // the same, at any time
    std::vector<Rest> rests; // where balls have to end

    double leastForce = 0.05, mostForce = 1; // parts of HIT_MAX
    double mostSpin = 1;                     // parts of ONE
    Side side = Side::any;                   // of the spin; with one there is some
    double hand = 1;                         // how many times the errors of a careful one
};

struct Stroke {
    Hit hit;
    double steadiness =
        0;           // how many in one of a hand's slightly wrong strokes do it too; 0: it isn't a solution
    double miss = 0; // how far from the wish, 0 for a solution; only good for comparing
};

// The steadiest stroke first, each unlike the others; only the nearest miss when there is no solution. Looks
// at about so many strokes: 20000 take a second or two.
std::vector<Stroke> solve(const Physics& table, const Wish& wish, int strokes, const Chance& chance);

// How far a stroke is from the wish, 0 when it does what was wished.
double missOf(const Physics& table, const Wish& wish, const Hit& hit);

} // namespace pool
