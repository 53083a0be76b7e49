// Tweens of display nodes.
#pragma once

#include "engine/view/node.h"
#include "framework/motion/transition.h"

// All are linear in time and keep the node until they end. Positions are in the parent's frame.
namespace transition {
using Done = std::function<void()>;

Handle move(const Agent& agent, const NodePtr& node, double duration, double x0, double y0, double x1,
            double y1, Done done = {}, Interpolator inter = linearInter);
Handle moveTo(const Agent& agent, const NodePtr& node, double duration, double x1, double y1, Done done = {});
// From so far away to where it is.
Handle moveFromDelta(const Agent& agent, const NodePtr& node, double duration, double dx, double dy,
                     Done done = {});
Handle scaleTo(const Agent& agent, const NodePtr& node, double duration, double x, double y, Done done = {});
Handle fadeIn(const Agent& agent, const NodePtr& node, double duration, Done done = {});
Handle fadeOut(const Agent& agent, const NodePtr& node, double duration, Done done = {});
} // namespace transition
