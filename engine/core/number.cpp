#include "engine/core/number.h"

#include "engine/core/value.h"

#include <charconv>
#include <cmath>

std::string numberText(double number, int digits) {
    char text[400];
    // Whole numbers are most of all that is written.
    if (std::fabs(number) < 1e14 && number == std::floor(number))
        return {text, std::to_chars(text, text + sizeof text, static_cast<long long>(number)).ptr};
    if (!std::isfinite(number)) return "0";
    return {text, std::to_chars(text, text + sizeof text, number, std::chars_format::general, digits).ptr};
}

std::string written(const Value& value) {
    const double number = value.number();
    if (!value.isNumber()) return value.text();
    const bool isWhole = number == std::floor(number) && std::fabs(number) <= 0x1p53;
    return isWhole ? std::to_string(static_cast<int64_t>(number)) : numberText(number, 14);
}
