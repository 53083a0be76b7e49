// A countdown in whole seconds.
#pragma once

#include "engine/core/agent.h"

#include <functional>
#include <string>

// Ends with the agent that it is given. A listener may destroy it.
class Timer {
  public:
    explicit Timer(const Agent& agent) : rtAgent_(agent->createAgent()) {}
    Timer(const Timer&) = delete;
    Timer& operator=(const Timer&) = delete;
    ~Timer() { rtAgent_->remove(); }

    // From 1 second on. One that runs is cancelled first.
    void startCountDown(int seconds);
    // Both do nothing when none runs.
    void finishCountDown() { end(evFinish); }
    void cancelCountDown() { end(evCountDownCanceled); }
    void pause() { rtAgent_->pause(); }
    void resume() { rtAgent_->resume(); }

    double tickInterval = 1; // the length of a "second"; counts from the next start

    std::string getCountDownRemainMMSS() const;
    std::string getCountDownRemainHHMMSS() const;

    Event<int> evTick; // the seconds that remain
    Event<> evFinish, evCountDownCanceled;

  private:
    void end(const Event<>& event);

    Agent rtAgent_;
    Handle ticks_;
    int remaining_ = 0, run_ = 0;
    bool running_ = false;
};

// Each frame, with the seconds since the one before, the first time since now: the frame in which a phone wakes is as
// long as it has slept.
Handle countFromNow(const Agent& agent, std::function<void(double seconds)> count);

// "62:05", "01:02:05"; fractions are dropped.
std::string getMMSS(double seconds);
std::string getHHMMSS(double seconds);
