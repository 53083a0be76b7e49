#include "pool/bed.h"

#include <algorithm>
#include <cstdlib>

namespace pool {

namespace {

// A centre that passes a point by less than this (a hundredth of a pixel) leaves it alone. Balls that lie
// together can be pressed into each other by rounding, and must not meet when one of them leaves sideways.
constexpr int32_t GRAZE = 512;

// How far a jaw leans back, as part of UNIT: for each unit of the speed that drives into it, and at most.
constexpr int GIVE = 5;
constexpr int32_t MOST_LEAN = UNIT / 3;

struct Corner {
    int x, y;
};

// Each rail with the ends of its jaws, anticlockwise, as the cushions are numbered.
constexpr Corner rails[6][4] = {
    {{-24, 236}, {-30, 216}, {-399, 216}, {-418, 236}},
    {{-452, 206}, {-432, 186}, {-432, -186}, {-452, -206}},
    {{-418, -236}, {-399, -216}, {-30, -216}, {-24, -236}},
    {{24, -236}, {30, -216}, {399, -216}, {418, -236}},
    {{452, -206}, {432, -186}, {432, 186}, {452, 206}},
    {{418, 236}, {399, 216}, {30, 216}, {24, 236}},
};

constexpr Edge edgeOf(int cushion, int rail, Corner from, Corner to) {
    const int32_t x1 = pixels(from.x), y1 = pixels(from.y), x2 = pixels(to.x), y2 = pixels(to.y);
    return {cushion, rail, x1, y1, x2, y2, headingOf(x2 - x1, y2 - y1)};
}

constexpr std::array<Edge, 18> outline() {
    std::array<Edge, 18> edges{};
    for (int rail = 0; rail < 6; ++rail) {
        const Corner(&c)[4] = rails[rail];
        edges[rail * 3] = edgeOf(6 + rail * 2, 1, c[0], c[1]);
        edges[rail * 3 + 1] = edgeOf(rail, 0, c[1], c[2]);
        edges[rail * 3 + 2] = edgeOf(7 + rail * 2, -1, c[2], c[3]);
    }
    return edges;
}

} // namespace

constexpr std::array<Edge, 18> EDGES = outline();

constexpr std::array<Pocket, 6> HOLES = {{
    {pixels(0), pixels(240), pixels(24)},
    {pixels(0), pixels(-240), pixels(24)},
    {pixels(446), pixels(232), pixels(28)},
    {pixels(446), pixels(-232), pixels(28)},
    {pixels(-446), pixels(-232), pixels(28)},
    {pixels(-446), pixels(232), pixels(28)},
}};

int32_t wayToPoint(const Way& way, int32_t x, int32_t y, int32_t radius) {
    const int32_t dx = x - way.x, dy = y - way.y;
    const int32_t along = dot(dx, dy, way.ux, way.uy);
    if (along <= 0) return NEVER;
    const int64_t aside = dot(dx, dy, way.uy, -way.ux);
    if (std::abs(aside) > radius - GRAZE) return NEVER;
    const auto half =
        static_cast<int32_t>(rootOf(static_cast<uint64_t>(int64_t{radius} * radius - aside * aside)));
    return std::max(0, along - half);
}

int32_t wayToEdge(const Way& way, const Edge& edge, int32_t radius) {
    const int32_t closing = -dot(way.ux, way.uy, edge.nx(), edge.ny());
    if (closing <= 0) return NEVER;
    const int32_t gap = dot(way.x - edge.x1, way.y - edge.y1, edge.nx(), edge.ny()) - radius;
    if (gap < -radius) return NEVER; // from behind
    const int64_t distance = gap > 0 ? int64_t{gap} * UNIT / closing : 0;
    if (distance > pixels(2000)) return NEVER;
    const int64_t x = way.x + part(distance, way.ux), y = way.y + part(distance, way.uy);
    const int32_t foot =
        dot(static_cast<int32_t>(x - edge.x1), static_cast<int32_t>(y - edge.y1), edge.along.x, edge.along.y);
    return foot >= 0 && foot <= edge.along.length ? static_cast<int32_t>(distance) : NEVER;
}

Heading faceOf(const Edge& e, int32_t x, int32_t y, int32_t vx, int32_t vy) {
    const int32_t foot = dot(x - e.x1, y - e.y1, e.along.x, e.along.y);
    if (foot <= 0) return headingOf(x - e.x1, y - e.y1);
    if (foot >= e.along.length) return headingOf(x - e.x2, y - e.y2);
    const int32_t closing = -dot(vx, vy, e.nx(), e.ny());
    const int32_t lean = static_cast<int32_t>(std::min<int64_t>(int64_t{closing} * GIVE, MOST_LEAN)) * e.rail;
    return headingOf((e.nx() >> 1) + (part(lean, e.along.x) >> 1),
                     (e.ny() >> 1) + (part(lean, e.along.y) >> 1));
}

uint32_t edgesWithin(int32_t x, int32_t y, int32_t reach) {
    if (std::abs(x) < HALF_LENGTH - reach && std::abs(y) < HALF_WIDTH - reach) return 0;
    const auto isNear = [x, y, reach](int32_t px, int32_t py) {
        const int64_t dx = x - px, dy = y - py;
        return dx * dx + dy * dy < int64_t{reach} * reach;
    };
    uint32_t found = 0;
    for (size_t k = 0; k < EDGES.size(); ++k) {
        const Edge& e = EDGES[k];
        const int32_t foot = dot(x - e.x1, y - e.y1, e.along.x, e.along.y);
        const bool beside = foot >= 0 && foot <= e.along.length;
        const bool touches = beside ? std::abs(dot(x - e.x1, y - e.y1, e.nx(), e.ny())) < reach
                                    : isNear(e.x1, e.y1) || isNear(e.x2, e.y2);
        if (touches) found |= 1u << k;
    }
    return found;
}

bool onBed(int32_t x, int32_t y, int32_t radius) {
    // Grazes and the table's own grid let a ball stand into a cushion by a hair.
    constexpr int32_t rounding = 1024;
    const int32_t least = radius - rounding;
    if (std::abs(x) <= HALF_LENGTH - least && std::abs(y) <= HALF_WIDTH - least) return true;

    // Beyond the rails' lines there is bed only before a pocket, between its jaws.
    const auto within = [x, y](int32_t px, int32_t py, int64_t reach) {
        const int64_t dx = x - px, dy = y - py;
        return dx * dx + dy * dy < reach * reach;
    };
    const auto hole = std::find_if(HOLES.begin(), HOLES.end(),
                                   [&](const Pocket& p) { return within(p.x, p.y, p.radius + pixels(30)); });
    if (hole == HOLES.end() || within(hole->x, hole->y, hole->radius - rounding)) return false;
    const bool behind = int64_t{x - hole->x} * hole->x + int64_t{y - hole->y} * hole->y > 0;
    if (behind) return false;
    return std::none_of(EDGES.begin(), EDGES.end(), [&](const Edge& e) {
        const int32_t foot = dot(x - e.x1, y - e.y1, e.along.x, e.along.y);
        const int32_t gap = dot(x - e.x1, y - e.y1, e.nx(), e.ny());
        const bool beside = foot >= 0 && foot <= e.along.length;
        const bool beyond = e.rail != 0 && gap < 0 && within(e.x1, e.y1, pixels(80));
        return beyond || (beside && gap < least) || within(e.x1, e.y1, least) || within(e.x2, e.y2, least);
    });
}

} // namespace pool
