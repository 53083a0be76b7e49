// A ball's orientation.
#pragma once

#include "pool/ball.h"

namespace pool {

// A unit quaternion in parts of UNIT.
struct Turn {
    int32_t w = UNIT, x = 0, y = 0, z = 0;

    // How a ball of that radius turns in a step.
    static Turn of(const Ball& ball, int32_t radius);
    // A little askew, by the ball's number, as a hand leaves racked balls.
    static Turn racked(int number);

    // First the other, then this.
    Turn operator*(const Turn& other) const;
};

} // namespace pool
