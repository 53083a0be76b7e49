// Ready-made effects of display nodes, and widgets that come and go in turn.
#pragma once

#include "engine/core/agent.h"
#include "engine/view/node.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace gameui {
class Label;
class UIBase;
} // namespace gameui

// All run on the agent's frames. Times are in seconds, positions in the parent's frame; `done` is called at
// the end, and only then.
namespace trailer {
using Done = std::function<void()>;
using Widgets = std::vector<std::shared_ptr<gameui::UIBase>>;
using PlaySound = std::function<void(const std::string& name)>;

// Three pulses from nothing; it ends there.
Handle flash(const Agent& agent, const NodePtr& node, double time, Done done = {});
// From that brightness back to its own.
Handle light(const Agent& agent, const NodePtr& node, double time, double brightness, Done done = {});
// One side of a card, then the other. Who shows them hides them, too.
Handle turnOverX(const Agent& agent, const NodePtr& front, const NodePtr& back, double time, Done done = {});
// From one point over another to where it is, at one speed; the same with its scale.
Handle elasticityShow(const Agent& agent, const NodePtr& node, double time, Point from, Point over,
                      Done done = {});
Handle elasticityScale(const Agent& agent, const NodePtr& node, double time, Point from, Point over,
                       Done done = {});
// Thrown from a point, with a velocity, it falls to the height that it has now, jumps lower and lower, and
// fades meanwhile.
void gravityDrop(const Agent& agent, const NodePtr& node, Point from, Point velocity, double gravity,
                 Done done = {});
// The whole screen is white for that time.
void flashScreen(const Agent& agent, double time, Done done = {});

// Until they are cancelled. The period of the first two is 4 pi^2 * time, of the others the time.
Handle alphaBreath(const Agent& agent, const NodePtr& node, double time);
Handle brightnessBreath(const Agent& agent, const NodePtr& node, double time); // up to twice its own
Handle breathScale(const Agent& agent, const NodePtr& node, double time, double amplitude);
Handle breathAlpha(const Agent& agent, const NodePtr& node, double time, double amplitude);
// One state and the other in turn, changed while the node is faint. Cancelled, it is whole again.
Handle breathWithFunctionAB(const Agent& agent, const NodePtr& node, std::function<void()> a,
                            std::function<void()> b, double time);
Handle uiNodeChangeText(const Agent& agent, gameui::Label& label, const std::string& a, const std::string& b,
                        double time);
// After each interval so many shakes, there and back in a time each. Cancelled, it stands as before.
Handle shakeInterval(const Agent& agent, const NodePtr& node, double interval, double shakeTime,
                     int shakeTimes, double amplitude);

// The first so many widgets fly in from the left, or out to the right, one after each interval; the others
// are shown, or hidden, at the end.
void listViewMoveIn(const Agent& agent, const Widgets& lists, double time, double interval, size_t count,
                    Done done = {});
void listViewMoveOut(const Agent& agent, const Widgets& lists, double time, double interval, size_t count,
                     Done done = {});
// Each slides in from a distance, or off by one and is hidden in its place; the next starts a third later.
void moveItemsFromDistance(const Agent& agent, const Widgets& items, double time, double dx, double dy,
                           Done done = {});
void moveItemsToDistance(const Agent& agent, const Widgets& items, double time, double dx, double dy,
                         Done done = {});

// A button of 538 by 98 about its middle, the icon that lies over its left end, and its words.
struct ScrollButton {
    std::shared_ptr<gameui::UIBase> bt, icon, font;
};
// The buttons unroll like scrolls, one after the other, or roll up from the last to the first and are hidden; the next
// starts half a time later. Each sounds by its name, "sound_scrollspread" or "sound_scrollback".
void scorllFlash(const Agent& agent, const std::vector<ScrollButton>& targets, double time,
                 const PlaySound& play, Done done = {});
void scorllLeaveFlash(const Agent& agent, const std::vector<ScrollButton>& targets, double time,
                      const PlaySound& play, Done done = {});
} // namespace trailer
