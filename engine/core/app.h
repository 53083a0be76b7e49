// The stepped app: one clock, one source of chance, the root of all agents.
#pragma once

#include "engine/core/agent.h"
#include "engine/core/random.h"

#include <functional>
#include <memory>
#include <utility>
#include <vector>

// The program has one; a test makes its own and steps it. Nothing else reads a clock, sleeps or rolls dice.
class App {
  public:
    App();
    ~App();
    App(const App&) = delete;
    App& operator=(const App&) = delete;

    // One frame, `delta` seconds after the one before: timers and frame callbacks run, then what was let go
    // is freed.
    void frame(double delta);

    // Steps of a sixtieth of a second until `seconds` have passed: how tests let time go by.
    void run(double seconds);

    // Seconds since the start, the sum of all deltas.
    double time() const { return time_; }

    // Seconds since 1970 by the machine's clock, or as a test has set them; then they follow time().
    double wallTime() const;
    void setWallTime(double seconds);

    const Agent& root() const { return root_; }

    // Keeps an object until the running frame ends, since one of its own callbacks may still be at work.
    void bury(std::shared_ptr<void> object) { graves_.push_back(std::move(object)); }

    // The application goes to the background, and comes back.
    Event<> evPause;
    Event<> evResume;

    Random random;

  private:
    friend class RtAgent;

    Agent root_;
    std::vector<Agent> active_; // agents with timers or frame callbacks, in the order in which they woke
    std::vector<std::shared_ptr<void>> graves_;
    double time_ = 0;
    size_t frames_ = 0; // so far, the running one included
    double wallOffset_ = 0;
    double owed_ = 0; // of run()
    bool wallSet_ = false;
    App* previous_;
};

// The app that runs. There is none before main or the test has made it.
App& app();

// Removes an object that its owner holds, and frees it when the frame ends. Nothing when there is none.
template <class T> void letGo(std::shared_ptr<T>& object) {
    if (std::shared_ptr<T> gone = std::exchange(object, nullptr)) {
        gone->remove();
        app().bury(std::move(gone));
    }
}
template <class T> void letGo(std::unique_ptr<T>& object) {
    std::shared_ptr<T> gone = std::move(object);
    letGo(gone);
}
