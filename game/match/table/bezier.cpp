/*
 * Flattens a path of curves into one list of points, each with its direction and its distance from
 * the start, and moves arrows along that list by time. The constructor fills the list once; play
 * only queues a run, and the frame callback then makes, moves and retires its arrows. A run is
 * dropped when its arrows have all been made and none is left. Fading and clearing work on the
 * same runs.
 */
#include "game/match/table/bezier.h"

#include "framework/motion/transition.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int samples = 400; // of a stretch: finer than any arrow shows
constexpr double hideTime = 1;
constexpr char sheet[] = "res://ani/asset/game/act/act_master_01.plist";

Point mix(Point a, Point b, double t) {
    return {a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t};
}
} // namespace

Bezier::Bezier(const Agent& agent, NodePtr layer, const Value& path)
    : GameObject(agent), layer_(std::move(layer)) {
    for (int i = 1; i <= path.size(); ++i) add(path[i]);
    rtAgent->onFrame([this](double, double delta) {
        // Steps a copy: a listener of either event may call play or clear, which changes runs_
        // during the loop.
        for (const auto& run : std::vector(runs_)) step(*run, delta);
        std::erase_if(runs_, [](const auto& run) {
            return run->made == run->count &&
                   std::none_of(run->arrows.begin(), run->arrows.end(),
                                [](const NodePtr& arrow) { return arrow != nullptr; });
        });
    });
}

void Bezier::add(const Value& stretch) {
    std::vector<Point> ends;
    for (int i = 1; i + 1 <= stretch.size(); i += 2)
        ends.push_back({stretch[i].number(), -stretch[i + 1].number()});
    if (ends.size() < 2) return;
    // A later stretch leaves out its first sample, where the one before it ended.
    for (int i = points_.empty() ? 0 : 1; i <= samples; ++i) {
        // Points between points, until one is left.
        std::vector<Point> between = ends;
        // Half way, the x values 0, 10 and 40 become 5 and 25, then 15.
        for (; between.size() > 1; between.pop_back())
            for (size_t k = 0; k + 1 < between.size(); ++k)
                between[k] = mix(between[k], between[k + 1], 1.0 * i / samples);
        const Point at = between[0];
        if (points_.empty()) {
            points_.push_back({at, 0, 0});
            continue;
        }
        const Point3& last = points_.back();
        const double dx = at.x - last.at.x, dy = at.y - last.at.y, way = std::hypot(dx, dy);
        // Points that coincide are dropped, so lengths rise strictly, as the search in pointAt
        // needs.
        if (way > 0) points_.push_back({at, std::atan2(dy, dx), last.length + way});
    }
    if (points_.size() > 1) points_[0].rotation = points_[1].rotation;
}

const Bezier::Point3& Bezier::pointAt(double length) const {
    const auto found = std::lower_bound(points_.begin(), points_.end(), length,
                                        [](const Point3& point, double l) { return point.length < l; });
    return found == points_.end() ? points_.back() : *found;
}

void Bezier::play(const std::string& kind, int count, double speed, double spacing) {
    if (points_.size() < 2 || count <= 0 || speed <= 0) return;
    // Ends a fade at once, or the new arrows would fade and be cleared with the old.
    if (!fading_.isOver()) clear();
    const char* picture = kind == "arrowyellow" ? "arrow_yellow.png" : "arrow_blue.png";
    runs_.push_back(std::make_shared<Run>(Run{picture, count, speed, spacing, 0, 0, {}}));
}

void Bezier::step(Run& run, double delta) {
    run.time += delta;
    // With speed 200 and spacing 50 this is 0.25: after 0.6 seconds arrow 1 is at 70 and arrow 2
    // at 20.
    const double apart = run.spacing / run.speed; // seconds between two arrows, and before the first
    for (; run.made < run.count && run.time >= (run.made + 1) * apart; ++run.made)
        run.arrows.push_back(newImageRectWithAni(
            layer_, Animation::newWithPlist(sheet, {24, {}}, Animation::Actions::single), run.picture));
    for (size_t i = 0; i < run.arrows.size(); ++i) {
        // Arrived arrows leave an empty slot, so that an index still gives the arrow's number.
        if (!run.arrows[i]) continue;
        const int number = static_cast<int>(i) + 1;
        const double length = run.speed * (run.time - number * apart);
        if (length >= points_.back().length) {
            std::exchange(run.arrows[i], nullptr)->remove();
            arrivetarget(number);
            continue;
        }
        const Point3& point = pointAt(length);
        run.arrows[i]->setPosition(point.at.x, point.at.y);
        run.arrows[i]->setRotation(point.rotation);
        arrowmoving(number, point.at.x, point.at.y);
    }
}

void Bezier::pathSlowHide() {
    if (!fading_.isOver()) return;
    fading_ = transition::timePeriod(
        rtAgent, hideTime,
        [this](double part) {
            // Goes through the runs anew each time, so arrows made during the fade are dimmed too.
            for (const auto& run : runs_)
                for (const NodePtr& arrow : run->arrows)
                    if (arrow) arrow->setAlpha(1 - part);
        },
        [this] { clear(); });
}

void Bezier::clear() {
    fading_.cancel();
    for (const auto& run : std::exchange(runs_, {})) {
        for (const NodePtr& arrow : run->arrows)
            if (arrow) arrow->remove();
        run->arrows.clear();
        // A step still under way may hold this run: with no arrows left and none to make, it does
        // nothing more.
        run->made = run->count;
    }
}
