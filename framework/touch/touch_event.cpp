#include "framework/touch/touch_event.h"

#include "engine/view/display.h"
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

// The place of its stage, from the back; -1 for a node that is nowhere.
int depthOf(const std::weak_ptr<Node>& node) {
    const auto held = node.lock();
    const NodePtr shown = held ? held->display() : nullptr;
    if (!shown || !shown->stage()) return -1;
    const auto stages = display().getStages();
    const auto found = std::find_if(stages.begin(), stages.end(),
                                    [&](const StagePtr& one) { return one.get() == shown->stage(); });
    return found == stages.end() ? -1 : static_cast<int>(found - stages.begin());
}

// A dialog over a screen on which only some widgets take touches covers them: if it were locked as well, nothing could
// be touched any more.
bool isAbove(const std::weak_ptr<Node>& node, const TouchEvent::Allowed& allowed) {
    int top = -1;
    for (const std::weak_ptr<Node>& one : allowed) top = std::max(top, depthOf(one));
    return top >= 0 && depthOf(node) > top;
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
                     [&](const auto& lock) { return contains(*lock, target) || isAbove(target, *lock); })) {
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
