/*
 * Turns the drags of a node into a scroll position, which lives outside and is reached through
 * settings.getPosition and settings.setPosition. A finger goes through begin, drag and release;
 * then coast has each frame call step until the position rests within the range or on a pin. On
 * the way pull draws it to an aim, and roll lets it run on under friction. Callbacks may remove
 * the node or start another scroll, so the methods that tell of a movement hold shared_from_this
 * and ask node() again before an event.
 */
#include "framework/touch/scroll.h"

#include "engine/core/number.h"
#include "framework/touch/tree.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <numbers>

namespace ui {
namespace {
constexpr double flickTime = 0.1; // seconds before a release that tell how fast the finger was
constexpr double restVelocity = 50, restDistance = 1;
} // namespace

// The node must already belong to a shared_ptr, or node() finds none. The link is weak because the
// node owns its Scroll.
Scroll::Scroll(Node& node) : node_(node.weak_from_this()) {}

Scroll::~Scroll() {
    stopListening();
    // After stopListening(), which starts a fling when a drag was under way: its frames would call
    // a Scroll that is gone.
    fling_.cancel(), move_.cancel();
}

void Scroll::listen(Scrolling scrolling) {
    assert(scrolling.getPosition && scrolling.setPosition);
    settings = std::move(scrolling);
    if (!settings.rtAgent) settings.rtAgent = touches().agent();
    std::sort(settings.pinlist.begin(), settings.pinlist.end());
    // Pin numbers count in the old list. A fling under way chooses its pin again on the next
    // frame.
    targetPin_ = reportedPin_ = 0;
    if (const auto n = node(); n && !listens())
        drags_ = {n->evDragBegin.add([this](Node&, TouchEvent& touch) { begin(touch); }),
                  n->evDragging.add([this](Node&, TouchEvent& touch) { drag(touch); }),
                  n->evDragEnd.add([this](Node&, TouchEvent& touch) { release(touch); })};
    // Its range has changed under it.
    if (const double position = settings.getPosition(); !dragged_ && held(position) != position) coast();
}

void Scroll::stopListening() {
    for (Handle& handle : std::exchange(drags_, {})) handle.cancel();
    // No evDragEnd will reach this Scroll any more, so the way back starts here.
    if (std::exchange(dragged_, false)) coast();
}

std::shared_ptr<Node> Scroll::node() const {
    const auto node = node_.lock();
    return node && !node->isRemoved() ? node : nullptr;
}

double Scroll::touchPosition(const TouchEvent& touch) const {
    const auto n = node();
    const Point p = n ? n->fromScreen({touch.x, touch.y}) : Point{};
    return -(settings.axis == Scrolling::Axis::x ? p.x : p.y);
}

double Scroll::held(double position) const {
    return std::max(settings.minValue, std::min(position, settings.maxValue));
}

double Scroll::elastic(double position) const {
    const double bound = settings.elasticBound, inside = held(position);
    if (inside == position || bound <= 0) return inside;
    // The further out, the less it gives: with a bound of 300, a finger 300 past the end shows 2 *
    // 300 / pi * atan(1) = 150.
    return inside + 2 * bound / std::numbers::pi * std::atan((position - inside) / bound);
}

// Where the finger would have to be for it.
double Scroll::unelastic(double position) const {
    const double bound = settings.elasticBound, inside = held(position);
    if (inside == position || bound <= 0) return inside;
    // Undoes elastic(): 150 shown gives 0.5, and 300 * tan(pi / 4) is 300 again. The clamp keeps
    // the tangent finite.
    const double part = std::clamp((position - inside) / bound, -0.99, 0.99);
    return inside + bound * std::tan(part * std::numbers::pi / 2);
}

void Scroll::begin(const TouchEvent& touch) {
    fling_.cancel();
    velocity_ = 0;
    dragged_ = true;
    // Content caught beyond an end stays where it is; without unelastic() the first drag() would
    // squeeze it twice and make it jump.
    startPosition_ = unelastic(settings.getPosition());
    startTouch_ = touchPosition(touch);
    track_ = {{touch.time, settings.getPosition()}};
}

void Scroll::drag(const TouchEvent& touch) {
    // It may listen only since the middle of a drag.
    if (!dragged_) begin(touch);
    const double position = elastic(touchPosition(touch) - startTouch_ + startPosition_);
    if (touch.type != TouchEvent::Type::time) {
        // After a rest longer than flickTime the up leaves only its own sample, and
        // fingerVelocity() gives 0.
        std::erase_if(track_, [&](const Sample& s) { return touch.time - s.time > flickTime; });
        track_.push_back({touch.time, position});
    }
    place(position);
}

void Scroll::release(const TouchEvent& touch) {
    const auto self = shared_from_this();
    drag(touch);
    dragged_ = false;
    const auto n = node();
    if (!n) return;
    // A cancelled touch doesn't fling. zeroBounce_ counts only without pins, as with them the
    // velocity tells which is next. Even at velocity 0, coast() brings back what is out of range.
    const bool flung = touch.type == TouchEvent::Type::up && (!n->zeroBounce_ || !settings.pinlist.empty());
    velocity_ = flung ? fingerVelocity() : 0;
    coast();
}

double Scroll::fingerVelocity() const {
    const Sample &first = track_.front(), &last = track_.back();
    if (last.time <= first.time) return 0;
    const double velocity = (last.position - first.position) / (last.time - first.time);
    return std::clamp(velocity, -settings.maxVelocity, settings.maxVelocity);
}

bool Scroll::isMoving() const {
    return !fling_.isOver() && std::abs(velocity_) > restVelocity;
}

void Scroll::place(double position) {
    const auto self = shared_from_this();
    settings.setPosition(position);
    if (const auto n = node()) n->evScroll(*n, position);
    if (settings.pinlist.empty()) return;
    const int pin = settings.nearestPin
                        ? settings.nearestPin(position, dragged_ ? fingerVelocity() : velocity_)
                        : nearestPin(position);
    if (const auto n = node(); n && std::exchange(reportedPin_, pin) != pin) n->evScrollPin(*n, pin);
}

void Scroll::coast() {
    targetPin_ = 0;
    if (!fling_.isOver()) return;
    fling_ = settings.rtAgent->onFrame([this](double, double delta) { step(delta); });
}

void Scroll::step(double delta) {
    const auto self = shared_from_this();
    double position = settings.getPosition();
    if (!settings.pinlist.empty() && targetPin_ == 0) {
        targetPin_ = nextPin(position);
        if (const auto n = node()) n->evScrollPin(*n, targetPin_);
        // The listener may have ended the fling by a jump; going on would overwrite the position
        // that it set.
        if (!node() || fling_.isOver()) return;
    }
    const double aim =
        targetPin_ > 0 ? settings.pinlist[static_cast<size_t>(targetPin_ - 1)] : held(position);
    if (targetPin_ > 0 || aim != position)
        pull(position, aim, delta);
    else
        roll(position, delta);
    const double bound = std::max(0.0, settings.elasticBound);
    const double limited = std::max(settings.minValue - bound, std::min(position, settings.maxValue + bound));
    if (std::exchange(position, limited) != limited) velocity_ = 0;

    // Exact comparison works: roll() brings the velocity down to exactly 0, and pull() sets both
    // values at rest.
    const bool ended = velocity_ == 0 && (targetPin_ > 0 ? aim : held(position)) == position;
    if (ended) fling_.cancel();
    place(position);
    if (const auto n = node(); n && ended) n->evScrollEnd(*n, 0);
}

void Scroll::roll(double& position, double delta) {
    position += velocity_ * delta;
    // At 600, with friction 1000 and 0.1 s, it moves by 60 and keeps 500. The max stops friction
    // from turning it round.
    velocity_ = sign(velocity_) * std::max(0.0, std::abs(velocity_) - settings.friction * delta);
}

// A spring that is damped so that it comes to rest on its aim without swinging.
void Scroll::pull(double& position, double aim, double delta) {
    const double w = std::sqrt(std::max(0.0, settings.elasticRatio)), fade = std::exp(-w * delta);
    const double off = position - aim, push = velocity_ + w * off;
    // The exact solution over delta, so a long frame doesn't make it swing. From rest, 100 off,
    // with w = 10 and 0.1 s: push is 1000, next (100 + 100) / e = 73.6.
    double next = (off + push * delta) * fade;
    velocity_ = (velocity_ - w * push * delta) * fade;
    const double latest = std::max(0.0, std::abs(off) - settings.minElasticVelocity * delta);
    // Near its aim the spring gets slow, so what heads back moves at least at minElasticVelocity:
    // with the defaults, 2 off and at rest, 0.01 s would leave 1.99 and now leaves 1.5.
    if (velocity_ * off <= 0 && next * off > 0 && std::abs(next) > latest) next = sign(off) * latest;
    position = aim + next;
    if (std::abs(next) < restDistance && std::abs(velocity_) < restVelocity) position = aim, velocity_ = 0;
}

int Scroll::nearestPin(double position) const {
    const auto distance = [position](double a, double b) {
        return std::abs(a - position) < std::abs(b - position);
    };
    const auto& pins = settings.pinlist;
    // Needs at least one pin. Of two equally near the lower wins: at 150 among 0, 100, 200 it is
    // pin 2.
    return static_cast<int>(std::min_element(pins.begin(), pins.end(), distance) - pins.begin()) + 1;
}

// The next one in the direction of the fling.
int Scroll::nextPin(double position) const {
    if (std::abs(velocity_) < restVelocity) return nearestPin(position);
    const auto& pins = settings.pinlist;
    const auto above = std::upper_bound(pins.begin(), pins.end(), position);
    // Needs the order that listen() made. Among 0, 100, 200 at 120 the index is 2: forwards pin 3,
    // back pin 2. Beyond 200 the sum is 4, clamped to 3.
    const auto index = static_cast<int>(above - pins.begin()) + (velocity_ > 0 ? 1 : 0);
    return std::clamp(index, 1, static_cast<int>(pins.size()));
}

void Scroll::jump(double position) {
    fling_.cancel();
    velocity_ = 0;
    settings.setPosition(position);
}

void Scroll::push(double by) {
    const auto self = shared_from_this();
    velocity_ = 0;
    const double position = settings.getPosition();
    if (settings.pinlist.empty()) {
        fling_.cancel();
        return place(held(position + by));
    }
    const int pin = nearestPin(position) + (by > 0 ? 1 : -1);
    coast();
    // After coast(), which clears it. Once set, it keeps step() from choosing a pin by itself.
    targetPin_ = std::clamp(pin, 1, static_cast<int>(settings.pinlist.size()));
}

void Scroll::scrollTo(const Agent& agent, int pin, double speed) {
    assert(pin >= 1 && pin <= static_cast<int>(settings.pinlist.size()) && speed > 0);
    if (!move_.isOver()) return;
    fling_.cancel(); // it would pull the other way, and neither would ever arrive
    velocity_ = 0;
    const double target = settings.pinlist[static_cast<size_t>(pin - 1)];
    const double velocity = sign(target - settings.getPosition()) * speed;
    move_ = agent->onFrame([=, this](double, double delta) {
        const auto self = shared_from_this();
        const double from = settings.getPosition(), to = from + velocity * delta;
        // Positive while the target lies ahead. For a target of 100, 90 to 98 gives 10 * 2; 98 to
        // 106 gives 2 * -6, and it lands on 100 itself.
        if ((target - from) * (target - to) > 0) return settings.setPosition(to);
        move_.cancel();
        settings.setPosition(target);
        if (const auto n = node()) n->evScrollEnd(*n, pin);
    });
}
} // namespace ui
