/*
 * Drives events, agents and removable objects through an App whose time is handed in by frame and
 * run, so that ticks can be counted exactly. The cases are about changes made in the middle of
 * things: listeners cancelled during a dispatch, an event destroyed by its own listener, an object
 * let go by its own callback.
 */
#include "engine/core/app.h"
#include "engine/core/removable.h"

#include <doctest/doctest.h>

#include <string>

TEST_CASE("listeners come and go while an event is dispatched") {
    Event<int> ev;
    std::string seen;
    Handle second;
    // In the first dispatch this listener cancels the second before its turn and adds a third,
    // which has to wait for the next dispatch. Hence "a1", then "a2" and "c".
    ev.add([&](int n) {
        seen += "a" + std::to_string(n);
        second.cancel();
        if (n == 1) ev.add([&](int) { seen += "c"; });
    });
    second = ev.add([&](int) { seen += "b"; });
    ev(1);
    CHECK(seen == "a1");
    ev(2);
    CHECK(seen == "a1a2c");
}

TEST_CASE("an event may end inside its own dispatch") {
    auto ev = std::make_unique<Event<>>();
    std::string seen;
    ev->add([&, text = std::string("still mine")] {
        // This destroys the event while its listener runs. The captured text must outlive that
        // until the listener returns, and the second listener is no longer called.
        ev.reset();
        seen += text;
    });
    ev->add([&] { seen += "never"; });
    (*ev)();
    CHECK(seen == "still mine");
}

TEST_CASE("timers keep their rhythm through a stall and end with their agent") {
    App a;
    const Agent agent = a.root()->createAgent();
    int ticks = 0, frames = 0, once = 0;
    agent->onTimer(0.1, [&] { ++ticks; });
    agent->onTimer(
        0.1, [&] { ++once; }, 2);
    agent->onFrame([&](double, double) { ++frames; });
    a.frame(0.05);
    CHECK(ticks == 0);
    // The time adds up to 1.01, so the timer catches up on ten ticks of 0.1 within one frame. The
    // other timer stops after its two, and onFrame is told once per frame, however long.
    a.frame(0.96);
    CHECK(ticks == 10);
    CHECK(once == 2);
    CHECK(frames == 2);
    agent->after(0, [&] { agent->remove(); });
    a.run(1);
    CHECK(ticks == 10);
    CHECK(frames == 2);
}

TEST_CASE("the next frame is never this one, whoever asks") {
    App a;
    const Agent first = a.root()->createAgent(), second = a.root()->createAgent();
    int frame = 0, ranIn = 0;
    first->onFrame([&](double, double) {
        // The request comes from another agent's callback in frame 1, and second may still have
        // its turn in that frame. It must run in frame 2 all the same.
        if (++frame == 1) second->nextTick([&] { ranIn = frame; });
    });
    second->onFrame([](double, double) {});
    for (int i = 0; i < 3; ++i) a.frame(0.01);
    CHECK(ranIn == 2);
}

TEST_CASE("a paused agent's time stands still, and its children's") {
    App a;
    const Agent parent = a.root()->createAgent(), child = parent->createAgent();
    int ticks = 0;
    child->onTimer(1, [&] { ++ticks; });
    a.run(0.5);
    parent->pause();
    a.run(5);
    child->pause();
    parent->resume();
    a.run(5);
    CHECK(ticks == 0);
    child->resume();
    // Neither the five seconds under the paused parent nor the five under its own pause count.
    // From 0.5 on, 0.6 more pass the full second once.
    CHECK(child->time() == doctest::Approx(0.5).epsilon(0.01));
    a.run(0.6);
    CHECK(ticks == 1);
}

TEST_CASE("what was made through an object falls silent with it") {
    struct Screen : Removable {
        int removed = 0;
        void onRemove() override { ++removed; }
    };
    App a;
    Event<int> ev;
    int heard = 0;
    auto screen = std::make_unique<Screen>();
    Screen* raw = screen.get();
    screen->on(ev, [&](int n) { heard += n; });
    const std::function<void(int)> reply = screen->bound([&](int n) {
        heard += n;
        letGo(screen);
        CHECK(raw->removed == 1); // still there until the frame ends
    });
    ev(1);
    reply(10);
    ev(100);
    reply(1000);
    // Only 1 and 10 are heard. After letGo both the listener and the bound function ignore their
    // calls, though the object itself lasts until the frame ends.
    CHECK(heard == 11);
    a.frame(0);
}
