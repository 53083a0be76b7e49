/*
 * Moves, scales, turns and fades widgets over time. Most functions read the widget's present state
 * when called, fix both ends of the way from it, and hand a step function to tween or fade. tween
 * gives the running transition to the widget to own; fade also keeps it in widget.fade, where the
 * next fade cancels it. Motions started through tween aren't cancelled here by one another, so two
 * that set the same property would both write it.
 */
#include "framework/gameui/trailer.h"

#include "engine/core/number.h"
#include <array>
#include <cmath>

namespace trailer {
namespace {
using transition::Mix;

Handle tween(const Agent& agent, UIBase& widget, double time, std::function<void(const Mix&)> step,
             Done done) {
    // The step functions hold the widget by reference, so they must not outlive it; handing the
    // transition to own ties the two together.
    return widget.own(transition::interpolationTransition(agent, time, std::move(step), std::move(done)));
}

Handle fade(const Agent& agent, UIBase& widget, double time, std::function<void(const Mix&)> step,
            Done done) {
    // The old fade goes before the new one starts, so that two never write the alpha in turns. Its
    // done isn't called: a fade out replaced by a fade in doesn't get to hide the widget.
    widget.fade.cancel();
    return widget.fade = tween(agent, widget, time, std::move(step), std::move(done));
}
constexpr double dropHeight = 500, dropDepth = 20, settleTime = 0.1;

// From one height over another to a third, in two times.
Handle bounce(const Agent& agent, UIBase& widget, std::array<double, 3> heights, double there, double on,
              Done done) {
    // The share of the whole time that the first leg takes. With there 0.3 and on 0.1 it is 0.75,
    // so a progress of 0.375 is halfway to the middle height, and 0.875 halfway from there to the
    // last. The two times together must be above 0.
    const double turn = there / (there + on);
    return tween(
        agent, widget, there + on,
        [=, &widget](const Mix& mix) {
            const auto [from, over, to] = heights;
            widget.setPosition({},
                               mix.progress < turn
                                   ? transition::linearInter(from, over, mix.progress / turn)
                                   : transition::linearInter(over, to, (mix.progress - turn) / (1 - turn)));
        },
        std::move(done));
}

Handle turn(const Agent& agent, UIBase& widget, double time, double from, double to, Done done) {
    return tween(
        agent, widget, time, [=, &widget](const Mix& mix) { widget.setRotation(mix(from, to)); },
        std::move(done));
}

Handle appear(const Agent& agent, UIBase& widget, double time, std::array<double, 2> alphas, Point from,
              Point to, Done done) {
    // Alpha and scale share one step and run as the widget's fade, so a later fade stops the
    // scaling as well, at whatever size it has reached.
    return fade(
        agent, widget, time,
        [=, &widget](const Mix& mix) {
            widget.setAlpha(mix(alphas[0], alphas[1]));
            widget.setScale(mix(from.x, to.x), mix(from.y, to.y));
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
    // The start is read once, now. A widget that is already under way sets out from where it
    // stands at this moment.
    const Point from = widget.getPosition();
    return uiNodeMove(agent, widget, time, from.x, from.y, x1, y1, std::move(done));
}

Handle uiNodeMoveToDistance(const Agent& agent, UIBase& widget, double time, double dx, double dy,
                            Done done) {
    const Point from = widget.getPosition();
    return uiNodeMove(agent, widget, time, from.x, from.y, from.x + dx, from.y + dy, std::move(done));
}

Handle uiNodeMoveFrom(const Agent& agent, UIBase& widget, double time, double x0, double y0, Done done) {
    // The present position is taken as the goal, so the widget should stand in its place when this
    // is called; in the middle of another move, that halfway point would become its place.
    const Point to = widget.getPosition();
    return uiNodeMove(agent, widget, time, x0, y0, to.x, to.y, std::move(done));
}

Handle uiNodeMoveFromDistance(const Agent& agent, UIBase& widget, double time, double dx, double dy,
                              Done done) {
    const Point to = widget.getPosition();
    return uiNodeMoveFrom(agent, widget, time, to.x + dx, to.y + dy, std::move(done));
}

Handle uiNodeMoveOut(const Agent& agent, UIBase& widget, double time, double x1, double y1, Done done) {
    // The place is noted before the move begins. At the end the widget is put back first and done
    // is called after it, in the same step, so a done that hides the widget finds it in its place.
    // A move cancelled on its way doesn't put it back.
    return uiNodeMoveTo(agent, widget, time, x1, y1,
                        [&widget, place = widget.getPosition(), done = std::move(done)] {
                            widget.setPosition(place.x, place.y);
                            if (done) done();
                        });
}

Handle uiNodeMoveOutDistance(const Agent& agent, UIBase& widget, double time, double dx, double dy,
                             Done done) {
    const Point from = widget.getPosition();
    return uiNodeMoveOut(agent, widget, time, from.x + dx, from.y + dy, std::move(done));
}

Handle drop(const Agent& agent, UIBase& widget, double time, Done done) {
    widget.show();
    // Heights grow downwards. From a place of 100 the widget starts at -400, falls to 120 in the
    // given time, and settles at 100 in another 0.1 seconds.
    const double place = widget.getPosition().y;
    return bounce(agent, widget, {place - dropHeight, place + dropDepth, place}, time, settleTime,
                  std::move(done));
}

Handle packUp(const Agent& agent, UIBase& widget, double time, Done done) {
    const double place = widget.getPosition().y;
    // The legs of drop in reverse: from 100 down to 120 in 0.1 seconds, then up to -400 in the
    // given time. It is hidden before its height is set back, so the return isn't seen, and the
    // next drop reads the right place.
    return bounce(agent, widget, {place, place + dropDepth, place - dropHeight}, settleTime, time,
                  [&widget, place, done = std::move(done)] {
                      widget.hide();
                      widget.setPosition({}, place);
                      if (done) done();
                  });
}

Handle uiNodeScale(const Agent& agent, UIBase& widget, double time, double fromx, double fromy, double tox,
                   double toy, Done done) {
    return tween(
        agent, widget, time,
        [=, &widget](const Mix& mix) { widget.setScale(mix(fromx, tox), mix(fromy, toy)); }, std::move(done));
}

Handle uiNodeScaleIn(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                     Done done) {
    const Point to = widget.getScale();
    return uiNodeScale(agent, widget, time, scalex, scaley, to.x, to.y, std::move(done));
}

Handle uiNodeRotation(const Agent& agent, UIBase& widget, double time, double speed) {
    // The goal is an angle and not an amount to add: from 0 the pace is exactly speed, while a
    // widget that starts at 2 radians covers what is left to speed * time in the same time.
    return turn(agent, widget, time, widget.getNode()->getRotation(), speed * time, {});
}

Handle uiNoderotationFrom(const Agent& agent, UIBase& widget, double time, double angle, Done done) {
    return turn(agent, widget, time, angle, widget.getNode()->getRotation(), std::move(done));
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
            // Hidden first and made opaque after, so it doesn't flash up whole; a plain show()
            // then brings it back fully visible. done comes last and may show it again.
            widget.hide();
            widget.setAlpha(1);
            if (done) done();
        });
}

Handle uiNodeAppearIn(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                      Done done) {
    return appear(agent, widget, time, {0, 1}, {scalex, scaley}, {1, 1}, std::move(done));
}

Handle uiNodeAppearOut(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                       Done done) {
    return uiNodeAppearOutFrom(agent, widget, time, scalex, scaley, 1, std::move(done));
}

Handle uiNodeAppearOutFrom(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                           double alpha, Done done) {
    return appear(agent, widget, time, {alpha, 0}, {1, 1}, {scalex, scaley}, std::move(done));
}

Handle uiNodeAppearMoveIn(const Agent& agent, UIBase& widget, double time, double x, double y, Done done) {
    const Point to = widget.getPosition();
    // Position and alpha run together as the widget's one fade; a new fade leaves the widget where
    // it has got to.
    return fade(
        agent, widget, time,
        [=, &widget](const Mix& mix) {
            widget.setAlpha(mix(0, 1));
            widget.setPosition(mix(x, to.x), mix(y, to.y));
        },
        std::move(done));
}

Handle changeTextNumber(const Agent& agent, Label& text, double time, double from, double to, double step,
                        Done done) {
    // With a step of 10, a value of 42 gives ceil(4.2) * 10 = 50. The last number is rounded up as
    // well, so a goal of 95 ends at 100. The step must not be 0.
    return tween(
        agent, text, time,
        [=, &text](const Mix& mix) { text.setText(numberText(std::ceil(mix(from, to) / step) * step, 14)); },
        std::move(done));
}
} // namespace trailer
