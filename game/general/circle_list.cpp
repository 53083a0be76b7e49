#include "game/general/circle_list.h"

#include "framework/motion/transition.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double pinLimit = 0.3;                // of a place: from there on they move on to the next one
constexpr double maxVelocity = 1500;            // design pixels a second
constexpr double braking = 1340;                // the same, a second: the hardest throw goes 840 pixels
constexpr double shortest = 0.2, longest = 1.2; // seconds to come to rest

double slowingDown(double from, double to, double progress) {
    return from + (to - from) * (1 - (1 - progress) * (1 - progress));
}
} // namespace

TestCircleList::TestCircleList(gameui::UIBase& father, gameui::UIBase& strip, int amount,
                               const std::function<NodePtr(int)>& create, const Settings& settings)
    : GameObject(father.getRtAgent()), settings_(settings) {
    for (int i = 1; i <= amount; ++i) items_.push_back(create(i));
    place(0);
    ui::Node& node = strip.uiNode();
    strip_ = node.weak_from_this();
    strip.createTouchListener();
    node.catchTouch();
    on(node.evTouchDown, [this](ui::Node&, const ui::TouchEvent& touch) { touchDown(touch); });
    on(node.evTouching, [this](ui::Node&, const ui::TouchEvent& touch) { touching(touch); });
    on(node.evTouchUp, [this](ui::Node&, const ui::TouchEvent& touch) {
        touching(touch);
        touchUp();
    });
}

void TestCircleList::setStartPosition(int steps) {
    snap_.cancel();
    place(-steps);
}

double TestCircleList::along(const ui::TouchEvent& touch) const {
    const auto strip = strip_.lock();
    if (!strip) return last_;
    const Point at = strip->fromScreen({touch.x, touch.y});
    return settings_.axis == Axis::x ? at.x : at.y;
}

// While they come to rest, touches are ignored.
void TestCircleList::touchDown(const ui::TouchEvent& touch) {
    if (!snap_.isOver()) return;
    isTouched_ = true;
    from_ = middle_;
    start_ = last_ = along(touch);
    lastTime_ = touch.time;
    velocity_ = 0;
}

void TestCircleList::touching(const ui::TouchEvent& touch) {
    if (!isTouched_) return;
    const double at = along(touch);
    place(from_ + (at - start_) / settings_.interval);
    if (touch.time <= lastTime_) return;
    // Halved in each sixtieth, so that a steady drag counts twice. A movement may come right after a frame's tick: that
    // is no fast one.
    const double time = touch.time - lastTime_, kept = std::pow(0.5, 60 * time);
    velocity_ = kept * velocity_ + 2 * (1 - kept) * (at - last_) / time;
    last_ = at;
    lastTime_ = touch.time;
}

void TestCircleList::touchUp() {
    if (!std::exchange(isTouched_, false)) return;
    const double v = std::clamp(velocity_, -maxVelocity, maxVelocity);
    const double way = middle_ - from_ + v * std::abs(v) / (2 * braking) / settings_.interval;
    const double whole = std::floor(std::abs(way));
    const double target = from_ + std::copysign(std::abs(way) - whole < pinLimit ? whole : whole + 1, way);
    const double distance = std::abs(target - middle_) * settings_.interval;
    const double time = std::clamp(2 * distance / std::max(std::abs(v), 1.0), shortest, longest);
    snap_ = transition::change(
        rtAgent, distance == 0 ? 0 : time, middle_, target, [this](double middle) { place(middle); },
        [this] {
            snap_ = {};
            evMoveEnd(current_);
        },
        slowingDown);
}

void TestCircleList::place(double middle) {
    middle_ = middle;
    const double count = static_cast<double>(items_.size());
    double nearest = count;
    for (size_t i = 0; i < items_.size(); ++i) {
        // From half a round before the middle to half a round behind it.
        double id = std::remainder(static_cast<double>(i) + middle, count);
        if (id == -count / 2) id = count / 2;
        const Point before = items_[i]->getPosition();
        const double at = id * settings_.interval;
        if (settings_.axis == Axis::x)
            items_[i]->setPosition(at, before.y);
        else
            items_[i]->setPosition(before.x, at);
        items_[i]->setScale(std::max(0.0, 1 - std::abs(id) * settings_.scale));
        items_[i]->setBrightness(std::max(0.0, 1 - std::abs(id) * settings_.bright));
        if (std::abs(id) < nearest) {
            nearest = std::abs(id);
            current_ = static_cast<int>(i) + 1;
        }
    }
}
