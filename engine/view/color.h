// Colours from 0 to 1 with straight alpha: the canvas multiplies it in.
#pragma once

struct Color {
    double r = 1, g = 1, b = 1, a = 1;

    // Color::hex(0xFFD978)
    static constexpr Color hex(unsigned rgb, double alpha = 1) {
        return {((rgb >> 16) & 255) / 255.0, ((rgb >> 8) & 255) / 255.0, (rgb & 255) / 255.0, alpha};
    }
    constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
};
