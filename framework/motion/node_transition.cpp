/*
 * Builds the tweens of nodes on interpolationTransition and change. An end that the caller doesn't
 * give is read from the node when the function is called, before the tween shows its first value,
 * so moving the node later doesn't shift the course. The relative and one-sided forms work out
 * both ends and pass them to move, scale or appear. Two tweens of one property on the same node
 * both write it each frame, and the one that runs later wins.
 */
#include "framework/motion/node_transition.h"

namespace transition {
namespace {
// A fade and what goes with it: setPosition or setScale.
Handle appear(const Agent& agent, const NodePtr& node, double duration, double alpha0, double alpha1,
              void (DisplayNode::*set)(double, double), Point from, Point to, Done done) {
    // No interpolator is passed, so both parts are linear. The closure copies the node pointer and
    // the member pointer, as the tween outlives this call.
    return interpolationTransition(
        agent, duration,
        [=](const Mix& mix) {
            // Alpha and place or scale come from the same mix, so they stay in step and end on the
            // same frame.
            node->setAlpha(mix(alpha0, alpha1));
            ((*node).*set)(mix(from.x, to.x), mix(from.y, to.y));
        },
        std::move(done));
}
} // namespace

Handle move(const Agent& agent, const NodePtr& node, double duration, double x0, double y0, double x1,
            double y1, Done done, Interpolator inter) {
    // The only tween here that takes an interpolator. One that leaves the range of 0 to 1 carries
    // the node past its ends for a while.
    return interpolationTransition(
        agent, duration, [=](const Mix& mix) { node->setPosition(mix(x0, x1), mix(y0, y1)); },
        std::move(done), std::move(inter));
}

Handle moveTo(const Agent& agent, const NodePtr& node, double duration, double x1, double y1, Done done) {
    const Point from = node->getPosition();
    return move(agent, node, duration, from.x, from.y, x1, y1, std::move(done));
}

Handle moveFromDelta(const Agent& agent, const NodePtr& node, double duration, double dx, double dy,
                     Done done) {
    // The present place is the end, and the tween jumps to the start at once: a node at x = 100
    // with dx = -30 is put at 70 and moves back to 100.
    const Point to = node->getPosition();
    return move(agent, node, duration, to.x + dx, to.y + dy, to.x, to.y, std::move(done));
}

Handle scaleTo(const Agent& agent, const NodePtr& node, double duration, double x, double y, Done done) {
    // Read here once, so a scale that another tween has left halfway is where this one begins.
    const Point from = node->getScale();
    return scale(agent, node, duration, from.x, from.y, x, y, std::move(done));
}

Handle scale(const Agent& agent, const NodePtr& node, double duration, double x0, double y0, double x1,
             double y1, Done done) {
    return interpolationTransition(
        agent, duration, [=](const Mix& mix) { node->setScale(mix(x0, x1), mix(y0, y1)); }, std::move(done));
}

Handle scaleIn(const Agent& agent, const NodePtr& node, double duration, double x, std::optional<double> y,
               Done done) {
    // Has to be read before scale is called, which sets the first value at once; afterwards the
    // node's own scale would be lost.
    const Point to = node->getScale();
    return scale(agent, node, duration, x, y.value_or(x), to.x, to.y, std::move(done));
}

Handle scaleOut(const Agent& agent, const NodePtr& node, double duration, double x, std::optional<double> y,
                Done done) {
    // Without y both axes go to x, so the default of 3 makes the node grow, not shrink.
    return scaleTo(agent, node, duration, x, y.value_or(x), std::move(done));
}

Handle moveDistance(const Agent& agent, const NodePtr& node, double duration, double dx, double dy,
                    Done done) {
    // The goal is fixed at the call: a second call halfway through the first adds its distance to
    // the place reached by then, not to the first one's goal.
    const Point from = node->getPosition();
    return moveTo(agent, node, duration, from.x + dx, from.y + dy, std::move(done));
}

Handle rotation(const Agent& agent, const NodePtr& node, double duration, double speed) {
    // The goal is an absolute angle, not a turn added to the present one: speed 2 over 3 seconds
    // ends at 6 radians wherever the node began.
    return change(agent, duration, node->getRotation(), speed * duration,
                  [=](double angle) { node->setRotation(angle); });
}

Handle fadeIn(const Agent& agent, const NodePtr& node, double duration, Done done) {
    // Begins at 0 and ends at 1 whatever alpha the node had, so a half transparent node ends
    // opaque.
    return change(
        agent, duration, 0, 1, [=](double alpha) { node->setAlpha(alpha); }, std::move(done));
}

Handle fadeOut(const Agent& agent, const NodePtr& node, double duration, Done done) {
    // Jumps to 1 first if the node was fainter. At the end it is only transparent: taking it off
    // its parent is left to `done`.
    return change(
        agent, duration, 1, 0, [=](double alpha) { node->setAlpha(alpha); }, std::move(done));
}

Handle appearIn(const Agent& agent, const NodePtr& node, double duration, double scalex, double scaley,
                Done done) {
    // The node's own scale is read while the arguments are made, before appear sets the first one.
    return appear(agent, node, duration, 0, 1, &DisplayNode::setScale, {scalex, scaley}, node->getScale(),
                  std::move(done));
}

Handle appearOut(const Agent& agent, const NodePtr& node, double duration, double scalex, double scaley,
                 Done done) {
    // Alpha rises here as in appearIn; only the way of the scale is turned round. The variant that
    // fades away is appearalphaOut.
    return appear(agent, node, duration, 0, 1, &DisplayNode::setScale, node->getScale(), {scalex, scaley},
                  std::move(done));
}

Handle appearalphaOut(const Agent& agent, const NodePtr& node, double duration, double scalex, double scaley,
                      Done done) {
    return appear(agent, node, duration, 1, 0, &DisplayNode::setScale, node->getScale(), {scalex, scaley},
                  std::move(done));
}

Handle appearMoveIn(const Agent& agent, const NodePtr& node, double duration, double x, double y, Done done) {
    // The node's place is the goal, so it has to be laid out before this call.
    return appear(agent, node, duration, 0, 1, &DisplayNode::setPosition, {x, y}, node->getPosition(),
                  std::move(done));
}

Handle appearMoveOutFromDistance(const Agent& agent, const NodePtr& node, double duration, double dx,
                                 double dy, Done done) {
    const Point from = node->getPosition();
    // The distance is subtracted: from x = 100 with dx = 30 the node ends at 70. It stays there,
    // transparent, so its place has to be set again before it is reused.
    return appear(agent, node, duration, 1, 0, &DisplayNode::setPosition, from, {from.x - dx, from.y - dy},
                  std::move(done));
}
} // namespace transition
