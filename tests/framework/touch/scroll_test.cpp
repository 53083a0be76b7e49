/*
 * Checks how a node scrolls: following a finger, flinging, giving way past a bound, resting on
 * pins and sharing touches with a list inside it. List keeps the scroll position in a plain
 * number, which the node reads and writes through two functions, and collects the pins and ends
 * that the node reports. A case moves the finger, lets the app run and looks at these. Bounds and
 * pins are compared with ==, so the content must arrive exactly and not just come close.
 */
#include "engine/core/app.h"
#include "engine/view/display.h"
#include "framework/touch/tree.h"
#include "tests/support/finger.h"

#include <doctest/doctest.h>

#include <utility>
#include <vector>

namespace {
struct List {
    App app;
    Display display;
    ui::TouchTree tree{app.root()};
    std::shared_ptr<ui::Node> node = ui::getOrRegisterNode(display.newStage2D()->createNode());
    Finger finger{app};
    double position = 0;
    std::vector<int> pins, ends;

    // The functions and handlers set here hold `this`, so a List must stay where it was built.
    explicit List(ui::Scrolling settings) {
        settings.axis = ui::Scrolling::Axis::y;
        settings.getPosition = [this] { return position; };
        settings.setPosition = [this](double p) { position = p; };
        node->withShape(ui::ScreenMask{}).catchScroll(settings);
        node->evScrollPin.add([this](ui::Node&, int pin) { pins.push_back(pin); });
        node->evScrollEnd.add([this](ui::Node&, int pin) { ends.push_back(pin); });
    }
};

ui::Scrolling listSettings() {
    ui::Scrolling s;
    s.maxValue = 1000;
    s.friction = 1200;
    s.maxVelocity = 1000;
    return s;
}
} // namespace

TEST_CASE("content follows the finger, and rests where a slow finger leaves it") {
    List l(listSettings());
    l.finger.down(0, 500);
    l.finger.move(0, 400, 0.5);
    CHECK(l.position == doctest::Approx(100 - 40 / 3.0)); // less the way before it became a drag
    const double left = l.position;
    // After a second of rest the finger's earlier speed no longer counts, so letting go starts no
    // fling.
    l.app.run(1);
    l.finger.up();
    l.app.run(0.1);
    CHECK(l.position == doctest::Approx(left));
    // An end that comes from the finger is told as 0, even when it is on a pin; one that comes
    // from scrollTo() carries the pin's number.
    CHECK(l.ends == std::vector<int>{0});
}

TEST_CASE("a fling slows down and stops, a new drag stops it at once") {
    List l(listSettings());
    l.finger.down(0, 500);
    l.finger.move(0, 380, 0.1);
    l.finger.up();
    const double released = l.position;
    l.app.run(0.2);
    CHECK(l.position > released + 100);
    l.finger.down(0, 300);
    l.finger.move(0, 320);
    const double caught = l.position;
    l.app.run(1);
    CHECK(l.position == caught);
    // A caught fling reports no end, as the finger still holds the content.
    CHECK(l.ends.empty());
}

TEST_CASE("beyond a bound it gives way less and less, and returns exactly") {
    for (const double frame : {1 / 30.0, 1 / 60.0, 1 / 120.0}) {
        CAPTURE(frame);
        List l(listSettings());
        l.finger.down(0, 0);
        l.finger.move(0, 2000, 0.5);
        CHECK(l.position < -200);
        CHECK(l.position > -300);
        l.app.run(1);
        l.finger.up();
        // Whatever the length of a frame, the way back must land on 0 itself and report a single
        // end.
        for (double t = 0; t < 2; t += frame) l.app.frame(frame);
        CHECK(l.position == 0);
        CHECK(l.ends == std::vector<int>{0});
    }
}

TEST_CASE("with pins it always rests on one, the next in its direction") {
    for (const double frame : {1 / 30.0, 1 / 60.0, 1 / 120.0}) {
        CAPTURE(frame);
        ui::Scrolling settings = listSettings();
        // Pins are numbered from 1 by rising value, not as listed: 300 stands first here but is
        // pin 3, and 0 is pin 1.
        settings.pinlist = {300, 0, 150};
        settings.maxValue = 300;
        List l(settings);
        l.position = 145;
        l.finger.down(0, 500);
        // This is 200 per second, as in the first case. If the same 13.3 go before the drag
        // begins, 145 becomes about 151.7, just past 150, so the next pin upwards is 300 although
        // 150 is far nearer.
        l.finger.move(0, 480, 0.1);
        l.finger.up();
        l.pins.clear();
        l.app.frame(frame);
        REQUIRE(!l.pins.empty());
        CHECK(l.pins[0] == 3);
        for (double t = 0; t < 5; t += frame) l.app.frame(frame);
        CHECK(l.position == 300);
        CHECK(l.ends == std::vector<int>{0});

        // Going 300 within 0.1 s takes at least 3000 per second, so scrollTo() isn't held to the
        // maxVelocity of 1000.
        l.node->scrollTo(l.app.root(), 1, 99999);
        l.node->scrollTo(l.app.root(), 2, 99999); // does nothing while the first one runs
        l.app.run(0.1);
        CHECK(l.position == 0);
        CHECK(l.ends == std::vector<int>{0, 1});
    }
}

TEST_CASE("who picks pins by another rule than their distance hears of those") {
    ui::Scrolling settings = listSettings();
    settings.pinlist = {0, 100, 200};
    settings.nearestPin = [](double position, double velocity) { // the one that the finger goes to
        // Below 100 the division gives 0, so going up picks pin 2 and going back pin 1. By
        // distance it would be pin 1 both times, as the content is at most 30 from 0.
        return static_cast<int>(position / 100) + (velocity > 0 ? 2 : 1);
    };
    List l(settings);
    l.finger.down(0, 500);
    l.finger.move(0, 470, 0.1);
    CHECK(l.pins.back() == 2);
    l.finger.move(0, 480, 0.2);
    CHECK(l.pins.back() == 1);
}

TEST_CASE("who is sent to a pin arrives there, also out of a fling") {
    ui::Scrolling settings = listSettings();
    for (int i = 0; i <= 10; ++i) settings.pinlist.push_back(i * 100);
    settings.maxValue = 1000;
    for (const double glided : {0.05, 0.1, 0.2, 0.4})
        for (const int pin : {1, 3, 11}) {
            CAPTURE(glided);
            CAPTURE(pin);
            List l(settings);
            l.position = 500;
            l.finger.down(0, 500);
            l.finger.move(0, 420, 0.1);
            l.finger.up();
            l.app.run(glided);
            l.ends.clear();
            // Pin 1 lies against the fling and pin 11 along it. The fling that this replaces must
            // not add an end of its own.
            l.node->scrollTo(l.app.root(), pin, 2000);
            l.app.run(3);
            CHECK(l.position == (pin - 1) * 100);
            CHECK(l.ends == std::vector<int>{pin});
        }
}

TEST_CASE("a fling keeps the finger's speed, whenever in the frame the touches come") {
    for (const double speed : {200.0, 600.0, 1000.0})
        for (const double late : {0.0, 0.4, 0.9}) {
            CAPTURE(speed);
            CAPTURE(late);
            List l(listSettings());
            const double frame = 1 / 60.0;
            l.tree.touch(1, ui::TouchEvent::Type::down, {0, 500}, 0);
            for (int i = 0; i < 12; ++i) {
                // Touches carry their own time: with `late` 0 it is the end of the coming frame,
                // with 0.9 a tenth of the way into it. The place follows from the same time, so
                // the finger's speed is constant, and measuring it by frames instead would give a
                // wrong one.
                const double time = l.app.time() + frame * (1 - late);
                l.tree.touch(1, ui::TouchEvent::Type::move, {0, 500 - speed * time}, time);
                l.app.frame(frame);
            }
            const double time = l.app.time() + frame * (1 - late);
            l.tree.touch(1, ui::TouchEvent::Type::up, {0, 500 - speed * time}, time);
            const double released = l.position;
            l.app.frame(frame);
            CHECK((l.position - released) / frame == doctest::Approx(speed).epsilon(0.02));
        }
}

TEST_CASE("a finger that lands on a moving list holds it and taps nothing; on a resting one it taps") {
    List l(listSettings());
    int taps = 0;
    const auto item = ui::getOrRegisterNode(l.node->display()->createNode());
    item->withShape(ui::ScreenMask{}).catchTap();
    item->evTapped.add([&](ui::Node&, const ui::Tap&) { ++taps; });
    l.finger.down(0, 500);
    l.finger.move(0, 380, 0.1);
    l.finger.up();
    l.app.run(0.1);
    const double caught = l.position;
    l.finger.tap(0, 300);
    l.app.run(1);
    CHECK(l.position == caught);
    CHECK(taps == 0);
    l.finger.tap(0, 300);
    CHECK(taps == 1);
}

TEST_CASE("a list within a list takes what goes along its own way, and the wheel where it lies") {
    List outer(listSettings());
    const auto inner = ui::getOrRegisterNode(outer.node->display()->createNode());
    double across = 0;
    ui::Scrolling settings = listSettings();
    settings.getPosition = [&] { return across; };
    settings.setPosition = [&](double p) { across = p; };
    inner->withShape(Box{0, 0, 300, 100}).catchScroll(settings);
    const auto drag = [&](double dx, double dy) {
        outer.position = across = 0;
        outer.finger.down(200, 50);
        outer.finger.move(200 + dx, 50 + dy, 0.5);
        outer.finger.cancel();
        return std::pair(across > 50, outer.position > 50);
    };
    CHECK(drag(-100, -30) == std::pair(true, false));
    CHECK(drag(-30, -100) == std::pair(false, true));
    inner->stopCatchScroll(); // too short to scroll: it keeps no finger from the other
    CHECK(drag(-30, -100) == std::pair(false, true));

    const double before = outer.position;
    // The wheel goes to the list under it that scrolls: to outer while inner catches nothing, then
    // to inner, although that one moves sideways.
    outer.tree.wheel({200, 50}, 60);
    CHECK(outer.position == before + 60);
    inner->catchScroll(settings);
    outer.tree.wheel({200, 50}, 60);
    CHECK(across == 60);
}

TEST_CASE("caught on its way back, content stays under the finger") {
    List l(listSettings());
    l.finger.down(0, 0);
    l.finger.move(0, 600, 0.5);
    l.finger.up();
    l.app.run(0.1);
    const double caught = l.position;
    REQUIRE(caught < -50);
    l.finger.down(0, 300);
    // Past a bound the content moves less than the finger. The new hold must start from the place
    // that shows; taking that for the finger's own way would damp it a second time, and the
    // content would jump.
    l.finger.move(0, 301);
    CHECK(l.position == doctest::Approx(caught).epsilon(0.02));
}

TEST_CASE("content that a shorter range leaves outside glides back, also when it takes no more drags") {
    for (const double end : {100.0, 0.0}) {
        List l(listSettings());
        l.node->setScrollPosition(400);
        // Copying the settings in use keeps their two position functions, which listSettings()
        // doesn't fill in.
        ui::Scrolling shorter = *l.node->scrolling();
        shorter.maxValue = end;
        l.node->catchScroll(shorter);
        if (end == 0) l.node->stopCatchScroll();
        l.app.frame(1 / 60.0);
        CHECK(l.position > end);
        l.app.run(2);
        CHECK(l.position == end);
    }
}

TEST_CASE("a removed list stops, also from inside its own movement") {
    List l(listSettings());
    l.finger.down(0, 500);
    l.finger.move(0, 380, 0.1);
    l.finger.up();
    // The node goes in the middle of the step that moves it. `left` is read after that step, and
    // no later one may change it.
    l.node->evScroll.add([&](ui::Node& node, double) { node.remove(); });
    l.app.frame(0.01);
    const double left = l.position;
    l.app.run(1);
    CHECK(l.position == left);
}
