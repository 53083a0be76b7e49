// Ready-made tweens of widgets.
#pragma once

#include "engine/core/agent.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/motion/transition.h"

#include <cmath>
#include <functional>

// Each runs on the agent's frames and ends with the widget; `done` is called when it has come to its end, and
// only then. Times are in seconds, positions the widget's own. What they change is linear in time.
namespace trailer {
using gameui::Label;
using gameui::UIBase;
using Done = std::function<void()>;

Handle uiNodeMove(const Agent& agent, UIBase& widget, double time, double x0, double y0, double x1, double y1,
                  Done done = {});
Handle uiNodeMoveTo(const Agent& agent, UIBase& widget, double time, double x1, double y1, Done done = {});
Handle uiNodeMoveToDistance(const Agent& agent, UIBase& widget, double time, double dx, double dy,
                            Done done = {});
// From there to where it is.
Handle uiNodeMoveFrom(const Agent& agent, UIBase& widget, double time, double x0, double y0, Done done = {});
Handle uiNodeMoveFromDistance(const Agent& agent, UIBase& widget, double time, double dx, double dy,
                              Done done = {});
// Away; at the end it is back in its place, for whoever has hidden it by then.
Handle uiNodeMoveOut(const Agent& agent, UIBase& widget, double time, double x1, double y1, Done done = {});
Handle uiNodeMoveOutDistance(const Agent& agent, UIBase& widget, double time, double dx, double dy,
                             Done done = {});
// Shows it falling into its place from above, and a little beyond it.
Handle drop(const Agent& agent, UIBase& widget, double time, Done done = {});
// The way back: it gathers itself, flies up, and is hidden in its place.
Handle packUp(const Agent& agent, UIBase& widget, double time, Done done = {});

Handle uiNodeScale(const Agent& agent, UIBase& widget, double time, double fromx, double fromy, double tox,
                   double toy, Done done = {});
// From there to the scale that it has.
Handle uiNodeScaleIn(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                     Done done = {});
// Radians a second, to the angle of speed * time.
Handle uiNodeRotation(const Agent& agent, UIBase& widget, double time = 65535, double speed = 1);
Handle uiNoderotationFrom(const Agent& agent, UIBase& widget, double time, double angle, Done done = {});

// A widget has one fade: a new one takes the place of that under way.
// Shows it, from nothing to its whole.
Handle uiNodeFadeIn(const Agent& agent, UIBase& widget, double time, Done done = {});
// Hides it at the end, with its alpha back at 1.
Handle uiNodeFadeOut(const Agent& agent, UIBase& widget, double time, Done done = {});
// Fades together with a growth from this scale to 1, or from 1 to it; shows and hides nothing.
Handle uiNodeAppearIn(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                      Done done = {});
Handle uiNodeAppearOut(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                       Done done = {});
// The same from a part of its alpha, such as one that an effect has left it.
Handle uiNodeAppearOutFrom(const Agent& agent, UIBase& widget, double time, double scalex, double scaley,
                           double alpha, Done done = {});
// Fades in on its way from there to its place.
Handle uiNodeAppearMoveIn(const Agent& agent, UIBase& widget, double time, double x, double y,
                          Done done = {});

// The value of a loading bar or a slider; changeBarNumber keeps to whole numbers, rounded up.
template <class Bar>
Handle barProgress(const Agent& agent, Bar& bar, double time, double from, double to, Done done = {}) {
    return bar.own(transition::change(
        agent, time, from, to, [&bar](double value) { bar.setValue(value); }, std::move(done)));
}
template <class Bar>
Handle changeBarNumber(const Agent& agent, Bar& bar, double time, double from, double to, Done done = {}) {
    return bar.own(transition::change(
        agent, time, from, to, [&bar](double value) { bar.setValue(std::ceil(value)); }, std::move(done)));
}

// Counts in multiples of the step, rounded up, from one number to the other.
Handle changeTextNumber(const Agent& agent, Label& text, double time, double from, double to, double step = 1,
                        Done done = {});
} // namespace trailer
