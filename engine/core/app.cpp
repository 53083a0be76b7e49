/*
 * Owns the clock and steps the agents that are awake. Each frame advances the time, steps the
 * active agents, drops the idle ones and then frees buried objects. Apps may nest: the newest is
 * current, and its end brings back the one before, so they must end in reverse order.
 */
#include "engine/core/app.h"

#include "engine/core/test_clock.h"

#include <cassert>
#include <chrono>

namespace {
App* current = nullptr;
}

App& app() {
    assert(current && "the app is made before anything asks for it");
    return *current;
}

App::App() : previous_(current) {
    current = this;
    root_ = std::make_shared<RtAgent>(*this, nullptr);
    if (firstWallTime != 0) setWallTime(firstWallTime);
}

App::~App() {
    // Removal callbacks may still call app() and bury objects, so the graves are emptied
    // afterwards and current changes last.
    root_->remove();
    while (!graves_.empty()) std::exchange(graves_, {}).clear();
    current = previous_;
}

void App::frame(double delta) {
    time_ += delta;
    ++frames_;
    // Agents that wake during the frame wait for the next one.
    const size_t count = active_.size();
    for (size_t i = 0; i < count; ++i) {
        // A copy, since an agent that wakes during the step may make the vector move its elements.
        const Agent agent = active_[i];
        agent->step(delta);
    }
    std::erase_if(active_, [](const Agent& agent) {
        agent->active_ = !agent->removed_ && (!agent->timers_.empty() || !agent->evFrame_.empty());
        return !agent->active_;
    });
    // Destructors may let go of more.
    while (!graves_.empty()) std::exchange(graves_, {}).clear();
}

void App::run(double seconds) {
    if (nextFrame) { // whole frames; what is too much is taken from the next run
        // With frames of 0.4, run(1) takes three and leaves -0.2, so the next run(1) starts from
        // 0.8.
        for (owed_ += seconds; owed_ > 1e-9;) {
            const double delta = nextFrame();
            owed_ -= delta;
            frame(delta);
        }
        return;
    }
    const double end = time_ + seconds;
    while (time_ < end - 1e-9) frame(std::min(1.0 / 60, end - time_));
}

double App::wallTime() const {
    if (wallSet_) return wallOffset_ + time_;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration<double>(now).count();
}

void App::setWallTime(double seconds) {
    wallSet_ = true;
    // From here on wallTime() moves with the app's time, not the machine's clock.
    wallOffset_ = seconds - time_;
}
