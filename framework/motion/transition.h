// Tweens: what changes over a time, driven by the frames of an agent.
#pragma once

#include "engine/core/agent.h"

#include <functional>

// Every tween shows its start at once, then a value each frame of the agent, and its end exactly once, after
// which it calls `done`. Cancelling it, or removing the agent, stops it where it is: no last value, no
// `done`. A duration of 0 ends on the next frame. Whatever a worker holds must live as long as the tween.
namespace transition {
using Interpolator = std::function<double(double from, double to, double progress)>;

double linearInter(double from, double to, double progress);

// from + ease(progress * ratio) * (to - from)
Interpolator interManager(std::function<double(double)> ease, double ratio = 1);

// The value between two ends at this moment of a tween.
struct Mix {
    const Interpolator& inter;
    double progress;
    double operator()(double from, double to) const { return inter(from, to, progress); }
};

// Progress 0 at once, then what part of the duration has passed, and exactly 1 at the end.
Handle timePeriod(const Agent& agent, double duration, std::function<void(double progress)> worker,
                  std::function<void()> done = {});

// Any number of values that change together:
//   interpolationTransition(agent, 0.3, [=](Mix mix) { place(mix(x0, x1), mix(y0, y1)); });
Handle interpolationTransition(const Agent& agent, double duration, std::function<void(const Mix&)> step,
                               std::function<void()> done = {}, Interpolator inter = linearInter);

// One value.
Handle change(const Agent& agent, double duration, double from, double to, std::function<void(double)> set,
              std::function<void()> done = {}, Interpolator inter = linearInter);
} // namespace transition
