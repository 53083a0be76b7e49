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
// From one scale to the other; scaleIn ends, and scaleOut begins, at the node's own. Without y it is x.
Handle scale(const Agent& agent, const NodePtr& node, double duration, double x0, double y0, double x1,
             double y1, Done done = {});
Handle scaleIn(const Agent& agent, const NodePtr& node, double duration, double x = 0,
               std::optional<double> y = {}, Done done = {});
Handle scaleOut(const Agent& agent, const NodePtr& node, double duration, double x = 3,
                std::optional<double> y = {}, Done done = {});
// By so much.
Handle moveDistance(const Agent& agent, const NodePtr& node, double duration, double dx, double dy,
                    Done done = {});
// Radians a second, to the angle of speed * duration.
Handle rotation(const Agent& agent, const NodePtr& node, double duration = 65535, double speed = 1);
Handle fadeIn(const Agent& agent, const NodePtr& node, double duration, Done done = {});
Handle fadeOut(const Agent& agent, const NodePtr& node, double duration, Done done = {});

// Fade in on the way from that scale to the node's own, or from its own to that one; the third fades out on the way
// there.
Handle appearIn(const Agent& agent, const NodePtr& node, double duration, double scalex, double scaley,
                Done done = {});
Handle appearOut(const Agent& agent, const NodePtr& node, double duration, double scalex, double scaley,
                 Done done = {});
Handle appearalphaOut(const Agent& agent, const NodePtr& node, double duration, double scalex, double scaley,
                      Done done = {});
// Fades in on the way from there to the node's place.
Handle appearMoveIn(const Agent& agent, const NodePtr& node, double duration, double x, double y,
                    Done done = {});
// Fades out on the way to where this distance leads to its place.
Handle appearMoveOutFromDistance(const Agent& agent, const NodePtr& node, double duration, double dx,
                                 double dy, Done done = {});
} // namespace transition
