#include "engine/core/number.h"

#include "engine/core/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace {
// Of longer numbers the rest no longer decides which double is the nearest.
constexpr int mostDigits = 40;

bool isDigit(std::string_view text, size_t at) {
    return at < text.size() && text[at] >= '0' && text[at] <= '9';
}

// Leaves `at` behind "e-12"; where no digit follows the letter, it is none of the number's.
int exponentAt(std::string_view text, size_t& at) {
    if (at >= text.size() || (text[at] != 'e' && text[at] != 'E')) return 0;
    size_t next = at + 1;
    const bool isNegative = next < text.size() && text[next] == '-';
    if (isNegative || (next < text.size() && text[next] == '+')) ++next;
    if (!isDigit(text, next)) return 0;
    int exponent = 0;
    for (; isDigit(text, next); ++next) exponent = std::min(exponent * 10 + (text[next] - '0'), 1'000'000);
    at = next;
    return isNegative ? -exponent : exponent;
}

// The digits as a whole number, times ten to that power.
double scaled(std::string_view digits, int power) {
    static constexpr double powers[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                        1e8,  1e9,  1e10, 1e11, 1e12, 1e13, 1e14, 1e15,
                                        1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};
    if (digits.size() <= 15 && std::abs(power) <= 22) { // both are exact, so the result is the nearest one
        int64_t whole = 0;
        for (const char digit : digits) whole = whole * 10 + (digit - '0');
        const auto number = static_cast<double>(whole);
        return power < 0 ? number / powers[-power] : number * powers[power];
    }
    // Without a point, which is a comma where the phone's language has one.
    char text[mostDigits + 16];
    std::snprintf(text, sizeof text, "%.*se%d", static_cast<int>(digits.size()), digits.data(), power);
    return std::strtod(text, nullptr);
}
} // namespace

// std::from_chars reads no such numbers in the library of phones.
size_t readNumber(std::string_view text, double& number) {
    char digits[mostDigits];
    size_t at = text.substr(0, 1) == "-", count = 0;
    int power = 0;
    bool hasDigit = false, isFraction = false;
    for (; isDigit(text, at) || (!isFraction && at < text.size() && text[at] == '.'); ++at) {
        if (text[at] == '.') {
            isFraction = true;
            continue;
        }
        hasDigit = true;
        const bool isKept = count < mostDigits;
        power += (isKept ? 0 : 1) - (isFraction ? 1 : 0);
        if (isKept && (count > 0 || text[at] != '0')) digits[count++] = text[at];
    }
    if (!hasDigit) return 0;
    power += exponentAt(text, at);
    const double size = count > 0 ? scaled({digits, count}, power) : 0;
    number = text[0] == '-' ? -size : size;
    return at;
}

std::string numberText(double number, int digits) {
    char text[400];
    // Whole numbers are most of all that is written.
    if (std::fabs(number) < 1e14 && number == std::floor(number))
        return {text, std::to_chars(text, text + sizeof text, static_cast<long long>(number)).ptr};
    if (!std::isfinite(number)) return "0";
    // iPhones' library has no std::to_chars for these. A comma is the point of the phone's language.
    const int length = std::snprintf(text, sizeof text, "%.*g", digits, number);
    std::replace(text, text + length, ',', '.');
    return {text, text + length};
}

std::string written(const Value& value) {
    const double number = value.number();
    if (!value.isNumber()) return value.text();
    const bool isWhole = number == std::floor(number) && std::fabs(number) <= 0x1p53;
    return isWhole ? std::to_string(static_cast<int64_t>(number)) : numberText(number, 14);
}
