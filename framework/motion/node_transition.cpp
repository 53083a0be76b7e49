#include "framework/motion/node_transition.h"

namespace transition {
Handle move(const Agent& agent, const NodePtr& node, double duration, double x0, double y0, double x1,
            double y1, Done done, Interpolator inter) {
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
    const Point to = node->getPosition();
    return move(agent, node, duration, to.x + dx, to.y + dy, to.x, to.y, std::move(done));
}

Handle scaleTo(const Agent& agent, const NodePtr& node, double duration, double x, double y, Done done) {
    const Point from = node->getScale();
    return interpolationTransition(
        agent, duration, [=](const Mix& mix) { node->setScale(mix(from.x, x), mix(from.y, y)); },
        std::move(done));
}

Handle fadeIn(const Agent& agent, const NodePtr& node, double duration, Done done) {
    return change(
        agent, duration, 0, 1, [=](double alpha) { node->setAlpha(alpha); }, std::move(done));
}

Handle fadeOut(const Agent& agent, const NodePtr& node, double duration, Done done) {
    return change(
        agent, duration, 1, 0, [=](double alpha) { node->setAlpha(alpha); }, std::move(done));
}
} // namespace transition
