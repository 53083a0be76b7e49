/*
 * Turns a map record into steps and plays strokes against them, adding up the score.
 * MasterMap::read fills the steps, each with its ideal stroke and rings; MasterPlay then carries
 * one table and one step index through the level, so strokes have to come in order. Contacts bring
 * points while the balls move, and whether the step is passed is settled once they rest.
 * idealTotal and firstBalls replay the ideal strokes on tables of their own.
 */
#include "game/rules/master_level.h"

#include "pool/rules.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double pictureRadius = 85; // of the outer ring as it is drawn
constexpr double rings[] = {0, 45 / pictureRadius, 65 / pictureRadius, 1};
constexpr double scaleLength = 480; // table units for ONE

enum class SpinArea { none, top, back, left, right };

// A negative y is the top: (0, -ONE) lies at -90 degrees. Top and back take 120 degrees each, the
// sides 60 each, and within a third of ONE of the middle it counts as no spin.
SpinArea areaOf(int x, int y) {
    if (std::hypot(x, y) < pool::ONE / 3.0) return SpinArea::none;
    const double angle = std::atan2(y, x) * 180 / std::numbers::pi;
    if (angle >= -150 && angle <= -30) return SpinArea::top;
    if (angle >= 30 && angle <= 150) return SpinArea::back;
    return std::abs(angle) > 150 ? SpinArea::left : SpinArea::right;
}

int powerOf(int force) {
    // Widened before the product, which could overflow an int. Forces are cut to whole points
    // here, before isRightPower compares them.
    return static_cast<int>(int64_t{force} * 99 / pool::T_PHYSICS.HIT_MAX);
}

} // namespace

// With a radius of 170 the rings reach 90, 130 and 170.
double MasterMap::Step::reach(int ring) const {
    return radius * rings[ring];
}

int MasterMap::Step::ringAt(double distance) const {
    for (int ring = 1; ring <= 3; ++ring)
        if (distance <= reach(ring)) return ring;
    return 0;
}

bool MasterMap::Step::wants(int ball, int pocket) const {
    return std::any_of(falls.begin(), falls.end(),
                       [&](const pool::Fall& fall) { return fall.ball == ball && fall.pocket == pocket; });
}

bool MasterMap::Step::isExact(const pool::Hit& hit) const {
    // Cross and dot product together give the angle between the two aims whatever their lengths,
    // with no jump at 180 degrees. The 1.0 makes them doubles before they can overflow.
    const double cross = 1.0 * hit.ax * ideal.ay - 1.0 * hit.ay * ideal.ax;
    const double dot = 1.0 * hit.ax * ideal.ax + 1.0 * hit.ay * ideal.ay;
    return std::abs(std::atan2(cross, dot)) * 180 / std::numbers::pi < rotationRange;
}

bool MasterMap::Step::isRightPower(const pool::Hit& hit) const {
    return std::abs(powerOf(hit.force) - powerOf(ideal.force)) <= powerRange;
}

bool MasterMap::Step::isRightSpin(const pool::Hit& hit) const {
    return areaOf(hit.sx, hit.sy) == areaOf(ideal.sx, ideal.sy);
}

void MasterMap::read(const Fields& field) {
    MapRecord::read(field);
    const Value &pots = field.at("potStack"), &stop = field.at("cueballStopStack"),
                &radii = field.at("ringradius"), &aims = field.at("rotationStack"),
                &forces = field.at("powerStack"), &spins = field.at("spinStack"),
                &lights = field.at("guideLight"), &areas = field.at("teachArea");
    for (int i = 1; i <= pots.size(); ++i) {
        Step step;
        for (int ball = 1; ball < pool::BALLS; ++ball)
            if (pots[i][ball].isNumber()) step.falls.push_back({ball, pots[i][ball].whole()});
        step.x = stop[i][1].whole();
        step.y = stop[i][2].whole();
        // A step without a radius of its own takes that of the first.
        step.radius = (radii[i].isNothing() ? radii[1] : radii[i]).number();
        step.ideal = {forces[i].whole(), aims[i][1].whole(), aims[i][2].whole(), spins[i][1].whole(),
                      spins[i][2].whole()};
        step.rotationRange = lights[i]["rotationRange"].number();
        step.powerRange = lights[i]["powerRange"].whole();
        step.teachArea = areas[i].whole();
        steps.push_back(std::move(step));
    }
    // Rings are numbered from the inside but the record's scores from the outside, so ringscore1
    // goes to ring 3 in both cases.
    isKick = field.at("kscore").isTable();
    const Value& score = field.at(isKick ? "kscore" : "score");
    cushion = score["cushionscore"].whole();
    pot = score["potscore"].whole();
    touch = score["touchScore"].whole();
    if (isKick) // in the order in which the ball leaves them; the middle one brings nothing
        ring = {0, score["ringscore2"].whole(), 0, score["ringscore1"].whole()};
    else
        ring = {0, score["ringscore3"].whole(), score["ringscore2"].whole(), score["ringscore1"].whole()};
    field.maybe("goal", goal);
}

int MasterMap::starsOf(int total) const {
    return static_cast<int>(
        std::count_if(goal.begin(), goal.end(), [&](int least) { return total >= least; }));
}

double MasterMap::progressOf(int total) const {
    return barProgress(total, goal[0], goal[1], goal[2]);
}

int MasterMap::idealTotal() const {
    MasterPlay play(*this);
    for (const Step& step : steps) play.strike(step.ideal);
    return play.total();
}

std::vector<int> MasterMap::firstBalls() const {
    std::vector<int> balls;
    pool::Physics table;
    table.init(spots, off);
    pool::Contacts contacts;
    for (const Step& step : steps) {
        // Looked up before the stroke, which moves the balls; the same table then carries on into
        // the next step.
        balls.push_back(table.sight(step.ideal.ax, step.ideal.ay).id);
        table.hit(step.ideal);
        table.run(contacts);
    }
    return balls;
}

KickCount::Event KickCount::next(const MasterMap::Step& step, double distance) {
    for (const Event event : {touched, inner, middle, outer}) {
        bool& told = told_[static_cast<size_t>(event)];
        // A ring is told once the ball is at its edge or beyond. With a radius of 170, a distance
        // of 135 and the touch already told, successive calls give inner, middle and then none.
        if (told || (event == touched ? !isTouched_ : distance < step.reach(event))) continue;
        told = true;
        return event;
    }
    return none;
}

MasterPlay::MasterPlay(const MasterMap& map) : map_(map) {
    // A table that can't be set up counts as over, so strike plays nothing on it. The map is held
    // by reference and must outlive this object.
    if (!table_.init(map.spots, map.off)) step_ = map.steps.size();
}

double MasterPlay::distanceOf(int ball) const {
    const pool::Position at = table_.getPosition(ball);
    // Needs an index within the steps, so strike measures before it moves on to the next one.
    const MasterMap::Step& step = map_.steps[step_];
    return std::hypot(at.x * scaleLength / pool::ONE - step.x, at.y * scaleLength / pool::ONE - step.y);
}

// A ball that has fallen is nowhere.
MasterPlay::Shot MasterPlay::strike(const pool::Hit& hit) {
    Shot shot;
    if (isOver() || !pool::canPlay({}, hit) || !table_.hit(hit)) return shot;
    const MasterMap::Step& step = map_.steps[step_];
    pool::Contacts all, contacts;
    int steps = 0;
    for (bool isMoving = true; isMoving; ++steps) {
        isMoving = table_.update(contacts);
        all.insert(all.end(), contacts.begin(), contacts.end());
        for (const pool::Contact& c : contacts) {
            if (c.kind == pool::Contact::cushion && c.a == 0) total_ += map_.cushion;
            if (c.kind == pool::Contact::pocket && step.wants(c.a, c.b)) total_ += map_.pot;
            if (c.kind == pool::Contact::ball && (c.a == 2 || c.b == 2)) kick_.touch();
        }
        if (!map_.isKick || !table_.isOnTable(2)) continue;
        // One step of the physics can carry the ball across several rings, so this asks until
        // nothing is left to tell.
        for (auto event = kick_.next(step, distanceOf(2)); event != KickCount::none;
             event = kick_.next(step, distanceOf(2))) {
            total_ += KickCount::worth(map_, event);
            shot.kicks.push_back({event, steps});
        }
    }
    shot.ring = step.ringAt(distanceOf(map_.isKick ? 2 : 0));
    shot.isPassed = pool::fellExactly(all, step.falls) && (!map_.isKick || kick_.isTouched());
    isPerfect_ = isPerfect_ && shot.isPassed && shot.ring == (map_.isKick ? 0 : 1);
    // After a failed stroke the step stays the same, but points already counted remain and
    // isPerfect_ can't become true again.
    if (!shot.isPassed) return shot;
    // In the kick city the rings were paid for as the ball left them.
    if (!map_.isKick) total_ += map_.ring[static_cast<size_t>(shot.ring)];
    ++step_;
    return shot;
}
