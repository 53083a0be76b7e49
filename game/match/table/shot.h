// What makes a stroke, in the whole numbers of the physics: see pool::Hit.
#pragma once

#include "game/frame/define.h"

// A direction on the table, of length ONE, y upwards.
struct Aim {
    int x = ONE, y = 0;
    bool operator==(const Aim&) const = default;
};

// Where the cue's tip meets the cue ball, up to ONE times the cue's factor from its middle: x to the right, y
// downwards, so that y above 0 is back spin.
struct Spin {
    int x = 0, y = 0;
    bool operator==(const Spin&) const = default;
};

// Nodes turn clockwise, the table's angles the other way.
Aim aimOfRotation(double radians);
double rotationOf(Aim aim);
