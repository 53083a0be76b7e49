// Raw touches come in here and find their nodes.
#pragma once

#include "framework/touch/node.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace ui {
// One lock on all touching but that of some nodes, and of the stages above them, held by whoever locked: it ends with
// its holder, and ends nobody else's. It refuses every capture (taps, drags, holds) of a touch that went down while it
// was there, also after it has ended; a touch must pass all locks. Nodes that only listen (catchTouch) still hear a
// touch.
class [[nodiscard]] TouchLock {
  public:
    TouchLock() = default; // locks nothing
    TouchLock(TouchLock&& other) = default;
    TouchLock& operator=(TouchLock&& other) noexcept;
    ~TouchLock() { cancel(); }

    void cancel();
    explicit operator bool() const { return lock_ != nullptr; }

  private:
    friend class TouchTree;
    std::shared_ptr<const TouchEvent::Allowed> lock_;
    TouchTree* tree_ = nullptr;
};

// The program has one, made after the app and the display. The stage that is drawn last is asked first.
class TouchTree {
  public:
    explicit TouchTree(const Agent& root);
    TouchTree(const TouchTree&) = delete;
    TouchTree& operator=(const TouchTree&) = delete;
    ~TouchTree();

    // One change of a touch point (from 1): down, move, up or cancel, in screen pixels, at a time in seconds
    // on the app's clock.
    void touch(int index, TouchEvent::Type type, Point at, double time);

    // How many fingers count at once; the others do nothing. It begins with one. Each is a touch of its own.
    void setMaxTouchPoint(int count);

    // The wheel of a mouse at a place of the screen, in design pixels towards the end of a list.
    void wheel(Point at, double by);

    TouchLock filter(TouchEvent::Allowed allowed = {});
    bool isLocked() const { return !locks_.empty(); }

    const Agent& agent() const { return agent_; }

  private:
    friend class Node;
    friend class TouchLock;

    void down(int index, Point at, double time);
    void cancel(int index, double time);
    void addDropTarget(const std::shared_ptr<Node>& node);
    void offerDrop(Node& dragged, const TouchEvent& touch);
    // Whether a finger has taken its touch over for the node, as drags and holds do.
    bool isHeld(const Node& node) const;
    void tick(double time);

    Agent agent_;
    std::vector<std::shared_ptr<const TouchEvent::Allowed>> locks_;
    std::vector<std::weak_ptr<Node>> dropTargets_; // the newest last
    int maxTouchPoint_ = 1;
    std::map<int, std::shared_ptr<TouchEvent>> touches_; // of the fingers that are down
    TouchTree* previous_;
};

// The touch tree that runs. There is none before main or the test has made it.
TouchTree& touches();

// Locks all touching but that of the allowed nodes.
inline TouchLock filter(TouchEvent::Allowed allowed = {}) {
    return touches().filter(std::move(allowed));
}

// Calls back at the next tap anywhere, which nothing else gets. It ends with the agent.
void tapAnywhere(const Agent& agent, std::function<void()> f);
} // namespace ui
