/*
 * Foretells what the cue ball meets first along an aim, and where it and a struck ball go from
 * there. Every ball, edge, edge end and pocket offers its distance to meets, which keeps the
 * nearest; the contact is then played out on balls made up for it, so the table itself doesn't
 * change.
 */
#include "pool/bed.h"
#include "pool/physics.h"

#include <utility>

namespace pool {

Sight Physics::sight(int ax, int ay) const {
    const Ball& cue = balls[0];
    // Half the divisor is added so that the shift rounds to the nearest: 383 gives 1, 384 gives 2.
    const auto places = [](int32_t v) { return (v + 128) >> 8; };
    const auto directions = [](int32_t v) { return (v + (1 << 13)) >> 14; };
    const Heading aim = headingOf(ax, ay);
    Sight seen{places(cue.x), places(cue.y), 0, 0, -1, 0, 0};
    if (aim.length == 0) return seen;

    const Way path{cue.x, cue.y, aim.x, aim.y};
    int32_t nearest = NEVER, nx = 0, ny = 0;
    const auto meets = [&](int32_t distance, int ball) {
        // Turns away NEVER too. At equal distances the one asked first stays: balls, then edges,
        // then pockets.
        if (distance >= nearest) return false;
        nearest = distance;
        seen.id = ball;
        return true;
    };
    for (int i = 1; i < BALLS; ++i)
        if (isOnTable(i)) meets(wayToPoint(path, balls[i].x, balls[i].y, 2 * cloth.radius), i);
    for (const Edge& e : EDGES) {
        if (meets(wayToEdge(path, e, cloth.radius), -1)) nx = e.nx(), ny = e.ny();
        for (const auto& [x, y] : {std::pair{e.x1, e.y1}, std::pair{e.x2, e.y2}}) {
            const int32_t distance = wayToPoint(path, x, y, cloth.radius);
            if (!meets(distance, -1)) continue;
            // An edge's end has no face, so the normal runs from it to the ball's centre at the
            // contact.
            const Heading n = headingOf(cue.x + part(distance, aim.x) - x, cue.y + part(distance, aim.y) - y);
            nx = n.x, ny = n.y;
        }
    }
    // A pocket clears the normal that an edge may have left, or the ball would seem to bounce.
    for (const Pocket& p : HOLES)
        if (meets(wayToPoint(path, p.x, p.y, p.radius), -1)) nx = ny = 0;
    if (nearest == NEVER) return seen;

    const int32_t x = cue.x + part(nearest, aim.x), y = cue.y + part(nearest, aim.y);
    seen.cx = places(x);
    seen.cy = places(y);
    if (seen.id >= 0) {
        const Heading line = headingOf(balls[seen.id].x - x, balls[seen.id].y - y);
        seen.tvx = directions(line.x);
        seen.tvy = directions(line.y);
        nx = line.x, ny = line.y;
    }
    // Only directions are kept, so any speed will do that is large enough to survive the rounding.
    constexpr int32_t speed = UNIT >> 4;
    Ball after, other;
    after.vx = part(speed, aim.x);
    after.vy = part(speed, aim.y);
    if (seen.id >= 0)
        collide(after, other, cloth, nx, ny);
    else if (nx != 0 || ny != 0)
        bounce(after, cloth, nx, ny);
    const Heading way = headingOf(after.vx, after.vy);
    // After a full hit hardly any speed may be left; its direction would be mere rounding, so cvx
    // and cvy stay 0.
    if (way.length > speed / 1000) {
        seen.cvx = directions(way.x);
        seen.cvy = directions(way.y);
    }
    return seen;
}

} // namespace pool
