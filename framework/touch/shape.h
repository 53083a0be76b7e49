// What a finger can hit, in the coordinates of its display node.
#pragma once

#include "engine/view/geometry.h"

#include <variant>

namespace ui {
// Its rim does not belong to it.
struct Circle {
    double x = 0, y = 0, r = 0;
};

// Everywhere.
struct ScreenMask {};

// The edges of a box belong to it. Turned inside out, a shape is hit by what lies outside.
struct Shape : std::variant<Box, Circle, ScreenMask> {
    using variant::variant;
    void setRevert(bool flag) { revert = flag; }
    bool revert = false;
};
inline void revertShape(Shape& shape) {
    shape.setRevert(!shape.revert);
}

inline bool test(const Box& b, Point p) {
    return b.left <= p.x && p.x <= b.right && b.top <= p.y && p.y <= b.bottom;
}
inline bool test(const Circle& c, Point p) {
    return (p.x - c.x) * (p.x - c.x) + (p.y - c.y) * (p.y - c.y) < c.r * c.r;
}
inline bool test(const ScreenMask&, Point) {
    return true;
}
inline bool test(const Shape& shape, Point p) {
    return std::visit([p](const auto& s) { return test(s, p); }, shape) != shape.revert;
}
} // namespace ui
