// The easing curves of timeline keyframes.
#pragma once

// The codes that layout files use. A code without a curve is linear.
namespace easing {
enum Code {
    linear = 0,
    sineIn = 1,
    sineOut = 2,
    sineInOut = 3,
    quadIn = 4,
    quadOut = 5,
    quadInOut = 6, // steep in the middle
    cubicIn = 7,
    cubicOut = 8,
    backIn = 25,
    backOut = 26,
    backInOut = 27,
    bounceIn = 28,
    bounceOut = 29,
};

// How far a value is on its way at progress u (0 to 1). Back curves leave that range, and end near 1, not on
// it.
double ease(int code, double u);
} // namespace easing
