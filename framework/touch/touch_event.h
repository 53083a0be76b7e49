// One touch from its down to its end, and who follows it.
#pragma once

#include "engine/core/event.h"
#include "framework/touch/shape.h"

#include <functional>
#include <memory>
#include <vector>

namespace ui {
class Node;

// Recognisers compete for a touch. All may listen to it; one owns it, by capturing it; who takes it over late
// also excludes the rest.
class TouchEvent {
  public:
    // `time` is the tick of a frame while the finger is down; `cancel` an up that the system forced.
    enum class Type { down, move, time, up, cancel };
    using Handler = std::function<void(TouchEvent&)>;
    using Allowed = std::vector<std::weak_ptr<Node>>;

    TouchEvent(int pointIndex, Point at, double seconds, double designPerPixel);

    const int index; // of the touch point, from 1
    Type type = Type::down;
    double x, y;           // screen pixels
    double time;           // seconds
    double vx = 0, vy = 0; // screen pixels a second, from the latest movement
    std::weak_ptr<Node> target;

    // How far the finger is from where it went down, across plus down, in design pixels: the same distance on
    // every phone, however sharp its screen.
    double moved() const;
    Point start() const { return start_; } // where it went down
    // In the coordinates of the target; the screen's when there is none.
    Point localPosition() const;
    bool ended() const { return type == Type::up || type == Type::cancel; }

    // Makes the node the touch's target and hands it the touch: the handler gets every further update and the
    // end. The latest capture wins. False when a touch lock refuses it, which ends the touch for all.
    bool capture(const std::shared_ptr<Node>& by, Handler handler);
    // Drops all who listen, and tells them.
    void exclude();
    // Ends it: nobody hears of it again.
    void over();

    bool captured() const { return captured_; }
    bool exclusive() const { return exclusive_; }
    bool overed() const { return overed_; }
    bool listened() const { return !evUpdate_.empty(); }

    Handle addListener(Handler f) { return evUpdate_.add(std::move(f)); }
    Event<> evExclude;

  private:
    friend class TouchTree;

    void follow(Type kind, Point at, double seconds);
    void update();
    void touchUp();

    const Point start_;
    const double designPerPixel_;
    Point sample_; // where and when the velocity was last taken
    double sampled_;
    std::vector<std::shared_ptr<const Allowed>> locks_;
    Handler handler_;
    Event<TouchEvent&> evUpdate_;
    bool captured_ = false, exclusive_ = false, overed_ = false;
};
} // namespace ui
