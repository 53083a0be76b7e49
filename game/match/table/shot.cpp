/*
 * Both conversions negate y, so rotationOf undoes aimOfRotation up to rounding and whole turns.
 */
#include "game/match/table/shot.h"

#include <cmath>

Aim aimOfRotation(double radians) {
    const auto part = [](double value) { return static_cast<int>(std::ceil(value * ONE)); };
    return {part(std::cos(radians)), -part(std::sin(radians))};
}

double rotationOf(Aim aim) {
    return std::atan2(-aim.y, aim.x);
}
