#include "framework/touch/scroll.h"

#include "engine/core/number.h"
#include "framework/touch/tree.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <numbers>

namespace ui {
Scroll::Scroll(Node& node, Scrolling scrolling) : settings(std::move(scrolling)), node_(&node) {
    assert(settings.getPosition && settings.setPosition);
    if (!settings.rtAgent) settings.rtAgent = touches().agent();
    std::sort(settings.pinlist.begin(), settings.pinlist.end());
    drags_ = {node.evDragBegin.add([this](Node&, TouchEvent& touch) { begin(touch); }),
              node.evDragging.add([this](Node&, TouchEvent& touch) { drag(touch); }),
              node.evDragEnd.add([this](Node&, TouchEvent& touch) { release(touch); })};
}

void Scroll::stopListening() {
    for (Handle& handle : drags_) handle.cancel();
}

void Scroll::leave() {
    stopListening();
    fling_.cancel(), move_.cancel();
    node_ = nullptr;
}

double Scroll::touchPosition(const TouchEvent& touch) const {
    const Point p = node_->fromScreen({touch.x, touch.y});
    return -(settings.axis == Scrolling::Axis::x ? p.x : p.y);
}

double Scroll::elastic(double position) const {
    const double bound = settings.elasticBound;
    const double held = std::max(settings.minValue, std::min(position, settings.maxValue));
    if (held == position || bound <= 0) return held;
    return held + 2 * bound / std::numbers::pi * std::atan((position - held) / bound);
}

double Scroll::limited(double velocity) const {
    return std::clamp(velocity, -settings.maxVelocity, settings.maxVelocity);
}

void Scroll::begin(const TouchEvent& touch) {
    fling_.cancel();
    dragged_ = true;
    startPosition_ = lastPosition_ = settings.getPosition();
    startTouch_ = touchPosition(touch);
    lastTime_ = touch.time;
    velocity_ = 0;
}

void Scroll::drag(const TouchEvent& touch) {
    // The settings may have been replaced in the middle of a drag.
    if (!dragged_) begin(touch);
    const auto self = shared_from_this();
    const double position = elastic(touchPosition(touch) - startTouch_ + startPosition_), time = touch.time;
    place(position);
    if (time <= lastTime_) return;
    velocity_ = 0.8 * velocity_ + (position - lastPosition_) / (time - lastTime_);
    lastPosition_ = position;
    lastTime_ = time;
}

void Scroll::release(const TouchEvent& touch) {
    const auto self = shared_from_this();
    drag(touch);
    dragged_ = false;
    if (!node_) return;
    returnTo_.reset();
    targetPin_ = 0;
    fling_.cancel();
    fling_ = settings.rtAgent->onFrame([self](double, double delta) { self->coast(delta); });
}

void Scroll::place(double position) {
    settings.setPosition(position);
    if (node_) node_->evScroll(*node_, position);
    if (node_ && !settings.pinlist.empty()) reportPin(position);
}

void Scroll::reportPin(double position) {
    const int pin = nearestPin(position);
    if (pin == reportedPin_) return;
    reportedPin_ = pin;
    node_->evScrollPin(*node_, pin);
}

void Scroll::coast(double delta) {
    const auto self = shared_from_this();
    const double position = settings.getPosition();
    const Motion next =
        settings.pinlist.empty() ? roll(velocity_, position, delta) : rollToPin(velocity_, position, delta);
    if (!node_) return;
    velocity_ = next.velocity;
    if (next.ended) fling_.cancel();
    place(elastic(next.position));
    if (next.ended && node_) node_->evScrollEnd(*node_, 0);
}

Scroll::Motion Scroll::roll(double v, double p, double delta) {
    const Scrolling& s = settings;
    if (node_->zeroBounce_) return {0, p, true};
    v = limited(v);
    p += v * delta;
    if (returnTo_ && s.minValue <= p && p <= s.maxValue) return {0, *returnTo_, true};
    if (std::ceil(p) < s.minValue) {
        if (v <= 0 && (v += (s.minValue - p) * s.elasticRatio * delta) > 0)
            v = std::max(v, s.minElasticVelocity);
        returnTo_ = s.minValue;
        return {v, p, false};
    }
    if (std::floor(p) > s.maxValue) {
        if (v >= 0 && (v -= (p - s.maxValue) * s.elasticRatio * delta) < 0)
            v = std::min(v, -s.minElasticVelocity);
        returnTo_ = s.maxValue;
        return {v, p, false};
    }
    const double slower = std::max(0.0, std::abs(v) - s.friction * delta);
    // It may come to rest a fraction of a pixel beyond a bound.
    if (slower == 0) return {0, std::clamp(p, s.minValue, s.maxValue), true};
    return {sign(v) * slower, p, false};
}

Scroll::Motion Scroll::rollToPin(double v, double p, double delta) {
    const Scrolling& s = settings;
    const double previous = p;
    v = limited(v);
    p += v * delta;
    if (targetPin_ == 0) {
        targetPin_ = nextPin(p, v);
        node_->evScrollPin(*node_, targetPin_);
    }
    const double pin = s.pinlist[static_cast<size_t>(targetPin_ - 1)];
    if ((p <= s.minValue && v < 0) || (p >= s.maxValue && v > 0)) v = 0;
    if (sign(previous - pin) != sign(p - pin)) {
        if (std::abs(v) <= s.pinFriction) return {0, pin, true};
        v -= sign(v) * s.pinFriction;
    } else {
        const double pulled = v + (p < pin ? 1 : -1) * s.pinGravity * delta;
        v = sign(pulled) == -sign(v) ? 0 : pulled;
    }
    v = sign(v) * std::max(0.0, std::abs(v) - s.friction * delta);
    return {v, p, false};
}

int Scroll::nearestPin(double position) const {
    const auto distance = [position](double a, double b) {
        return std::abs(a - position) < std::abs(b - position);
    };
    const auto& pins = settings.pinlist;
    return static_cast<int>(std::min_element(pins.begin(), pins.end(), distance) - pins.begin()) + 1;
}

int Scroll::nextPin(double position, double velocity) const {
    const auto& pins = settings.pinlist;
    if (position < pins.front()) return 1;
    for (size_t i = 0; i + 1 < pins.size(); ++i)
        if (position <= pins[i + 1]) return static_cast<int>(i) + (velocity > 0 ? 2 : 1);
    return static_cast<int>(pins.size());
}

void Scroll::scrollTo(const Agent& agent, int pin, double speed) {
    assert(pin >= 1 && pin <= static_cast<int>(settings.pinlist.size()) && speed > 0);
    if (moving_) return;
    moving_ = true;
    const double target = settings.pinlist[static_cast<size_t>(pin - 1)];
    const double velocity = sign(target - settings.getPosition()) * speed;
    move_ = agent->onFrame([=, self = shared_from_this()](double, double delta) {
        const double from = self->settings.getPosition(), to = from + velocity * delta;
        if ((target - from) * (target - to) > 0) return self->settings.setPosition(to);
        self->move_.cancel();
        self->moving_ = false;
        self->settings.setPosition(target);
        if (self->node_) self->node_->evScrollEnd(*self->node_, pin);
    });
}
} // namespace ui
