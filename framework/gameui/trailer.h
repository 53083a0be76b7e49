// Ready-made tweens of widgets.
#pragma once

#include "engine/core/agent.h"
#include "framework/gameui/plain_widgets.h"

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
Handle uiNodeScale(const Agent& agent, UIBase& widget, double time, double fromx, double fromy, double tox,
                   double toy, Done done = {});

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

// Counts in multiples of the step, rounded up, from one number to the other.
Handle changeTextNumber(const Agent& agent, Label& text, double time, double from, double to, double step = 1,
                        Done done = {});

// Pulses between its brightness and twice that, with a period of 4 pi^2 * time, until it is cancelled.
Handle brightnessBreath(const Agent& agent, const NodePtr& node, double time);
} // namespace trailer
