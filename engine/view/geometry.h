// Points, boxes and transforms of the plane: design pixels, y downwards, angles in radians.
#pragma once

#include <cmath>

struct Point {
    double x = 0, y = 0;
};

struct Size {
    double width = 0, height = 0;
};

struct Box {
    double left = 0, top = 0, right = 0, bottom = 0;

    // Where something of this size lies in its node. Anchors run from -0.5 (the left or top edge is on the
    // origin) over 0 (centred) to 0.5.
    static Box anchored(Size size, double ax, double ay) {
        const double l = (-ax - 0.5) * size.width, t = (-ay - 0.5) * size.height;
        return {l, t, l + size.width, t + size.height};
    }
    double width() const { return right - left; }
    double height() const { return bottom - top; }
};

// x' = a x + c y + tx, y' = b x + d y + ty
struct Transform {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    // Scaled first, then turned (clockwise on the screen), then moved.
    static Transform of(Point position, Point scale, double rotation) {
        if (rotation == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
        const double cosine = std::cos(rotation), sine = std::sin(rotation);
        return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, position.x, position.y};
    }

    Point operator*(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

    // The inner transform first, then this one.
    Transform operator*(const Transform& inner) const {
        const Point t = *this * Point{inner.tx, inner.ty};
        return {a * inner.a + c * inner.b,
                b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,
                b * inner.c + d * inner.d,
                t.x,
                t.y};
    }

    // The way back. What a scale of 0 has flattened comes back to the origin.
    Transform inverse() const {
        const double det = a * d - b * c;
        if (det == 0 || !std::isfinite(det)) return {0, 0, 0, 0, 0, 0};
        Transform back{d / det, -b / det, -c / det, a / det, 0, 0};
        back.tx = -(back.a * tx + back.c * ty);
        back.ty = -(back.b * tx + back.d * ty);
        return back;
    }
};
