/*
 * The listeners write down what SceneState tells them and keep the two answers it hands out, so
 * the test decides when the old state has been left and when the new one may be entered. The text
 * in told shows the order of the events.
 */
#include "game/frame/scene_state.h"

#include <doctest/doctest.h>

TEST_CASE("a scene leaves one state and enters the next when it is ready, in this order") {
    SceneState state;
    std::string told;
    SceneState::Answer leave, enter;
    state.evPostState.add([&](const std::string& old, const SceneState::Answer& answer) {
        told += "post " + old + ", ";
        leave = answer;
    });
    state.evChangeState.add(
        [&](const std::string& old, const std::string& next) { told += old + " to " + next + ", "; });
    state.evLeaveState.add([&](const std::string& old) { told += "leave " + old + ", "; });
    state.evPreState.add([&](const std::string& next, const SceneState::Answer& answer) {
        told += "pre " + next + ", ";
        enter = answer;
    });
    state.evEnterState.add([&](const std::string& now) { told += "enter " + now; });

    state.changeState("aiming");
    // The new state holds at once, before either answer has been given.
    CHECK(state.getState() == "aiming");
    CHECK(std::exchange(told, "") == "post default, default to aiming, ");
    leave();
    CHECK(std::exchange(told, "") == "leave default, pre aiming, ");
    // setState() tells the listeners nothing, and the event that follows names the state of that
    // moment, no longer "aiming".
    state.setState("waiting");
    enter();
    CHECK(std::exchange(told, "") == "enter waiting");
    state.remove();
    leave(); // a clip that ends after its scene
    enter();
    CHECK(told.empty());
}
