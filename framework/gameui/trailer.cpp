#include "framework/gameui/trailer.h"

#include "engine/core/number.h"
#include "framework/motion/transition.h"

#include <cmath>
#include <numbers>

namespace trailer {
namespace {
using transition::Mix;

Handle tween(const Agent& agent, UIBase& widget, double time, std::function<void(const Mix&)> step,
             Done done) {
    return widget.own(transition::interpolationTransition(agent, time, std::move(step), std::move(done)));
}

Handle fade(const Agent& agent, UIBase& widget, double time, std::function<void(const Mix&)> step,
            Done done) {
    widget.fade.cancel();
    return widget.fade = tween(agent, widget, time, std::move(step), std::move(done));
}
// Between nothing at that scale and the whole, which is where it is at `from` 1.
Handle appear(const Agent& agent, UIBase& widget, double time, Point scale, double from, Done done) {
    return fade(
        agent, widget, time,
        [=, &widget](const Mix& mix) {
            const double there = mix(from, 1 - from);
            widget.setAlpha(there);
            widget.setScale(scale.x + (1 - scale.x) * there, scale.y + (1 - scale.y) * there);
        },
        std::move(done));
}
} // namespace

Handle uiNodeMove(const Agent& agent, UIBase& widget, double time, double x0, double y0, double x1, double y1,
                  Done done) {
    return tween(
        agent, widget, time, [=, &widget](const Mix& mix) { widget.setPosition(mix(x0, x1), mix(y0, y1)); },
        std::move(done));
}

Handle uiNodeMoveTo(const Agent& agent, UIBase& widget, double time, double x1, double y1, Done done) {
    const Point from = widget.getPosition();
    return uiNodeMove(agent, widget, time, from.x, from.y, x1, y1, std::move(done));
}

Handle uiNodeMoveToDistance(const Agent& agent, UIBase& widget, double time, double dx, double dy,
                            Done done) {
    const Point from = widget.getPosition();
    return uiNodeMove(agent, widget, time, from.x, from.y, from.x + dx, from.y + dy, std::move(done));
}

Handle uiNodeScale(const Agent& agent, UIBase& widget, double time, double fromx, double fromy, double tox,
                   double toy, Done done) {
    return tween(
        agent, widget, time,
        [=, &widget](const Mix& mix) { widget.setScale(mix(fromx, tox), mix(fromy, toy)); }, std::move(done));
}

Handle uiNodeFadeIn(const Agent& agent, UIBase& widget, double time, Done done) {
    widget.show();
    return fade(
        agent, widget, time, [&widget](const Mix& mix) { widget.setAlpha(mix(0, 1)); }, std::move(done));
}

Handle uiNodeFadeOut(const Agent& agent, UIBase& widget, double time, Done done) {
    return fade(
        agent, widget, time, [&widget](const Mix& mix) { widget.setAlpha(mix(1, 0)); },
        [&widget, done = std::move(done)] {
            widget.hide();
            widget.setAlpha(1);
            if (done) done();
        });
}

Handle uiNodeAppearIn(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                      Done done) {
    return appear(agent, widget, time, {scalex, scaley}, 0, std::move(done));
}

Handle uiNodeAppearOut(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                       Done done) {
    return appear(agent, widget, time, {scalex, scaley}, 1, std::move(done));
}

Handle changeTextNumber(const Agent& agent, Label& text, double time, double from, double to, double step,
                        Done done) {
    return tween(
        agent, text, time,
        [=, &text](const Mix& mix) { text.setText(numberText(std::ceil(mix(from, to) / step) * step, 14)); },
        std::move(done));
}

Handle brightnessBreath(const Agent& agent, const NodePtr& node, double time) {
    return agent->onFrame([=](double now, double) {
        node->setBrightness(1.5 - 0.5 * std::cos(now / (time * 2 * std::numbers::pi)));
    });
}
} // namespace trailer
