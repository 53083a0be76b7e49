/*
 * Converts points between the four frames and sorts points of spin into areas. Neighbouring frames
 * have direct formulas; physics reaches ccs and dravik by way of the table. The two directions of
 * a pair undo each other, except that table2physics rounds up, so a trip through physics can move
 * a point by less than one physics unit.
 */
#include "game/frame/formula.h"

#include "game/frame/define.h"

#include <cmath>

namespace formula {
double distance(double x1, double y1, double x2, double y2) {
    return std::hypot(x2 - x1, y2 - y1);
}

Point table2ccs(double x, double y) {
    return {x + XZERO, YZERO - y - HEIGHT};
}
Point ccs2table(double x, double y) {
    return {x - XZERO, YZERO - y - HEIGHT};
}
Point table2physics(double x, double y) {
    return {std::ceil(x / VSCALE * ONE), std::ceil(y / VSCALE * ONE)};
}
Point physics2table(double x, double y) {
    return {x * VSCALE / ONE, y * VSCALE / ONE};
}
Point dravik2table(double x, double y) {
    return {x - XZERO, YZERO - y};
}
Point table2dravik(double x, double y) {
    return {x + XZERO, YZERO - y};
}
Point dravik2ccs(double x, double y) {
    return {x, y - HEIGHT};
}
Point ccs2dravik(double x, double y) {
    return {x, y + HEIGHT};
}

Point physics2ccs(double x, double y) {
    const Point p = physics2table(x, y);
    return table2ccs(p.x, p.y);
}
Point ccs2physics(double x, double y) {
    const Point p = ccs2table(x, y);
    return table2physics(p.x, p.y);
}
Point physics2dravik(double x, double y) {
    const Point p = physics2table(x, y);
    return table2dravik(p.x, p.y);
}
Point dravik2physics(double x, double y) {
    const Point p = dravik2table(x, y);
    return table2physics(p.x, p.y);
}

int getSpinArea(double x, double y) {
    if (std::hypot(x, y) < 0.2) return 5;
    // The diagonals go to 4 on the right, and to 1 or 3 on the left: 0.5, 0.5 gives 4, but -0.5,
    // 0.5 gives 3.
    if (x >= std::abs(y)) return 4;
    if (x < -std::abs(y)) return 2;
    return y < 0 ? 1 : 3;
}
} // namespace formula
