// Numbers as the game counts them, and as text.
#pragma once

#include <cmath>
#include <string>
#include <string_view>

class Value;

// Up to so many significant digits, as short as they allow: 3, 0.25, 1e+14. What is no number, or infinite,
// is "0". The same in every language of the phone.
std::string numberText(double number, int digits);

// The decimal number that a text begins with: "-2.5e3". Tells how many bytes it takes: none where no number begins,
// and then leaves `number` as it is. What is too large for a number is infinite. Also the same in every language.
size_t readNumber(std::string_view text, double& number);

// A text, or a number as text: ids and codes come as either. Whole numbers keep all their digits.
std::string written(const Value& value);

// 1, -1 or 0.
inline int sign(double n) {
    return (n > 0) - (n < 0);
}

inline bool epsEqual(double a, double b) {
    return std::fabs(a - b) < 0.000001;
}

// The decimal digit at a place, 0 for the units. Only for numbers from 0 up.
inline int digit(double number, int place) {
    return static_cast<int>(std::fmod(std::floor(number / std::pow(10, place)), 10));
}
