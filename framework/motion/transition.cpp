/*
 * Runs tweens on the frames of an agent. The work is in timePeriod, which turns the agent's time
 * into a progress; interpolationTransition and change wrap their setters into its worker and leave
 * start, end and cancelling to it. An interpolator then makes a value of the progress.
 */
#include "framework/motion/transition.h"

#include <algorithm>

double transition::linearInter(double from, double to, double progress) {
    // Written with two products so that progress 0 gives exactly `from` and 1 exactly `to`,
    // without a rounding error from to - from.
    return from * (1 - progress) + to * progress;
}

transition::Interpolator transition::interManager(std::function<double(double)> ease, double ratio) {
    return [ease = std::move(ease), ratio](double from, double to, double progress) {
        // The ratio decides how much of the curve is used: with u * u and ratio 0.5 a way from 0
        // to 100 ends at 25.
        return from + ease(progress * ratio) * (to - from);
    };
}

Handle transition::timePeriod(const Agent& agent, double duration, std::function<void(double)> worker,
                              std::function<void()> done) {
    const double start = agent->time();
    worker(0);
    // The callback has to cancel itself but exists before onFrame returns its handle, so both
    // share a slot that is filled afterwards.
    const auto self = std::make_shared<Handle>();
    *self = agent->onFrame([=, worker = std::move(worker), done = std::move(done)](double time, double) {
        // With start 2 and duration 0.5, time 2.1 gives 0.2, and 2.6 gives 1.2, which ends the
        // tween. A duration of 0 or less ends it without a division.
        const double progress = duration > 0 ? std::max(0.0, (time - start) / duration) : 1;
        if (progress < 1) return worker(progress);
        // Cancelled before the last value and `done`, so the tween is already off the frames when
        // `done` starts something new.
        self->cancel();
        worker(1);
        if (done) done();
    });
    return *self;
}

Handle transition::interpolationTransition(const Agent& agent, double duration,
                                           std::function<void(const Mix&)> step, std::function<void()> done,
                                           Interpolator inter) {
    return timePeriod(
        agent, duration,
        [step = std::move(step), inter = std::move(inter)](double progress) {
            // Mix only refers to the interpolator in this closure, so a step must not keep it
            // beyond its call.
            step(Mix{inter, progress});
        },
        std::move(done));
}

Handle transition::change(const Agent& agent, double duration, double from, double to,
                          std::function<void(double)> set, std::function<void()> done, Interpolator inter) {
    return timePeriod(
        agent, duration,
        [=, set = std::move(set), inter = std::move(inter)](double progress) {
            set(inter(from, to, progress));
        },
        std::move(done));
}
