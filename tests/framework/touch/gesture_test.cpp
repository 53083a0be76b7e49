#include "engine/core/app.h"
#include "framework/touch/tree.h"
#include "tests/support/finger.h"

#include <doctest/doctest.h>

#include <string>

namespace {
// A node at a place in its parent.
struct Box : ui::Node {
    Box(double left, double top) : x(left), y(top) {}
    bool isVisible() const override { return visible; }
    ui::Point toLocal(ui::Point p) const override { return {p.x - x, p.y - y}; }

    double x, y;
    bool visible = true;
};

struct Stage {
    App app;
    ui::TouchTree tree{app.root()};
    Agent agent = app.root()->createAgent();
    std::shared_ptr<Box> root = std::make_shared<Box>(0, 0);
    Finger finger{app};
    std::string seen;

    Stage() { tree.addRoot(agent, root); }

    // 100 x 100, telling its taps and touches under its name.
    std::shared_ptr<Box> box(const std::string& name, double x, double y, std::shared_ptr<Box> parent = {}) {
        const auto node = std::make_shared<Box>(x, y);
        node->withShape(ui::Rect{0, 0, 100, 100}).catchTap().catchTouch();
        const auto say = [this, name](const char* what) {
            return [=, this](auto&&...) { seen += name + what; };
        };
        node->evTapped.add(say("! "));
        node->evTouchDown.add(say("v "));
        node->evTouchUp.add(say("^ "));
        (parent ? parent : root)->addChild(node);
        return node;
    }

    std::string tap(double x, double y) {
        seen.clear();
        finger.tap(x, y);
        return seen;
    }
};
} // namespace

TEST_CASE("a tap goes to the deepest and newest node, and is told before the release") {
    Stage s;
    const auto back = s.box("back", 0, 0), front = s.box("front", 50, 0),
               child = s.box("child", 60, 0, front);
    CHECK(s.tap(10, 10) == "backv back! back^ ");
    CHECK(s.tap(55, 10) == "frontv front! front^ ");
    // Those around it feel the touch, those behind it don't.
    CHECK(s.tap(120, 10) == "childv frontv child! child^ front^ ");
    CHECK(s.tap(300, 10) == "");
}

TEST_CASE("what hides, disables or cuts a node keeps touches from its children") {
    Stage s;
    const auto panel = s.box("panel", 0, 0), button = s.box("button", 0, 0, panel);
    panel->withScissor(ui::Rect{0, 0, 50, 50});
    CHECK(s.tap(60, 10) == "");
    CHECK(s.tap(50, 50) == "buttonv panelv button! button^ panel^ ");
    panel->disable();
    CHECK(s.tap(10, 10) == "");
    panel->enable();
    panel->visible = false;
    CHECK(s.tap(10, 10) == "");
    panel->visible = true;
    // A screen that is locked in the middle of a press takes no tap.
    s.seen.clear();
    s.finger.down(10, 10);
    panel->disable();
    s.finger.up();
    CHECK(s.seen == "buttonv panelv button^ panel^ ");
}

TEST_CASE("a press that slides off is no tap; one that comes back is") {
    Stage s;
    s.box("a", 0, 0);
    s.finger.down(90, 50);
    s.finger.move(120, 50);
    s.finger.up();
    CHECK(s.seen == "av a^ ");
    s.seen.clear();
    s.finger.down(90, 50);
    s.finger.move(120, 50);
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
    Stage s;
    const auto list = s.box("list", 0, 0), row = s.box("row", 0, 0, list);
    list->catchDrag();
    list->evDragBegin.add([&](auto&&...) { s.seen += "drag "; });
    list->evDragEnd.add([&](auto&&...) { s.seen += "end "; });
    s.tree.designPerPixel = 0.5; // a phone twice as sharp as the design
    s.finger.down(10, 10);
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
    Stage s;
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
        all = ui::filter({b});
        CHECK(s.tap(10, 10) == "");
        // A touch that went down under a lock stays locked.
        s.finger.down(10, 10);
        all.cancel();
    }
    s.finger.move(60, 10);
    s.finger.up();
    CHECK(s.seen == "");
    CHECK(s.tap(210, 10) == "bv b! b^ ");
}

TEST_CASE("nodes may go in the middle of their own touch") {
    Stage s;
    const auto panel = s.box("panel", 0, 0), button = s.box("button", 0, 0, panel);
    button->evTapped.add([&](auto&&...) { panel->remove(); });
    CHECK(s.tap(10, 10) == "buttonv panelv button! ");
    CHECK(s.tap(10, 10) == "");
    s.box("late", 0, 0)->evTouchDown.add([&](auto&&...) { s.agent->remove(); });
    CHECK(s.tap(10, 10) == "latev ");
    CHECK(s.root->isRemoved());
}
