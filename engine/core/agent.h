// Runtime agents hand out time: frames, timers, and children that end with them.
#pragma once

#include "engine/core/event.h"

#include <functional>
#include <memory>
#include <vector>

class App;
class RtAgent;
using Agent = std::shared_ptr<RtAgent>;

// Made by the app (its root) or by another agent. The parent keeps it until it is removed; a removed agent
// can still be asked, and hands out nothing more.
class RtAgent : public std::enable_shared_from_this<RtAgent> {
  public:
    using Frame = std::function<void(double time, double delta)>;

    RtAgent(App& app, RtAgent* parent);
    RtAgent(const RtAgent&) = delete;
    RtAgent& operator=(const RtAgent&) = delete;

    Agent createAgent();

    // Ends its children, timers and frame callbacks, then tells evRemoved. A second call does nothing.
    void remove();
    bool isRemoved() const { return removed_; }

    // Seconds this agent has run; stands still while it or one of its parents is paused.
    double time() const;

    void pause();
    void resume();

    // Every frame, with the agent's time and the seconds since the frame before.
    Handle onFrame(Frame f);

    // After each `period` seconds, `count` times or, with 0, for ever. After a stall it makes up for the
    // expiries that fell into it. A period of 0 expires once a frame.
    Handle onTimer(double period, std::function<void()> f, int count = 0);

    // Once, after `delay` seconds; with 0 on the next frame.
    Handle after(double delay, std::function<void()> f) { return onTimer(delay, std::move(f), 1); }

    // Once, on the next frame.
    Handle nextTick(std::function<void()> f) { return after(0, std::move(f)); }

    Event<> evRemoved;

    // Itself and all agents below it: what a test finds left behind.
    size_t count() const;

    // For whoever looks into the running game.
    const std::vector<Agent>& children() const { return children_; }
    const char* owner = ""; // its class, as the compiler writes it

  private:
    friend class App;

    struct Timer;

    void halt(int change);
    void wake();
    void step(double delta);
    void runTimers(double now);
    void sweepTimers();

    App& app_;
    RtAgent* parent_;
    std::vector<Agent> children_;
    Event<double, double> evFrame_;
    std::vector<std::shared_ptr<Timer>> timers_;
    double soonest_ = 0;  // no timer is due before this time
    double offset_ = 0;   // app time at which this agent's time was 0, pauses added
    double haltedAt_ = 0; // its time when it was halted
    int halts_ = 0;       // its own pause and those of its parents
    bool paused_ = false;
    bool removed_ = false;
    bool active_ = false; // stepped by the app
};
