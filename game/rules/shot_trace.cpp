/*
 * Records the way of each ball through a shot and judges it for praise at the end. begin() clears
 * the trace and notes the starting spots, add() appends each contact in the order it happened, and
 * end() closes the ways before it asks the levels. Beside the ways, meet() keeps the short chain
 * of balls that the shot ran through. The levels read fixed places in a way: point 0 is the start,
 * point 1 the first contact, point 2 the next.
 */
#include "game/rules/shot_trace.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double degree = std::numbers::pi / 180;

// In table units.
constexpr double unitsOfOne = 480, tableSize = 432, ballRadius = 13;
// Indexed by the pocket's number, as pots_ and the bits in isBeside() are.
constexpr double pockets[][2] = {{0, 240}, {0, -240}, {446, 232}, {446, -232}, {-446, -232}, {-446, 232}};

// The angle in degrees, from 0 to 180, whatever the turning direction. Rounding can push the
// cosine just past 1, where acos has no answer, hence the clamp; a vector without length gives 0.
double between(double ax, double ay, double bx, double by) {
    const double lengths = std::hypot(ax, ay) * std::hypot(bx, by);
    return lengths > 0 ? std::acos(std::clamp((ax * bx + ay * by) / lengths, -1.0, 1.0)) / degree : 0;
}

// Whether a pocket lies at the side of the table where that rail is.
bool isBeside(int rail, int pocket) {
    // One row for each rail, one bit for each pocket, pocket 0 being the lowest. Row 0 has bits 0,
    // 2 and 5: the three pockets whose y is positive.
    constexpr unsigned beside[] = {0b100101, 0b110000, 0b011010, 0b011010, 0b001100, 0b100101};
    return rail >= 0 && rail < 6 && (beside[rail] >> pocket & 1);
}

// The first row whose limit the value is below.
struct PraiseScale {
    double below;
    int points;
};
// Rows must rise in their limits. With {10, 3}, {20, 2}, {30, 1} a value of 15 gives 2, and 30
// gives 0 since no limit lies above it.
template <size_t N> int pointsOf(double value, const PraiseScale (&rows)[N]) {
    for (const PraiseScale& row : rows)
        if (value < row.below) return row.points;
    return 0;
}

int levelOf(int score) {
    return score > 5 ? 3 : score > 3 ? 2 : score > 1 ? 1 : 0;
}
} // namespace

ShotTrace::Point ShotTrace::spotOf(const pool::Physics& table, int ball) {
    const pool::Position at = table.getPosition(ball);
    return {at.x * unitsOfOne / pool::ONE, at.y * unitsOfOne / pool::ONE};
}

double ShotTrace::apart(Point a, Point b) {
    return std::hypot(a.x - b.x, a.y - b.y);
}

void ShotTrace::begin(const pool::Physics& table, const pool::Hit& hit, pool::Balls wanted, bool isBreak) {
    *this = {};
    hit_ = hit;
    sight_ = table.sight(hit.ax, hit.ay);
    wanted_ = wanted;
    isBreak_ = isBreak;
    // Pocket 0 exists, so the zeros from the reset would read as balls that fell.
    pots_.fill(-1);
    for (int ball = 0; ball < pool::BALLS; ++ball)
        ways_[static_cast<size_t>(ball)] = {{Mark::start, 0, spotOf(table, ball)}};
}

void ShotTrace::add(const pool::Physics& table, pool::Contact::Kind kind, int a, int b) {
    const auto mark = [&](int ball, Mark::Kind what, int other) {
        ways_[static_cast<size_t>(ball)].push_back({what, other, spotOf(table, ball)});
    };
    if (kind == pool::Contact::ball) {
        mark(a, Mark::ball, b);
        mark(b, Mark::ball, a);
        meet(a, b);
    } else if (kind == pool::Contact::cushion) {
        // Cushion numbers from 6 on are left out, which also keeps them from shifting the points
        // that the levels look at.
        if (b < 6) mark(a, Mark::cushion, b); // not for jaws
    } else if (a == 0) {
        isScratch_ = true;
    } else {
        mark(a, Mark::pocket, b);
        // A ball that wasn't wanted keeps its pocket mark but counts neither as a pot nor towards
        // a lucky shot.
        if (!isWanted(a)) return;
        pots_[static_cast<size_t>(a)] = b;
        ++potCount_;
    }
}

void ShotTrace::meet(int a, int b) {
    // The partner of a ball in this contact. It is -1 for a ball that took no part, as 0 is the
    // cue ball.
    const auto other = [a, b](int ball) { return a == ball ? b : b == ball ? a : -1; };
    const auto take = [&](int& place, int ball) {
        // Ball 0 is the cue ball just for first_ and second_. For the later places it means that
        // the ball before them isn't known yet, so they must not match it.
        if (place != 0 || (ball == 0 && &place != &first_ && &place != &second_)) return false;
        if (other(ball) < 0) return false;
        place = other(ball);
        return true;
    };
    // A contact fills at most one place, the first that fits. Contacts 0-3, 3-5 and 5-7 make
    // first_ 3, passed_ 5 and relay_ 7.
    take(first_, 0) || take(second_, 0) || take(passed_, first_) || take(alsoPassed_, first_) ||
        take(relay_, passed_);
}

// A way that ends before the point answers no, so callers may ask for any point without checking
// the length.
bool ShotTrace::is(int ball, size_t point, Mark::Kind kind) const {
    const Way& way = ways_[static_cast<size_t>(ball)];
    return point < way.size() && way[point].kind == kind;
}

double ShotTrace::cut() const {
    return between(hit_.ax, hit_.ay, sight_.tvx, sight_.tvy);
}

// The way of the cue ball after its first contact, as straight lines between marks. The last
// stretch is there only once end() has added the rest marks.
double ShotTrace::travel() const {
    double sum = 0;
    for (size_t i = 2; i < ways_[0].size(); ++i) sum += apart(ways_[0][i - 1].at, ways_[0][i].at);
    return sum;
}

int ShotTrace::laterContacts() const {
    int count = 0;
    for (size_t i = 2; i < ways_[0].size(); ++i) count += ways_[0][i].kind == Mark::ball;
    return count;
}

// How far the cue ball's second contact lies off the aim, seen from where it started. Pockets and
// rest don't count; without such a contact it is 0.
double ShotTrace::curve() const {
    const Way& way = ways_[0];
    for (size_t i = 2; i < way.size(); ++i)
        if (way[i].kind == Mark::ball || way[i].kind == Mark::cushion)
            return between(hit_.ax, hit_.ay, way[i].at.x - way[0].at.x, way[i].at.y - way[0].at.y);
    return 0;
}

Praise ShotTrace::end(const pool::Physics& table) {
    // Must come first: travel() needs the place of rest.
    for (int ball = 0; ball < pool::BALLS; ++ball)
        ways_[static_cast<size_t>(ball)].push_back({Mark::rest, 0, spotOf(table, ball)});
    if (isScratch_ || !isWanted(first_)) return {};
    if (isBreak_) return {PraiseKind::breakPraise, breakLevel(table)};
    if (potCount_ == 0) return {PraiseKind::balkPraise, balkLevel(table)};
    if (potCount_ > 1) return {PraiseKind::luckyPraise, 1};
    // The order decides, as the first with a level wins. Exactly one wanted ball has fallen by
    // now, and first_ is wanted.
    for (const Praise praise :
         {Praise{PraiseKind::tangentPraise, tangentLevel()}, Praise{PraiseKind::farPraise, farLevel()},
          Praise{PraiseKind::stopPraise, stopLevel()}, Praise{PraiseKind::hookPraise, hookLevel()},
          Praise{PraiseKind::passPraise, passLevel()}, Praise{PraiseKind::borrowPraise, borrowLevel()},
          Praise{PraiseKind::turningPraise, turningLevel()}})
        if (praise.level > 0) return praise;
    return spinPraise();
}

int ShotTrace::breakLevel(const pool::Physics& table) const {
    constexpr double lonely = 78;
    int count = 0, isolated = 0;
    for (int ball = 1; ball < pool::BALLS; ++ball) {
        if (!table.isOnTable(ball)) continue;
        ++count;
        bool isAlone = true;
        for (int other = 1; other < pool::BALLS; ++other)
            if (other != ball && table.isOnTable(other))
                isAlone = isAlone && apart(spotOf(table, ball), spotOf(table, other)) >= lonely;
        isolated += isAlone;
    }
    // Whole-number division: of 14 balls left, 28 / 3 = 9 must stand alone. That is worth 1
    // without a pot, 3 with one or two, and 4 from three on.
    if (isolated >= 2 * count / 3) return potCount_ == 0 ? 1 : potCount_ < 3 ? 3 : 4;
    return std::min(potCount_, 2);
}

int ShotTrace::balkLevel(const pool::Physics& table) const {
    constexpr pool::Balls black = 1u << 8;
    // The map's bits stand for balls that are gone, so they are turned round; 0xfffe drops the cue
    // ball.
    const pool::Balls left = ~table.getMapFlag() & 0xfffe, others = left & ~wanted_;
    if (others == 0) return 0;
    // What the other player may meet first.
    const pool::Balls targets = (others & ~black) ? others & ~black : black;
    // Looks all round from the cue ball in 484 directions; a single one that meets a target ends
    // the snooker.
    for (double angle = 0; angle < 2 * std::numbers::pi; angle += 0.013) {
        const pool::Sight seen = table.sight(static_cast<int>(std::cos(angle) * pool::ONE),
                                             static_cast<int>(std::sin(angle) * pool::ONE));
        if (seen.id > 0 && (targets >> seen.id & 1)) return 0;
    }
    return 2;
}

int ShotTrace::tangentLevel() const {
    // With no ball in sight there is no direction to compare, and 0 falls outside the range below.
    const double angle = sight_.id >= 0 ? cut() : 0;
    return isDirect() && angle > 80 && angle < 90 ? 1 : 0;
}

int ShotTrace::farLevel() const {
    if (!isDirect()) return 0;
    // Only after isDirect(), which makes sure that first_ has a pocket; otherwise the index could
    // be -1.
    const double(&hole)[2] = pockets[pots_[static_cast<size_t>(first_)]];
    const Point from = ways_[static_cast<size_t>(first_)][0].at;
    // From 518.4 table units on, measured from where the ball lay before the shot.
    return apart(from, {hole[0], hole[1]}) >= 1.2 * tableSize ? 2 : 0;
}

int ShotTrace::stopLevel() const {
    return isDirect() && travel() < 0.2 * ballRadius ? 2 : 0;
}

int ShotTrace::hookLevel() const {
    if (!is(0, 1, Mark::cushion) || !is(0, 2, Mark::ball)) return 0;
    if (is(first_, 2, Mark::pocket)) return 2;
    const Way& way = ways_[static_cast<size_t>(first_)];
    // Touching a rail next to the pocket on the way in still counts as a straight pot.
    return is(first_, 2, Mark::cushion) && is(first_, 3, Mark::pocket) && isBeside(way[2].what, way[3].what)
               ? 2
               : 0;
}

int ShotTrace::passLevel() const {
    return isPotted(passed_) ? 1 : isPotted(relay_) ? 3 : 0;
}

int ShotTrace::borrowLevel() const {
    return (is(first_, 2, Mark::ball) && isPotted(first_)) || isPotted(second_) ? 2 : 0;
}

int ShotTrace::turningLevel() const {
    // The opposite of the hook's rule: a rail beside the pocket is no bank. Off rail 4, pocket 0
    // earns 2 but pocket 2 nothing. With two rails the last must be beside the pocket and the
    // first must not.
    if (!isPlain() || !is(first_, 2, Mark::cushion)) return 0;
    const Way& way = ways_[static_cast<size_t>(first_)];
    const int rail = way[2].what;
    if (is(first_, 3, Mark::pocket)) return isBeside(rail, way[3].what) ? 0 : 2;
    const bool isOffTwo = is(first_, 3, Mark::cushion) && is(first_, 4, Mark::pocket);
    return isOffTwo && isBeside(way[3].what, way[4].what) && !isBeside(rail, way[4].what) ? 2 : 0;
}

Praise ShotTrace::spinPraise() const {
    const double angle = std::atan2(hit_.sy, hit_.sx) / degree;
    // Negative sy is above the middle of the ball, so top spin has the negative angles.
    const bool isTop = angle >= -150 && angle <= -30, isBack = angle >= 30 && angle <= 150;
    if (std::hypot(hit_.sx, hit_.sy) < pool::ONE / 3.0 || !isPlain() || sight_.id != first_) return {};
    const int later = std::min(laterContacts(), 3);
    if (isTop && isDirect()) {
        constexpr PraiseScale cuts[] = {{10, 3}, {20, 2}, {30, 1}};
        constexpr PraiseScale travels[] = {
            {0.1 * tableSize, 0}, {tableSize, 1}, {2 * tableSize, 2}, {1e9, 3}};
        return {PraiseKind::topSpinPraise,
                levelOf(pointsOf(cut(), cuts) + later + pointsOf(travel(), travels))};
    }
    if (!isBack || !isPotted(first_)) return {};
    // The -30 rules out cuts from 43 degrees on, as the other parts bring 16 at most.
    constexpr PraiseScale cuts[] = {{7, 3}, {14, 2}, {24, 1}, {43, 2}, {361, -30}};
    constexpr PraiseScale travels[] = {
        {0.1 * tableSize, 0}, {0.75 * tableSize, 1}, {1.5 * tableSize, 2}, {1e9, 3}};
    constexpr PraiseScale curves[] = {{45, 0}, {55, 5}, {95, 10}, {361, 0}};
    const int score = pointsOf(cut(), cuts) + later + pointsOf(travel(), travels) + pointsOf(curve(), curves);
    // Cut, contacts and travel bring at most 9, so 10 takes points for the curve, and 15 takes the
    // full 10 of them.
    if (score >= 10) return {PraiseKind::curvePraise, score >= 15 ? 3 : 1};
    return {PraiseKind::backSpinPraise, levelOf(score)};
}
