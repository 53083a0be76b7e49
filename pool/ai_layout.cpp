/*
 * Finds the shots that straight lines allow. A Layout copies the balls' places and a mask of those
 * on the table; taking or putting a ball changes only the mask. The searches share one path: a
 * range of directions for the ball that is met becomes a range of aims for the cue ball, and the
 * width of that range becomes the slack by which the results are sorted. The mouths of the pockets
 * are worked out once at startup from the bed's edges and holes.
 */
#include "pool/ai_layout.h"

#include "pool/bed.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace pool {

namespace {

using std::numbers::pi;
constexpr double thinnest = 0.97 * pi / 2; // no hand cuts a ball thinner

// A pocket's corners, as a ball on the bed sees them, its centre and radius.
struct Mouth {
    Point right, left, centre;
    double radius;
};

// Each mouth lies between the end of one rail and the start of the next: pocket 0 between rails 5
// and 0, pocket 1 between 2 and 3. The bed's coordinates are 256 times finer than the table's
// units, hence the division.
std::array<Mouth, POCKETS> mouthsOfBed() {
    constexpr int railBefore[POCKETS] = {5, 2, 4, 3, 1, 0}; // anticlockwise
    constexpr double inner = 256;
    const auto point = [](int32_t x, int32_t y) { return Point{x / inner, y / inner}; };
    std::array<Mouth, POCKETS> mouths;
    for (int i = 0; i < POCKETS; ++i) {
        const auto rail = [](int number) {
            // The result is used without a check, so EDGES must have an edge for each cushion from
            // 0 to 5.
            return *std::find_if(EDGES.begin(), EDGES.end(),
                                 [=](const Edge& e) { return e.cushion == number; });
        };
        const Edge right = rail(railBefore[i]), left = rail((railBefore[i] + 1) % 6);
        mouths[i] = {point(right.x2, right.y2), point(left.x1, left.y1), point(HOLES[i].x, HOLES[i].y),
                     HOLES[i].radius / inner};
    }
    return mouths;
}

const std::array<Mouth, POCKETS> mouths = mouthsOfBed();

// Where a ball begins to fall that comes from there.
Point brink(const Mouth& mouth, Point from) {
    // The point of the hole's rim that is nearest to where the ball comes from.
    return mouth.centre - towards(angleOf(mouth.centre - from)) * mouth.radius;
}

// The smallest angle that stands for the same direction.
double wrapped(double angle) {
    // Differences of angles can leave the half circle to either side: 350 degrees becomes -10.
    // Without this, a small error across the seam would look like a full turn.
    return std::remainder(angle, 2 * pi);
}

bool onBed(Point at) {
    return std::abs(at.x) <= reachX && std::abs(at.y) <= reachY;
}

bool has(Balls balls, int ball) {
    return balls >> ball & 1;
}

void easiestFirst(std::vector<Pot>& pots) {
    std::sort(pots.begin(), pots.end(), [](const Pot& a, const Pot& b) { return a.slack > b.slack; });
}

} // namespace

double dot(Point a, Point b) {
    return a.x * b.x + a.y * b.y;
}
double lengthOf(Point a) {
    return std::hypot(a.x, a.y);
}
double angleOf(Point a) {
    return std::atan2(a.y, a.x);
}
Point towards(double angle) {
    return {std::cos(angle), std::sin(angle)};
}

double chanceOf(const Pot& pot, double error) {
    // The share of a bell curve that lies within the slack to both sides: about 0.68 when the
    // slack equals the error, 0.95 when it is twice that.
    return std::erf(pot.slack / (error * std::sqrt(2.0)));
}

// The flag marks the balls that are missing, so it is turned round and cut to sixteen bits. Places
// are copied for missing balls too, so the mask has to be asked before a place is used.
Layout::Layout(const Physics& table)
    : balls(~table.getMapFlag() & 0xffff), ballRadius(table.getConstants().BALL_R) {
    for (int i = 0; i < BALLS; ++i) {
        const Position p = table.getPosition(i);
        spots[i] = {static_cast<double>(p.x), static_cast<double>(p.y)};
    }
}

bool Layout::isClear(Point from, Point to, Balls ignored) const {
    const Point way = to - from;
    const double square = dot(way, way);
    // Two balls touch when their centres are two radii apart; squared, that is four times the
    // radius squared, which saves the roots.
    const double least = 4 * ballRadius * ballRadius;
    for (int i = 0; i < BALLS; ++i) {
        if (!has(balls & ~ignored, i)) continue;
        const Point off = spots[i] - from;
        // The nearest point of the way, held between its ends, so a ball behind the start is
        // measured from the start. A way of no length counts as its starting point.
        const double along = square > 0 ? std::clamp(dot(off, way) / square, 0.0, 1.0) : 0;
        const Point gap = off - way * along;
        if (dot(gap, gap) < least) return false;
    }
    return true;
}

// A ball goes in when it clears both corners of the mouth and its centre comes over the hole.
Layout::Opening Layout::mouth(Point from, int pocket) const {
    const Mouth& m = mouths[pocket];
    const Point toCentre = m.centre - from;
    const double middle = angleOf(toCentre);
    const auto half = [](double size, double distance) {
        // From within that distance the sine has no angle, so a quarter turn stands in.
        return distance > size ? std::asin(size / distance) : pi / 2;
    };
    const auto edge = [&](Point corner, double side) {
        return wrapped(angleOf(corner - from) - middle) + side * half(ballRadius, lengthOf(corner - from));
    };
    const double hole = half(m.radius, lengthOf(toCentre));
    // The narrower limit counts on each side. With corners at 0.12 to both sides, a ball that
    // takes up 0.05 there and a hole of 0.06, the corners leave 0.07 and the hole 0.06, so the
    // width is 0.12.
    const double right = std::max(edge(m.right, 1), -hole);
    const double left = std::min(edge(m.left, -1), hole);
    return {middle + right, left - right};
}

bool Layout::isWayFree(int ball, int pocket) const {
    // The ball itself and the cue ball are left out, as both will have moved.
    return isClear(spots[ball], brink(mouths[pocket], spots[ball]), 1u | 1u << ball);
}

// Between the aims that send the ball to either edge of the opening, it goes through.
bool Layout::aimAt(Point cue, int ball, Opening opening, Pot& result) const {
    double aims[2];
    for (const int side : {0, 1}) {
        const double way = opening.right + side * opening.width;
        aims[side] = angleOf(touch(spots[ball], way) - cue);
        if (std::abs(wrapped(way - aims[side])) > thinnest) return false;
    }
    const Point met = touch(spots[ball], opening.middle());
    // The cue ball's centre must be able to get to the meeting point, which a ball close to a
    // cushion can prevent.
    if (!onBed(met) || !isClear(cue, met, 1u | 1u << ball)) return false;
    const double spread = wrapped(aims[1] - aims[0]);
    result.ball = ball;
    result.aim = aims[0] + spread / 2;
    result.slack = std::abs(spread) / 2;
    result.cut = wrapped(opening.middle() - result.aim);
    result.reach = lengthOf(met - cue);
    return true;
}

Point pocketAt(int pocket) {
    return mouths[pocket].centre;
}

std::vector<Pot> Layout::pots(Point cue, Balls wanted) const {
    std::vector<Pot> found;
    for (int ball = 1; ball < BALLS; ++ball) {
        if (!has(balls & wanted, ball)) continue;
        for (int pocket = 0; pocket < POCKETS; ++pocket) {
            // No ball comes back towards the cue ball.
            if (dot(mouths[pocket].centre - spots[ball], spots[ball] - cue) <= 0) continue;
            const Opening opening = mouth(spots[ball], pocket);
            Pot pot;
            if (opening.width <= 0 || !aimAt(cue, ball, opening, pot) || !isWayFree(ball, pocket)) continue;
            pot.pocket = pocket;
            pot.way = lengthOf(brink(mouths[pocket], spots[ball]) - spots[ball]);
            found.push_back(pot);
        }
    }
    easiestFirst(found);
    return found;
}

std::vector<Pot> Layout::combinations(Point cue, Balls wanted) const {
    std::vector<Pot> found;
    for (int last = 1; last < BALLS; ++last) {
        if (!has(balls & wanted, last)) continue;
        for (int pocket = 0; pocket < POCKETS; ++pocket) {
            const Opening opening = mouth(spots[last], pocket);
            if (opening.width <= 0 || !isWayFree(last, pocket)) continue;
            for (int first = 1; first < BALLS; ++first) {
                if (first == last || !has(balls & wanted, first)) continue;
                // Worked out backwards: the first ball plays the cue ball's part towards the last
                // one, and the aims found for it become the opening through which the real cue
                // ball must send it.
                Pot second, pot;
                const Point from = spots[first];
                if (!aimAt(from, last, opening, second) || std::abs(second.cut) > pi / 3 ||
                    !isClear(from, touch(spots[last], opening.middle()), 1u | 1u << first | 1u << last) ||
                    !aimAt(cue, first, {second.aim - second.slack, 2 * second.slack}, pot))
                    continue;
                pot.pocket = pocket;
                // A cut passes on only its cosine of the speed, so the way is stretched to ask for
                // more. The limit of 60 degrees above keeps this factor at 2 or less.
                pot.way = (second.reach + lengthOf(brink(mouths[pocket], spots[last]) - spots[last])) /
                          std::cos(second.cut);
                found.push_back(pot);
            }
        }
    }
    easiestFirst(found);
    return found;
}

std::vector<Pot> Layout::banks(Point cue, Balls wanted, double bounce) const {
    constexpr double width = 0.02; // of a mouth seen from afar
    std::vector<Pot> found;
    for (int ball = 1; ball < BALLS; ++ball) {
        if (!has(balls & wanted, ball)) continue;
        for (int pocket = 0; pocket < POCKETS; ++pocket) {
            // The ball arrives from a rail and not from where it lies, so the brink is taken as
            // seen from the middle of the table.
            const Point goal = brink(mouths[pocket], {});
            for (const double way : aimsOffRails(spots[ball], goal, bounce)) {
                Pot pot;
                if (!aimAt(cue, ball, {way - width / 2, width}, pot)) continue;
                pot.pocket = pocket;
                // An estimate that allows for the detour over the rail.
                pot.way = 1.5 * lengthOf(goal - spots[ball]) + reachY;
                found.push_back(pot);
            }
        }
    }
    easiestFirst(found);
    return found;
}

// Tries imaginary cue balls 10 radii from the meeting point, straight behind it and at two cuts to
// either side. One wide pocket with all five free already gives 5 sides, more than the 3 that
// count as full ease, and the search stops there.
double Layout::ease(int ball) const {
    constexpr double enough = 3;               // sides
    constexpr double aside[] = {0, 0.45, 0.9}; // tangents of the cuts looked at
    const double away = 10 * ballRadius;
    const Balls own = 1u | 1u << ball;
    double sides = 0;
    const Point from = spots[ball];
    for (int pocket = 0; pocket < POCKETS && sides < enough; ++pocket) {
        const Opening opening = mouth(from, pocket);
        if (opening.width <= 0.01) continue;
        const Point way = towards(opening.middle());
        const Point met = from - way * (2 * ballRadius);
        if (!onBed(met) || !isWayFree(ball, pocket)) continue;
        const double width = std::min(1.0, opening.width / 0.06);
        for (const double tangent : aside) {
            for (const double side : {-away * tangent, away * tangent}) {
                const Point cue = met - way * away + Point{-way.y, way.x} * side;
                // Straight behind, both sides are the same spot, so each counts half.
                if (onBed(cue) && isClear(cue, met, own)) sides += tangent == 0 ? width / 2 : width;
            }
        }
    }
    return std::min(1.0, sides / enough);
}

// A rail is left at the slope that the bounce makes of the slope before it.
std::array<double, 4> aimsOffRails(Point from, Point to, double bounce) {
    // The order is far and near short rail, then the two long ones, positive side first.
    std::array<double, 4> aims;
    for (int i = 0; i < 4; ++i) {
        const bool end = i < 2; // the short rails
        const double rail = (i % 2 == 0 ? 1 : -1) * (end ? reachX : reachY);
        const double before = std::abs(rail - (end ? from.x : from.y));
        const double after = std::abs(rail - (end ? to.x : to.y));
        const double aside = end ? to.y - from.y : to.x - from.x;
        // From 100 before the rail to 50 after it, 60 aside and with a bounce of 0.5, the rail is
        // met at 60 * 100 / 125 = 48. The slope is 0.48 before and 12 / 50 = 0.24 after, which is
        // half. The lower limit of 1 prevents a division by zero when both points lie on the rail.
        const double along = aside * before / std::max(1.0, before + bounce * after);
        aims[i] = angleOf(end ? Point{rail - from.x, along} : Point{along, rail - from.y});
    }
    return aims;
}

} // namespace pool
