// What the table's tests share: balls laid and struck in table pixels and degrees.
#pragma once

#include "pool/physics.h"
#include "pool/rules.h"

#include <cmath>
#include <initializer_list>
#include <numbers>
#include <random>
#include <stdexcept>

inline int places(double pixels) {
    return static_cast<int>(std::ceil(pixels / 480 * pool::ONE));
}

inline double pixelsOf(double place) {
    return place * 480 / pool::ONE;
}

struct Point {
    double x = 0, y = 0;
};

inline Point at(const pool::Physics& table, int ball) {
    const pool::Position p = table.getPosition(ball);
    return {pixelsOf(p.x), pixelsOf(p.y)};
}

inline double distance(Point a, Point b) {
    return std::hypot(a.x - b.x, a.y - b.y);
}

inline std::vector<int> spotsOf(std::initializer_list<Point> balls) {
    std::vector<int> spots;
    for (const Point& p : balls) {
        spots.push_back(places(p.x));
        spots.push_back(places(p.y));
    }
    return spots;
}

// Balls 0, 1 ... there; all others off the table.
inline pool::Physics laid(std::initializer_list<Point> balls) {
    pool::Physics table;
    if (!table.init(spotsOf(balls))) throw std::invalid_argument("these balls can't lie there");
    return table;
}

// Power in hundredths of a full bar, aim in degrees, spin as parts of the most.
inline bool strike(pool::Physics& table, double power, double degrees, double side = 0, double back = 0) {
    const double angle = degrees * std::numbers::pi / 180;
    return table.hit(static_cast<int>(power * 524.29), static_cast<int>(std::cos(angle) * pool::ONE),
                     static_cast<int>(std::sin(angle) * pool::ONE), static_cast<int>(side * pool::ONE),
                     static_cast<int>(back * pool::ONE));
}

// Each as chance sets it; the same ones in every run.
inline pool::Physics racked(unsigned number = 0) {
    pool::Physics table;
    if (!table.init(pool::rack(std::mt19937_64(number)))) throw std::logic_error("the rack doesn't fit");
    return table;
}
