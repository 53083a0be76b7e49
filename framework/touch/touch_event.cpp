#include "framework/touch/touch_event.h"

#include "framework/touch/node.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace ui {
namespace {
constexpr double sampleTime = 0.005; // closer movements give wild velocities

bool contains(const TouchEvent::Allowed& allowed, const std::weak_ptr<Node>& node) {
    return std::any_of(allowed.begin(), allowed.end(), [&](const std::weak_ptr<Node>& one) {
        return !one.owner_before(node) && !node.owner_before(one);
    });
}
} // namespace

TouchEvent::TouchEvent(int pointIndex, Point at, double seconds, double designPerPixel)
    : index(pointIndex), x(at.x), y(at.y), time(seconds), start_(at), designPerPixel_(designPerPixel),
      sample_(at), sampled_(seconds) {}

double TouchEvent::moved() const {
    return (std::abs(x - start_.x) + std::abs(y - start_.y)) * designPerPixel_;
}

Point TouchEvent::localPosition() const {
    const auto node = target.lock();
    return node ? node->fromScreen({x, y}) : Point{x, y};
}

bool TouchEvent::capture(const std::shared_ptr<Node>& by, Handler handler) {
    target = by;
    if (overed_) return false;
    if (!std::all_of(locks_.begin(), locks_.end(),
                     [&](const auto& lock) { return contains(*lock, target); })) {
        exclude(); // who was pressed is released
        over();
        return false;
    }
    handler_ = std::move(handler);
    captured_ = true;
    return true;
}

void TouchEvent::exclude() {
    evUpdate_.clear();
    if (!std::exchange(exclusive_, true)) evExclude();
}

void TouchEvent::over() {
    captured_ = overed_ = true;
}

void TouchEvent::follow(Type kind, Point at, double seconds) {
    type = kind;
    x = at.x, y = at.y;
    time = std::max(time, seconds);
    if (const double delta = seconds - sampled_; delta > sampleTime) {
        vx = (x - sample_.x) / delta, vy = (y - sample_.y) / delta;
        sample_ = at, sampled_ = seconds;
    }
}

void TouchEvent::update() {
    if (overed_) return;
    // The handler may hand the touch on while it runs.
    if (const Handler handler = handler_) handler(*this);
    if (!exclusive_) evUpdate_(*this);
}

void TouchEvent::touchUp() {
    if (overed_) return;
    // Whoever listens is told even when the owner has just ended the touch: first the tap, then the release.
    if (const Handler handler = handler_) handler(*this);
    if (!exclusive_) evUpdate_(*this);
    over();
}
} // namespace ui
