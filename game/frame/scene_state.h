// What a scene is in the middle of, for one that passes from state to state with a clip between them.
#pragma once

#include "engine/core/removable.h"

#include <functional>
#include <string>

//     state_.evPostState: the old state plays its end, and calls `leave` when that is over;
//     state_.evPreState:  the new one plays its beginning, and calls `enter`.
// What nobody answers stays there. An answer that comes after the scene has gone does nothing.
class SceneState : public Removable {
  public:
    using Answer = std::function<void()>;

    const std::string& getState() const { return state_; }
    void setState(std::string state) { state_ = std::move(state); } // silently
    void changeState(const std::string& to) {
        const std::string next = to, old = std::exchange(state_, next);
        const Answer enter = bound([this] { evEnterState(state_); });
        evPostState(old, bound([this, old, next, enter] {
                        evLeaveState(old);
                        evPreState(next, enter);
                    }));
        evChangeState(old, next);
    }

    Event<std::string, Answer> evPostState, evPreState;
    Event<std::string, std::string> evChangeState; // from, to
    Event<std::string> evLeaveState, evEnterState;

  private:
    std::string state_ = "default";
};
