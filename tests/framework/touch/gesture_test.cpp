/*
 * Checks which nodes hear of a touch and in what order, from plain taps to drags, holds, drops,
 * locks and several fingers. Except for the one on shapes, the cases share Screen, whose box()
 * makes nodes that write their name and a mark into `seen`: v for the press, ! for the tap, ^ for
 * the release. The whole text is compared, so a wrong order fails like a missing event. `seen`
 * grows until it is cleared, which tap() does by itself and longer gestures must do by hand.
 */
#include "engine/core/app.h"
#include "engine/view/display.h"
#include "framework/touch/tree.h"
#include "tests/support/finger.h"

#include <doctest/doctest.h>

#include <string>
#include <utility>

namespace {
// The order of the members matters: the tree is built from the app's root and the stage from the
// display, so those two come first and go last.
struct Screen {
    App app;
    Display display;
    ui::TouchTree tree{app.root()};
    StagePtr stage = display.newStage2D();
    Finger finger{app};
    std::string seen;

    // 100 x 100, telling its taps and touches under its name.
    std::shared_ptr<ui::Node> box(const std::string& name, double x, double y, NodePtr parent = {}) {
        const NodePtr node = (parent ? parent : stage)->createNode();
        node->setPosition(x, y);
        const auto touch = ui::getOrRegisterNode(node);
        touch->withShape(Box{0, 0, 100, 100}).catchTap().catchTouch();
        // The name is copied into the handlers, which outlive this call; `what` may stay a
        // pointer, as string literals live as long as the program. With auto&&... one lambda fits
        // events of different arguments.
        const auto say = [this, name](const char* what) {
            return [=, this](auto&&...) { seen += name + what; };
        };
        touch->evTapped.add(say("! "));
        touch->evTouchDown.add(say("v "));
        touch->evTouchUp.add(say("^ "));
        return touch;
    }

    std::string tap(double x, double y) {
        seen.clear();
        finger.tap(x, y);
        return seen;
    }
};
} // namespace

TEST_CASE("a tap goes to the deepest and newest node, and is told before the release") {
    Screen s;
    const auto back = s.box("back", 0, 0), front = s.box("front", 50, 0),
               child = s.box("child", 60, 0, front->display());
    CHECK(s.tap(10, 10) == "backv back! back^ ");
    // 55 lies in back (0 to 100) and in front (50 to 150), and back isn't even told of the press.
    // child begins at 50 + 60 = 110, as its place counts from its parent.
    CHECK(s.tap(55, 10) == "frontv front! front^ ");
    // Those around it feel the touch, those behind it don't.
    CHECK(s.tap(120, 10) == "childv frontv child! child^ front^ ");
    CHECK(s.tap(300, 10) == "");
}

TEST_CASE("what hides, disables or cuts a node keeps touches from its children") {
    Screen s;
    const auto panel = s.box("panel", 0, 0), button = s.box("button", 0, 0, panel->display());
    panel->withScissor(Box{0, 0, 50, 50});
    // 60 is inside the button but past the scissor's 50, which cuts children too. The next tap
    // shows that 50 itself still counts as inside.
    CHECK(s.tap(60, 10) == "");
    CHECK(s.tap(50, 50) == "buttonv panelv button! button^ panel^ ");
    panel->disable();
    CHECK(s.tap(10, 10) == "");
    panel->enable();
    panel->display()->hide();
    CHECK(s.tap(10, 10) == "");
    panel->display()->show();
    // A screen that is locked in the middle of a press takes no tap.
    s.seen.clear();
    s.finger.down(10, 10);
    panel->disable();
    s.finger.up();
    CHECK(s.seen == "buttonv panelv button^ panel^ ");
}

TEST_CASE("a press that slides off is no tap; one that comes back is") {
    Screen s;
    s.box("a", 0, 0);
    s.finger.down(90, 50);
    s.finger.move(120, 50);
    s.finger.up();
    CHECK(s.seen == "av a^ ");
    s.seen.clear();
    s.finger.down(90, 50);
    s.finger.move(120, 50);
    // Time spent outside doesn't cost the tap: what counts is that the finger is back inside, at
    // 95, when it goes up.
    s.app.run(3);
    s.finger.move(95, 50);
    s.finger.up();
    CHECK(s.seen == "av a! a^ ");
    s.seen.clear();
    s.finger.down(90, 50);
    s.finger.cancel();
    CHECK(s.seen == "av a^ ");
}

TEST_CASE("drags and holds take the touch over, by distances in design pixels") {
    Screen s;
    const auto list = s.box("list", 0, 0), row = s.box("row", 0, 0, list->display());
    list->catchDrag();
    list->evDragBegin.add([&](auto&&...) { s.seen += "drag "; });
    list->evDragEnd.add([&](auto&&...) { s.seen += "end "; });
    s.display.setViewSize(1920, 1280); // a phone twice as sharp as the design
    s.finger.down(10, 10);
    // The straight way counts, not one axis: (20, 6) is about 20.9 long and still a tap, (20, 7)
    // is about 21.2 and a drag. In the design that is half, about 10.5.
    s.finger.move(30, 16);
    s.finger.up();
    CHECK(s.seen == "rowv listv row! row^ list^ ");
    s.seen.clear();
    s.finger.down(10, 10);
    s.finger.move(30, 17);
    s.finger.up();
    CHECK(s.seen == "rowv listv row^ list^ drag end ");

    row->catchHold();
    row->evHolded.add([&](auto&&...) { s.seen += "hold "; });
    // The finger goes out by `distance`, comes back and waits. 0.4 s is too short for a hold, 0.6
    // s is enough. After 12 pixels there is no hold even though the finger has returned, so its
    // farthest point counts; as 12 is too little for a drag, it ends as a tap.
    const struct {
        double distance, seconds;
        const char* wanted;
    } cases[] = {{10, 0.4, "rowv listv row! row^ list^ "},
                 {10, 0.6, "rowv listv row^ list^ hold "},
                 {12, 0.6, "rowv listv row! row^ list^ "}};
    for (const auto& c : cases) {
        s.seen.clear();
        s.finger.down(10, 10);
        s.finger.move(10 + c.distance, 10);
        s.finger.move(10, 10);
        s.app.run(c.seconds);
        s.finger.up();
        CHECK(s.seen == c.wanted);
    }
}

TEST_CASE("a touch lock refuses what it doesn't allow and ends with its holder") {
    Screen s;
    const auto a = s.box("a", 0, 0), b = s.box("b", 200, 0);
    a->catchDrag();
    a->evDragBegin.add([&](auto&&...) { s.seen += "drag "; });
    ui::TouchLock all = ui::filter();
    CHECK(s.tap(10, 10) == "");
    {
        ui::TouchLock others = ui::filter({a});
        all.cancel();
        CHECK(s.tap(10, 10) == "av a! a^ ");
        CHECK(s.tap(210, 10) == "");
        // Two locks hold now, and a is refused although `others` allows it: one refusal is enough.
        all = ui::filter({b});
        CHECK(s.tap(10, 10) == "");
        // A touch that went down under a lock stays locked.
        s.finger.down(10, 10);
        all.cancel();
    }
    // Both locks are gone by now, one cancelled and one ended with its scope, and 50 pixels would
    // make a drag. The touch still tells nothing, because it was judged when it went down.
    s.finger.move(60, 10);
    s.finger.up();
    CHECK(s.seen == "");
    CHECK(s.tap(210, 10) == "bv b! b^ ");
}

TEST_CASE("what opens over a screen with a single free button is free as well") {
    Screen s;
    const auto free = s.box("free", 0, 0), other = s.box("other", 200, 0);
    const StagePtr above = s.display.newStage2D();
    const auto dialog = s.box("dialog", 0, 0, above);
    // dialog isn't named here, but it lies on a newer stage than the free node and so stays open
    // to touches; other, on the same stage as free, does not.
    ui::TouchLock lesson = ui::filter({free});
    CHECK(s.tap(10, 10) == "dialogv dialog! dialog^ ");
    CHECK(s.tap(210, 10) == "");
    {
        const ui::TouchLock all = ui::filter();
        CHECK(s.tap(10, 10) == "");
    }
    above->remove();
    s.display.removeStage(above);
    CHECK(s.tap(10, 10) == "freev free! free^ ");
    free->display()->remove(); // with nothing left free it is a lock like others
    CHECK(s.tap(210, 10) == "");
}

TEST_CASE("who was pressed is released, also when a lock then refuses the touch") {
    Screen s;
    const auto panel = s.box("panel", 0, 0), face = s.box("face", 0, 0, panel->display());
    face->stopCatchTap(); // it only listens
    // panel catches taps, so the lock keeps even the press from it. face no longer does, and hears
    // both press and release.
    const ui::TouchLock lock = ui::filter();
    CHECK(s.tap(10, 10) == "facev face^ ");
}

TEST_CASE("nodes may go in the middle of their own touch") {
    Screen s;
    const auto panel = s.box("panel", 0, 0), button = s.box("button", 0, 0, panel->display());
    // The handler from box() was added first, so "button! " is written before the panel goes.
    // After that neither node gets a release.
    button->evTapped.add([&](auto&&...) { panel->remove(); });
    CHECK(s.tap(10, 10) == "buttonv panelv button! ");
    CHECK(s.tap(10, 10) == "");
    const auto late = s.box("late", 0, 0);
    late->evTouchDown.add([&](auto&&...) { late->display()->remove(); });
    CHECK(s.tap(10, 10) == "latev ");
    CHECK(late->isRemoved());
}

TEST_CASE("the stage on top is touched first, and a locked one not at all") {
    Screen s;
    const StagePtr above = s.display.newStage2D();
    s.box("dialog", 0, 0, above);
    s.box("scene", 0, 0);
    CHECK(s.tap(10, 10) == "dialogv dialog! dialog^ ");
    above->lock();
    CHECK(s.tap(10, 10) == "scenev scene! scene^ ");
    above->unlock();
    s.display.removeStage(above);
    s.display.addStage(above);
    CHECK(s.tap(10, 10) == "dialogv dialog! dialog^ ");
}

TEST_CASE("what is dragged can be dropped on the newest node below it") {
    Screen s;
    const auto card = s.box("card", 0, 0), slot = s.box("slot", 200, 0), other = s.box("other", 250, 0);
    s.seen.clear();
    card->catchDrag();
    for (const auto& [name, node] : {std::pair("slot", slot), std::pair("other", other)}) {
        node->catchDrop();
        // The pair holds a plain char pointer, and two of those can't be joined with +, so the
        // name becomes a std::string here.
        const auto say = [&s, &card, name = std::string(name)](const char* what) {
            return [&s, &card, name, what](ui::Node&, ui::Node& dragged) {
                CHECK(&dragged == card.get());
                s.seen += name + what;
            };
        };
        node->evDropOverBegin.add(say("+ "));
        node->evDropOverEnd.add(say("- "));
        node->evDropped.add(say("* "));
    }
    s.finger.down(50, 50);
    s.finger.move(220, 50, 0.1);
    // At 280 both slot (200 to 300) and other (250 to 350) are below, and the newer one wins. It
    // hears of its beginning before slot hears of its end; at the drop the end comes before the "*
    // ".
    s.finger.move(280, 50, 0.1);
    s.finger.up();
    CHECK(s.seen == "cardv card^ slot+ other+ slot- other- other* ");
}

TEST_CASE("a node that takes no more drops tells nothing more, also of a drag that is over it") {
    Screen s;
    const auto card = s.box("card", 0, 0), slot = s.box("slot", 200, 0);
    card->catchDrag();
    slot->catchDrop();
    slot->evDropOverBegin.add([&](ui::Node&, ui::Node&) { s.seen += "+ "; });
    slot->evDropOverEnd.add([&](ui::Node&, ui::Node&) { s.seen += "- "; });
    slot->evDropped.add([&](ui::Node&, ui::Node&) { s.seen += "* "; });
    s.finger.down(50, 50);
    s.seen.clear();
    s.finger.move(220, 50, 0.1);
    CHECK(s.seen == "card^ + ");
    // slot gets no "- " for the "+ " it had: not now, not when the finger leaves for 320, and no
    // new "+ " on the return. Once it catches drops again, the next step counts as a fresh
    // arrival.
    slot->stopcatchDrop();
    s.finger.move(320, 50, 0.1);
    s.finger.move(220, 50, 0.1);
    CHECK(s.seen == "card^ + ");
    slot->catchDrop();
    s.finger.move(221, 50);
    s.finger.up();
    CHECK(s.seen == "card^ + + - * ");
}

TEST_CASE("what goes while it is over a node leaves that at the next drag") {
    Screen s;
    auto first = s.box("first", 0, 0);
    const auto second = s.box("second", 0, 200), slot = s.box("slot", 200, 0);
    first->catchDrag(), second->catchDrag();
    slot->catchDrop();
    // exchange() empties `first` but hands on its pointer, which keeps the node alive until
    // remove() is done. Afterwards the test holds no reference to it.
    slot->evDropOverBegin.add([&](ui::Node&, ui::Node&) { std::exchange(first, {})->remove(); });
    slot->evDropOverEnd.add([&](ui::Node&, ui::Node&) { s.seen += "- "; });
    s.finger.down(50, 50);
    s.finger.move(220, 50), s.finger.move(221, 50);
    s.finger.up();
    s.finger.down(50, 250);
    s.seen.clear();
    // second moves down, never over slot, so this "- " can't be its own: it settles what the first
    // node left behind.
    s.finger.move(50, 350), s.finger.move(50, 351);
    CHECK(s.seen == "second^ - ");
}

TEST_CASE("several fingers are touches of their own, and what one drags no other does") {
    Screen s;
    const auto left = s.box("left", 0, 0), right = s.box("right", 200, 0), slot = s.box("slot", 400, 0);
    Finger second{.app = s.app, .index = 2};
    second.tap(250, 50);
    CHECK(s.seen == "");
    s.tree.setMaxTouchPoint(2);
    s.finger.down(50, 50);
    second.tap(250, 50);
    s.finger.up();
    CHECK(s.seen == "leftv rightv right! right^ left! left^ ");

    Point dragged;
    for (const auto& node : {left, right}) {
        node->catchDrag();
        node->evDragBegin.add([&](ui::Node&, ui::TouchEvent&) { s.seen += "drag "; });
    }
    left->evDragging.add([&](ui::Node&, ui::TouchEvent& touch) { dragged = {touch.x, touch.y}; });
    slot->catchDrop();
    for (const auto& [event, mark] : {std::pair(&slot->evDropOverBegin, "+ "), {&slot->evDropped, "* "}})
        event->add([&s, mark = mark](ui::Node&, ui::Node&) { s.seen += mark; });
    s.seen.clear();
    s.finger.down(50, 50), second.down(60, 50);
    s.finger.move(450, 50, 0.1);
    // The way is (30, 40), so 50 pixels and enough for a drag, but left already belongs to the
    // first finger. `dragged` must keep that one's 450.
    second.move(90, 90, 0.1);
    CHECK(dragged.x == doctest::Approx(450));
    CHECK(s.seen == "leftv leftv left^ drag + ");
    second.up();

    // Both are over the same place, each with its own beginning and end.
    s.seen.clear();
    second.down(250, 50);
    second.move(440, 50, 0.1);
    s.finger.up(), second.up();
    CHECK(s.seen == "rightv right^ drag + * * ");

    // A finger whose drag a lock refused keeps nothing from the other.
    ui::TouchLock lock = ui::filter();
    // 40 pixels would be a drag without the lock. The refused touch must not claim left, though
    // its finger still rests there.
    s.finger.down(50, 50), s.finger.move(90, 50);
    lock.cancel();
    s.seen.clear();
    second.down(50, 50), second.move(90, 50);
    CHECK(s.seen == "leftv left^ drag ");
    s.finger.up(), second.up();

    s.finger.down(50, 50), second.down(250, 50);
    s.seen.clear();
    // Finger 2 is beyond the new limit and ends at once with a release and no tap; finger 1 goes
    // on and still taps.
    s.tree.setMaxTouchPoint(1);
    CHECK(s.seen == "right^ ");
    s.finger.up();
    CHECK(s.seen == "right^ left! left^ ");

    // Lowered while a down ends the touch before it, it holds for that down already.
    s.tree.setMaxTouchPoint(2);
    right->evTouchUp.add([&](ui::Node&, ui::TouchEvent&) { s.tree.setMaxTouchPoint(1); });
    s.seen.clear();
    // The second down comes without an up, so it ends the old touch first. That release lowers the
    // limit to 1, and the very down that caused it is refused: there is no second "rightv ".
    second.down(250, 50), second.down(250, 50);
    CHECK(s.seen == "rightv right^ ");
}

TEST_CASE("a shape that is turned inside out is hit around it") {
    for (const ui::Shape& shape : {ui::Shape(Box{0, 0, 10, 10}), ui::Shape(ui::Circle{5, 5, 5})}) {
        ui::Shape turned = shape;
        ui::revertShape(turned);
        // One point in the middle, one outside and one on the edge. The last shows that an edge
        // belongs to either the shape or its reverse, not to both or neither.
        for (const Point p : {Point{5, 5}, {20, 5}, {10, 5}})
            CHECK(ui::test(turned, p) != ui::test(shape, p));
        turned.setRevert(false);
        CHECK(ui::test(turned, {5, 5}));
    }
}

TEST_CASE("a tap anywhere is taken from everything beneath") {
    Screen s;
    s.box("button", 0, 0);
    // This works once: the first tap is kept from button, press included, and the second reaches
    // it.
    ui::tapAnywhere(s.app.root(), [&] { s.seen += "anywhere "; });
    CHECK(s.tap(10, 10) == "anywhere ");
    CHECK(s.tap(10, 10) == "buttonv button! button^ ");
}
