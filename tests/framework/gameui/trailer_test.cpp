/*
 * Tests timed effects on widgets: moves, scalings, turns, flashes and whole lists or rows of
 * buttons that come and go. An effect is started on a fresh Stage, the clock is run to a moment in
 * the middle and then past the end, and the widget is compared with what Stage noted before the
 * start. The callback done counts in told, which shows that an effect reports its end once and not
 * early. Endless effects give a Handle instead, and cancelling it must restore the widget.
 */
#include "framework/gameui/trailer.h"
#include "framework/gameui/trailer_effects.h"
#include "tests/support/layout_screen.h"

#include <doctest/doctest.h>

using namespace gameui;

namespace {
// The order of the members matters: the layer is built first, then a and node are taken from it,
// and their places are noted before an effect can move them. done holds this, so a Stage must stay
// where it was made.
struct Stage : LayoutScreen {
    Built built = layer(R"({Name = "a", Position = {X = 100, Y = 100}}, {Name = "b", VisibleForFrame = false},
                           {Name = "c", VisibleForFrame = false},
                           {Name = "txt", ctype = "TextObjectData", LabelText = "-"})");
    UIBase& a = built.symbols["a"];
    const NodePtr node = a.getNode();
    const Point place = a.getPosition(), nodePlace = node->getPosition();
    int told = 0;
    std::function<void()> done = [this] { ++told; };

    // Compares exactly, without tolerance, so an effect has to set the final values itself and not
    // just come near them.
    bool isInPlace() const {
        const auto same = [](Point p, Point q) { return p.x == q.x && p.y == q.y; };
        return same(a.getPosition(), place) && same(node->getPosition(), nodePlace) && a.getScale().x == 1 &&
               node->getRotation() == 0 && node->getAlpha() == 1;
    }
};
} // namespace

TEST_CASE("whatever comes or goes ends whole and in its place") {
    using Start = void (*)(Stage&);
    // seen is whether the widget is visible at the end. Those that go away for good are back in
    // place too, but hidden, so that they can be shown again as they were.
    const struct {
        Start start;
        bool seen;
    } cases[] = {
        {[](Stage& s) { trailer::uiNodeMoveFrom(s.agent, s.a, 1, 0, 0, s.done); }, true},
        {[](Stage& s) { trailer::uiNodeMoveFromDistance(s.agent, s.a, 1, 50, 0, s.done); }, true},
        {[](Stage& s) { trailer::uiNodeMoveOut(s.agent, s.a, 1, 0, 0, s.done); }, true},
        {[](Stage& s) { trailer::uiNodeMoveOutDistance(s.agent, s.a, 1, 50, 0, s.done); }, true},
        {[](Stage& s) { trailer::uiNodeScaleIn(s.agent, s.a, 1, 0, 0, s.done); }, true},
        {[](Stage& s) { trailer::uiNoderotationFrom(s.agent, s.a, 1, 3, s.done); }, true},
        {[](Stage& s) { trailer::uiNodeAppearMoveIn(s.agent, s.a, 1, 0, 0, s.done); }, true},
        {[](Stage& s) { trailer::drop(s.agent, s.a, 1, s.done); }, true},
        {[](Stage& s) { trailer::packUp(s.agent, s.a, 1, s.done); }, false},
        {[](Stage& s) {
             trailer::elasticityShow(s.agent, s.node, 1, {0, 0}, {200, 600}, s.done);
         },
         true},
        {[](Stage& s) {
             trailer::elasticityScale(s.agent, s.node, 1, {0, 0}, {1.2, 1.2}, s.done);
         },
         true},
        {[](Stage& s) {
             trailer::moveItemsToDistance(s.agent, {s.built.symbols.all().at("a")}, 0.8, 50, 0, s.done);
         },
         false},
    };
    for (const auto& one : cases) {
        CAPTURE(&one - cases);
        Stage s;
        one.start(s);
        // Half a second is within the shortest effect here, 0.8 s; the further second takes the
        // clock to 1.5, past the longest.
        s.app.run(0.5);
        CHECK(!s.isInPlace());
        CHECK(s.told == 0);
        s.app.run(1);
        CHECK(s.isInPlace());
        CHECK(s.a.isVisible() == one.seen);
        CHECK(s.told == 1);
    }
}

TEST_CASE("cancelled, an endless effect puts back what it changed") {
    Stage s;
    Handle shaking = trailer::shakeInterval(s.agent, s.node, 1, 0.1, 2, 0.5);
    s.app.run(0.9);
    CHECK(s.isInPlace());
    s.app.run(0.2);
    // doctest scales epsilon by one plus the larger value, so the tolerance is at least 0.3 here:
    // a node that still stands at 0 fails, one that is a little off its peak passes.
    CHECK(s.node->getRotation() == doctest::Approx(0.5).epsilon(0.2));
    shaking.cancel();
    CHECK(s.isInPlace());

    Label& text = s.built.symbols.get<Label>("txt");
    Handle changing = trailer::uiNodeChangeText(s.agent, text, "one", "two", 1);
    s.app.run(1);
    const std::string before = text.getText();
    s.app.run(1);
    CHECK(text.getText() != before);
    changing.cancel();
    CHECK(text.getNode()->getAlpha() == 1);
}

TEST_CASE("cards turn, lights flash, and what falls comes to rest") {
    Stage s;
    const NodePtr back = s.built.symbols["b"].getNode();
    trailer::turnOverX(s.agent, s.node, back, 1, s.done);
    s.app.run(2);
    CHECK(s.node->getScale().x == 0);
    CHECK(back->getScale().x == doctest::Approx(1));
    trailer::flash(s.agent, s.node, 1, s.done);
    s.app.run(2);
    CHECK(s.node->getAlpha() == doctest::Approx(0));

    const double ground = back->getPosition().y;
    // It starts 50 short of the ground, and the height is compared exactly, so the last step has
    // to land on the ground and not pass it.
    trailer::gravityDrop(s.agent, back, {0, ground - 50}, {30, 0}, 2000, s.done);
    s.app.run(5);
    CHECK(back->getPosition().y == ground);
    CHECK(s.told == 3);
}

TEST_CASE("lists fly in one after another, the rest with the last") {
    Stage s;
    const auto& all = s.built.symbols.all();
    trailer::listViewMoveIn(s.agent, {all.at("a"), all.at("b"), all.at("c")}, 0.5, 0.2, 2, s.done);
    const auto seen = [&] {
        return s.a.isVisible() + s.built.symbols["b"].isVisible() + s.built.symbols["c"].isVisible();
    };
    // Only a is visible from the start; b and c come in with their turn. With 0.2 s between them,
    // 0.3 s shows the second but not yet the third.
    CHECK(seen() == 1);
    s.app.run(0.3);
    CHECK(seen() == 2);
    s.app.run(1);
    CHECK(seen() == 3);
    CHECK(s.isInPlace());
    CHECK(s.told == 1);
}

TEST_CASE("buttons unroll in turn, and roll up from the last") {
    Stage s;
    const auto& all = s.built.symbols.all();
    const std::vector<trailer::ScrollButton> buttons{{all.at("a"), all.at("txt"), all.at("txt")},
                                                     {all.at("b"), all.at("c"), all.at("c")}};
    std::string heard;
    const auto play = [&](const std::string& name) { heard += name + " "; };
    const auto seen = [&] { return std::pair(s.a.isVisible(), s.built.symbols["b"].isVisible()); };
    trailer::scorllFlash(s.agent, buttons, 1, play, s.done);
    // a was visible before, so the effect has to hide both buttons at once and then bring them
    // back in turn. Leaving goes the other way: after 1.2 s b is gone and a still there.
    CHECK(seen() == std::pair(false, false));
    s.app.run(0.3);
    CHECK(seen() == std::pair(true, false));
    s.app.run(0.5);
    CHECK(seen() == std::pair(true, true));
    CHECK(s.told == 0);
    s.app.run(1.3);
    CHECK(s.told == 1);
    trailer::scorllLeaveFlash(s.agent, buttons, 1, play, s.done);
    s.app.run(1.2);
    CHECK(seen() == std::pair(true, false));
    s.app.run(1);
    CHECK(seen() == std::pair(false, false));
    CHECK(s.told == 2);
    CHECK(heard == "sound_scrollspread sound_scrollspread sound_scrollback sound_scrollback ");
}
