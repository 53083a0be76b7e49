#include "game/match/table/table_motion.h"

#include "game/frame/formula.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double early = 0.02;                          // frames aren't exact: no step for a hair
constexpr int falling = pool::STEPS_PER_SECOND * 6 / 5; // longer than any ball takes to vanish
} // namespace

bool TableMotion::hit(const pool::Hit& hit) {
    if (!physics.hit(hit)) return false;
    for (int i = 0; i < pool::BALLS; ++i)
        before_[static_cast<size_t>(i)] = {physics.getPosition(i), physics.getRotate(i)};
    time_ = steps_ = rest_ = 0;
    isRunning_ = true;
    frames_.cancel();
    frames_ = own(agent_->onFrame([this](double, double delta) { frame(delta); }));
    return true;
}

void TableMotion::stop() {
    physics.stop();
    isRunning_ = false;
}

void TableMotion::frame(double delta) {
    time_ += delta * pool::STEPS_PER_SECOND;
    // Whoever hears of a contact may end the table, or the shot.
    const bool isSeen = isRunning_;
    while (!frames_.isOver() && !isRemoved() && time_ - steps_ > early) step();
    if (isSeen && !isRemoved()) evFrame();
}

void TableMotion::step() {
    for (int i = 0; i < pool::BALLS; ++i)
        before_[static_cast<size_t>(i)] = {physics.getPosition(i), physics.getRotate(i)};
    ++steps_;
    if (physics.update(contacts_)) {
        if (!contacts_.empty()) evStep(contacts_);
        return;
    }
    if (++rest_ > falling) frames_.cancel();
    if (!std::exchange(isRunning_, false)) return;
    evRest();
}

TableMotion::Pose TableMotion::poseOf(int ball) const {
    const Place now{physics.getPosition(ball), physics.getRotate(ball)};
    // One that lies is where the physics has it: a hand may have laid it there since the last step.
    const Place& then = isRunning_ ? before_[static_cast<size_t>(ball)] : now;
    const double t = std::clamp(time_ - steps_ + 1, 0.0, 1.0);
    const auto between = [t](int a, int b) { return a + (b - a) * t; };

    // The shorter way round.
    const std::array<int, 4> a{then.turn.w, then.turn.x, then.turn.y, then.turn.z};
    const std::array<int, 4> b{now.turn.w, now.turn.x, now.turn.y, now.turn.z};
    double same = 0, length = 0;
    for (size_t i = 0; i < 4; ++i) same += 1.0 * a[i] * b[i];
    std::array<double, 4> turn{};
    for (size_t i = 0; i < 4; ++i) {
        turn[i] = a[i] * (1 - t) + b[i] * (same < 0 ? -t : t);
        length += turn[i] * turn[i];
    }
    for (double& part : turn) part /= std::sqrt(length);
    return {formula::physics2ccs(between(then.at.x, now.at.x), between(then.at.y, now.at.y)), turn};
}
