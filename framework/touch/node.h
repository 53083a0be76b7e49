// Touch nodes: what fingers do to a display node.
#pragma once

#include "engine/core/agent.h"
#include "engine/view/node.h"
#include "framework/touch/scroll.h"
#include "framework/touch/touch_event.h"

#include <memory>
#include <optional>
#include <set>
#include <vector>

namespace ui {
class TouchTree;

// Where a tap ended: on the screen in pixels, and in the node.
struct Tap {
    double rawx = 0, rawy = 0, x = 0, y = 0;
};

// A touch node takes gestures within its shape; without one it only passes touches to its children. The child
// registered last is asked first, whatever the drawing order. The tree owns its nodes; a removed one is
// silent. Every catch... may be called again and then changes nothing, except catchScroll, which takes the
// new settings.
class Node : public std::enable_shared_from_this<Node> {
  public:
    explicit Node(const NodePtr& display) : display_(display) {}
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;
    ~Node();

    Node& withShape(const Shape& shape);
    const std::optional<Shape>& shape() const { return shape_; }
    // What is outside reaches neither the node nor its children.
    Node& withScissor(const Shape& shape);
    const std::optional<Shape>& scissor() const { return scissor_; }

    // The deepest and newest node that catches taps owns the touch from its down; a tap is told when it ends
    // within the shape, however long it took.
    Node& catchTap();
    Node& stopCatchTap();
    Event<Node&, const Tap&> evTapped;

    // Half a second without moving. It takes the touch over.
    Node& catchHold();
    Node& stopCatchHold();
    Event<Node&, TouchEvent&> evHolded;

    // Every touch from down to up, whoever owns it, with evTouching on each movement and each frame. When a
    // drag or a hold takes it over, evTouchUp and evExcluded come at once.
    Node& catchTouch();
    Node& stopCatchTouch();
    Event<Node&, TouchEvent&> evTouchDown, evTouching, evTouchUp;
    Event<> evExcluded;

    // Begins after 13 design pixels and takes the touch over; evDragging comes on each movement and frame. While
    // one finger drags a node, no other does. A node that only scrolls waits until the finger goes more along its
    // way than across: a list within another leaves it the rest.
    Node& catchDrag();
    Node& stopCatchDrag();
    Event<Node&, TouchEvent&> evDragBegin, evDragging, evDragEnd;

    // What another node's drag does over this one, with that node as the second argument. The newest node
    // that catches drops under the finger gets it. One that has stopped tells nothing more, also of a drag that
    // is over it.
    Node& catchDrop();
    Node& stopcatchDrop();
    Event<Node&, Node&> evDropOverBegin, evDropOverring, evDropOverEnd, evDropped;

    // The wheel of a mouse, in design pixels towards the end: what can scroll and lies deepest takes it. False
    // when nothing does.
    bool wheel(Point onScreen, double by);

    // Called again, what moves goes on by the new settings. What is off its place always goes back, also once
    // the node listens to drags no more.
    Node& catchScroll(Scrolling settings);
    Node& stopCatchScroll();
    // Moves to a pin (from 1) at a speed in units a second; nothing while such a move runs.
    void scrollTo(const Agent& agent, int pin, double speed);
    // At once, without an event; a fling ends.
    void setScrollPosition(double position);
    // A release then ends the scroll where it is.
    void setZeroBounce(bool flag) { zeroBounce_ = flag; }
    // None while it doesn't scroll. The bounds may be changed at any time.
    Scrolling* scrolling() { return scroll_ && scroll_->listens() ? &scroll_->settings : nullptr; }
    Event<Node&, double> evScroll; // the position
    Event<Node&, int> evScrollPin; // the pin that is nearest now, or that a fling heads for
    Event<Node&, int> evScrollEnd; // the pin of scrollTo; 0 after a fling

    // A disabled node and its children are not touched.
    void disable() { disabled_ = true; }
    void enable() { disabled_ = false; }

    // Takes it over from its parent.
    void addChild(const std::shared_ptr<Node>& child);
    // Takes the node and its children out of the tree and drops all listeners.
    void remove();
    bool isRemoved() const { return removed_; }

    // In the display node's own frame.
    Point fromScreen(Point p) const;
    // None once either is removed.
    NodePtr display() const { return display_.lock(); }

  private:
    friend class TouchTree;
    friend class Scroll;
    using Recogniser = void (Node::*)(TouchEvent&);

    void dispatchTouch(TouchEvent& touch);
    bool isReachable() const;
    Node& attach(Recogniser recogniser);
    Node& detach(Recogniser recogniser);
    void tapDown(TouchEvent& touch);
    void holdDown(TouchEvent& touch);
    void touchDown(TouchEvent& touch);
    void dragDown(TouchEvent& touch);
    void beginDrag(TouchEvent& touch);
    bool isDragOf(const TouchEvent& touch) const;
    bool holds(Point onScreen) const;
    void dropOver(bool over, Node& dragged, const TouchEvent& touch);

    std::weak_ptr<DisplayNode> display_;
    Node* parent_ = nullptr;
    std::vector<std::shared_ptr<Node>> children_;
    std::optional<Shape> shape_, scissor_;
    std::vector<Recogniser> recognisers_; // in the order in which they were attached
    std::shared_ptr<Scroll> scroll_;
    std::set<int> dropOverring_; // the fingers whose drags are over it
    bool disabled_ = false, removed_ = false, zeroBounce_ = false, drags_ = false, drops_ = false;
};

// The touch node of a display node, made with those of its parents when it has none yet.
std::shared_ptr<Node> getOrRegisterNode(const NodePtr& display);
} // namespace ui
