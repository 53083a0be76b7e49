// What a finger can hit, in the coordinates of its touch node (y downwards).
#pragma once

#include <variant>

namespace ui {
struct Point {
    double x = 0, y = 0;
};

// Its edges belong to it.
struct Rect {
    double l = 0, t = 0, r = 0, b = 0;

    // Centred on the origin.
    static Rect ofSize(double w, double h) { return {-w / 2, -h / 2, w / 2, h / 2}; }
    bool test(Point p) const { return l <= p.x && p.x <= r && t <= p.y && p.y <= b; }
};

// Its rim does not belong to it.
struct Circle {
    double x = 0, y = 0, r = 0;

    static Circle ofRadius(double r) { return {0, 0, r}; }
    bool test(Point p) const { return (p.x - x) * (p.x - x) + (p.y - y) * (p.y - y) < r * r; }
};

// Everywhere.
struct ScreenMask {
    bool test(Point) const { return true; }
};

using Shape = std::variant<Rect, Circle, ScreenMask>;

inline bool test(const Shape& shape, Point p) {
    return std::visit([p](const auto& s) { return s.test(p); }, shape);
}
} // namespace ui
