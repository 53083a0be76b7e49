// Whole-number arithmetic of the table. No floating point, nor anything that a compiler may round its own
// way.
#pragma once

#include <bit>
#include <cstdint>

namespace pool {

constexpr int32_t UNIT = 1 << 30; // length of a direction

// a * b, where b is a part of UNIT.
constexpr int32_t part(int64_t a, int32_t b) {
    return static_cast<int32_t>((a * b + (UNIT >> 1)) >> 30);
}

constexpr int32_t dot(int32_t x, int32_t y, int32_t ux, int32_t uy) {
    return static_cast<int32_t>((int64_t{x} * ux + int64_t{y} * uy + (UNIT >> 1)) >> 30);
}

// The square root, rounded down. Four divisions double the number of right digits each, the last step mends
// the last digit.
constexpr uint32_t rootOf(uint64_t n) {
    if (n == 0) return 0;
    const int shift = std::countl_zero(n) & ~1;
    const uint64_t m = n << shift;
    uint64_t u = 1 + (m >> 62);
    u = (u << 1) + (m >> 59) / u;
    u = (u << 3) + (m >> 53) / u;
    u = (u << 7) + (m >> 41) / u;
    u = (u << 15) + (m >> 17) / u;
    u >>= shift / 2;
    while (u * u > n) --u;
    return static_cast<uint32_t>(u);
}

struct Heading {
    int32_t x = 0, y = 0; // parts of UNIT; both 0 for a vector without length
    int32_t length = 0;
};

constexpr Heading headingOf(int32_t x, int32_t y) {
    const uint32_t size =
        static_cast<uint32_t>(x < 0 ? -int64_t{x} : x) | static_cast<uint32_t>(y < 0 ? -int64_t{y} : y);
    if (size == 0) return {};
    const int shift =
        std::countl_zero(size) - 1; // fills 31 bits, so that short vectors are as exact as long ones
    const int64_t wideX = shift >= 0 ? int64_t{x} << shift : x >> 1;
    const int64_t wideY = shift >= 0 ? int64_t{y} << shift : y >> 1;
    const int64_t length = rootOf(static_cast<uint64_t>(wideX * wideX + wideY * wideY));
    const auto turned = [length](int64_t v) { return static_cast<int32_t>(v * UNIT / length); };
    const int64_t plain = shift >= 0 ? (length + (int64_t{1} << shift >> 1)) >> shift : length * 2;
    return {turned(wideX), turned(wideY), static_cast<int32_t>(plain < INT32_MAX ? plain : INT32_MAX)};
}

} // namespace pool
