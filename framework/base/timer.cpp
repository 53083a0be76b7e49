/*
 * Counts down in whole seconds with a repeating timer on an agent of its own: a tick lowers
 * remaining_ and tells it, and the one that reaches zero ends the run. Finish and cancel share one
 * way out, end(), and differ in the event they pass. The free functions measure frame times and
 * write seconds as text.
 */
#include "framework/base/timer.h"

#include <cassert>
#include <cstdio>
#include <utility>

void Timer::startCountDown(int seconds) {
    assert(seconds >= 1 && "Time stamp must larger than 1.");
    cancelCountDown();
    remaining_ = seconds;
    running_ = true;
    ++run_;
    ticks_ = rtAgent_->onTimer(
        tickInterval,
        [this, agent = rtAgent_] {
            evTick(--remaining_);
            // A listener of evTick may have destroyed the Timer, so the captured agent is asked
            // before remaining_ is read again.
            if (!agent->isRemoved() && remaining_ <= 0) finishCountDown();
        },
        seconds);
}

void Timer::end(const Event<>& event) {
    // Cleared before the event goes out, so that a second call from a listener finds nothing to
    // end.
    if (!std::exchange(running_, false)) return;
    ticks_.cancel();
    const int run = run_;
    const Agent agent = rtAgent_;
    event();
    // A listener may have started the next one.
    if (!agent->isRemoved() && run == run_) remaining_ = 0;
}

std::string Timer::getCountDownRemainMMSS() const {
    return getMMSS(remaining_);
}
std::string Timer::getCountDownRemainHHMMSS() const {
    return getHHMMSS(remaining_);
}

Handle countFromNow(const Agent& agent, std::function<void(double seconds)> count) {
    return agent->onFrame([count = std::move(count), last = agent->time()](double time, double) mutable {
        count(time - std::exchange(last, time));
    });
}

std::string getMMSS(double seconds) {
    const auto s = static_cast<long long>(seconds);
    char text[40];
    return {text, static_cast<size_t>(std::snprintf(text, sizeof text, "%02lld:%02lld", s / 60, s % 60))};
}

std::string getHHMMSS(double seconds) {
    const auto s = static_cast<long long>(seconds);
    char text[60];
    return {text, static_cast<size_t>(std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", s / 3600,
                                                    s / 60 % 60, s % 60))};
}
