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
    double friction = 0; // speed that a fling loses in a second
    double maxVelocity = std::numeric_limits<double>::infinity();
    double elasticBound = 300;      // the most that it gives beyond a bound
    double elasticRatio = 100;      // how hard it is pulled back, and to a pin
    double minElasticVelocity = 50; // the slowest return
    std::vector<double> pinlist;    // with pins a fling rests on one
    // Picks the pin (from 1) that evScrollPin reports, by the position and its velocity; without it the nearest one.
    std::function<int(double position, double velocity)> nearestPin;
};

// What a node with catchScroll does with its drags. A fling, a return and a snap take the same way at any
// frame rate.
class Scroll : public std::enable_shared_from_this<Scroll> {
  public:
    explicit Scroll(Node& node);
    ~Scroll();

    // Listens to drags from now on. What is under way, by the finger or by itself, goes on by the new
    // settings.
    void listen(Scrolling scrolling);
    // What is off its place still goes back.
    void stopListening();
    bool listens() const { return !drags_.empty(); }

    // By itself, and so that one sees it.
    bool isMoving() const;
    // At once; a fling ends.
    void jump(double position);
    // By so much, as far as the range goes.
    void push(double by);
    // To a pin, at that speed; a fling ends.
    void scrollTo(const Agent& agent, int pin, double speed);

    Scrolling settings;

  private:
    struct Sample {
        double time, position;
    };

    std::shared_ptr<Node> node() const; // none once it is removed
    double touchPosition(const TouchEvent& touch) const;
    double held(double position) const;
    double elastic(double position) const;
    double unelastic(double position) const;
    void begin(const TouchEvent& touch);
    void drag(const TouchEvent& touch);
    void release(const TouchEvent& touch);
    double fingerVelocity() const;
    void coast();
    void step(double delta);
    void roll(double& position, double delta);
    void pull(double& position, double aim, double delta);
    void place(double position);
    int nearestPin(double position) const;
    int nextPin(double position) const;

    const std::weak_ptr<Node> node_;
    std::vector<Handle> drags_;
    Handle fling_, move_;
    bool dragged_ = false;
    double startPosition_ = 0, startTouch_ = 0;
    std::vector<Sample> track_; // the latest movements of the finger
    double velocity_ = 0;       // of a fling
    int targetPin_ = 0, reportedPin_ = 0;
};
} // namespace ui
