// Scrolling by drag: elastic ends, flings, and pins to rest on.
#pragma once

#include "engine/core/agent.h"

#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

namespace ui {
class Node;
class TouchEvent;

// Positions grow against the finger: the content lies at minus the position. Lengths are in the coordinates
// of the scrolled node, times in seconds.
struct Scrolling {
    enum class Axis { x, y } axis = Axis::x;
    Agent rtAgent; // its frames move a fling; none: the touch tree's own
    std::function<double()> getPosition;
    std::function<void(double)> setPosition;
    double minValue = 0;
    double maxValue = std::numeric_limits<double>::infinity();
    double friction = 0;
    double maxVelocity = std::numeric_limits<double>::infinity();
    double elasticBound = 300;      // the most that it gives beyond a bound
    double elasticRatio = 100;      // how hard it is pulled back
    double minElasticVelocity = 50; // the slowest return
    std::vector<double> pinlist;    // with pins a fling rests on one
    double pinFriction = 0;         // speed lost at each pass of the pin
    double pinGravity = 0;          // pull towards it
};

// What a node with catchScroll does with its drags.
class Scroll : public std::enable_shared_from_this<Scroll> {
  public:
    Scroll(Node& node, Scrolling scrolling);

    // A fling under way runs to its end.
    void stopListening();
    // The node is gone: nothing moves any more.
    void leave();
    void scrollTo(const Agent& agent, int pin, double speed);

    Scrolling settings;

  private:
    struct Motion {
        double velocity, position;
        bool ended;
    };

    double touchPosition(const TouchEvent& touch) const;
    double elastic(double position) const;
    double limited(double velocity) const;
    void begin(const TouchEvent& touch);
    void drag(const TouchEvent& touch);
    void release(const TouchEvent& touch);
    void place(double position);
    void reportPin(double position);
    void coast(double delta);
    Motion roll(double velocity, double position, double delta);
    Motion rollToPin(double velocity, double position, double delta);
    int nearestPin(double position) const;
    int nextPin(double position, double velocity) const;

    Node* node_; // none once it is gone
    std::vector<Handle> drags_;
    Handle fling_, move_;
    bool dragged_ = false, moving_ = false;
    double startPosition_ = 0, startTouch_ = 0, lastPosition_ = 0, lastTime_ = 0, velocity_ = 0;
    std::optional<double> returnTo_; // the bound that an overshoot goes back to
    int targetPin_ = 0, reportedPin_ = 0;
};
} // namespace ui
