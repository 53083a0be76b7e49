// From a layout's source to widgets on screens of different sizes.
#include "engine/core/tabletext.h"
#include "framework/gameui/action.h"
#include "tests/support/layout_screen.h"
#include "tools/assets/fault.h"
#include "tools/assets/layout.h"
#include "tools/assets/parts.h"
#include "tools/assets/pictures.h"

#include <doctest/doctest.h>

namespace {
Value table(const std::string& text) {
    std::string error;
    const Value value = evalTable(text, error);
    REQUIRE_MESSAGE(error.empty(), error);
    return value;
}

const char* const drawn = R"({
    ic_home = {w = 64, h = 64, sheet = "res://a.plist"},
    s9_card = {w = 108, h = 111, sheet = "res://a.plist", cut = {40, 38, 40, 45}, shadow = {10, 8, 10, 15}},
    fill = {w = 400, h = 20, image = "res://fill.png"},
})";

LayoutResult compile(const std::string& source) {
    Parts parts;
    parts.add(table(R"({
        styles = {title = {font = "title", size = 40}},
        parts = {
            card = {text = "", w = 200, {"frame", "s9_card", name = "$name", w = "$w", h = 100,
                {"text", "$text!", when = "$text", style = "title", name = "txt_$(name)_title", w = 100}, {"children"}}},
            endless = {{"endless"}},
        },
    })"));
    return compileLayout("pop_test", table(source), parts, Pictures(table(drawn)),
                         {{{"pop_other", "res://other.layd"}}, {}});
}

std::string faultOf(const std::string& source) {
    try {
        compile(source);
    } catch (const Fault& fault) {
        return fault.what() + (" | " + fault.culprit);
    }
    return {};
}
} // namespace

TEST_CASE("a node keeps to the edges that its source names, on every screen") {
    struct {
        const char* place;
        Box small, wide; // on 960 x 640 and on 1386 x 720
    } const cases[] = {
        {"x=10, y=20", {10, 20, 110, 70}, {10, 20, 110, 70}},
        {"at=\"right\", x=10", {850, 295, 950, 345}, {1276, 335, 1376, 385}},
        {"at=\"bottom right\", x=10, y=20", {850, 570, 950, 620}, {1276, 650, 1376, 700}},
        {"at=\"center\"", {430, 295, 530, 345}, {643, 335, 743, 385}},
        {"at=\"top center\", x=-30, y=8", {400, 8, 500, 58}, {613, 8, 713, 58}},
        {"at=\"center\", px=0.25", {190, 295, 290, 345}, {296.5, 335, 396.5, 385}},
        {"at=\"left right top\", l=10, r=30, y=5", {10, 5, 930, 55}, {10, 5, 1356, 55}},
        {"at=\"fill\", x=4", {4, 0, 956, 640}, {4, 0, 1382, 720}},
    };
    LayoutScreen screen;
    for (const auto& one : cases) {
        CAPTURE(one.place);
        for (const bool wide : {false, true}) {
            screen.display.setContentSize(wide ? 1386 : 960, wide ? 720 : 640);
            const std::string node = std::string("{\"box\", name=\"it\", w=100, h=50, ") + one.place + "}";
            screen.write("test.layd", stringize(compile("{\"screen\", " + node + "}").document));
            gameui::loadCCBFile("res://test.layd");
            gameui::Built built = gameui::newCCSLayer(screen.agent, "res://test.layd");
            const gameui::UIBase& it = built.symbols["it"];
            const Box local = it.getLocalRect(), &wanted = wide ? one.wide : one.small;
            const Point from = it.getNode()->localToWorld({local.left, local.top});
            const Point to = it.getNode()->localToWorld({local.right, local.bottom});
            CHECK(from.x == doctest::Approx(wanted.left));
            CHECK(from.y == doctest::Approx(wanted.top));
            CHECK(to.x == doctest::Approx(wanted.right));
            CHECK(to.y == doctest::Approx(wanted.bottom));
            built.remove();
        }
    }
    CHECK(screen.warnings == "");
}

TEST_CASE("parts take texts, defaults and children; what lies in a frame doesn't lie in its shadow") {
    const LayoutResult made = compile(
        R"({"screen", {"card", "Hello", name = "a", {"box", name = "inside", w = 10, h = 10}}, {"card", name = "b"}})");
    CHECK(made.symbols == std::set<std::string>{"a", "txt_a_title", "inside", "b"});
    const Value& card = made.document["Content"]["Content"]["ObjectData"]["Children"][1];
    CHECK(card["Size"]["X"].number() == 220);
    CHECK(card["LeftMargin"].number() == -10);
    CHECK(card["Children"][1]["LabelText"].text() == "Hello!");
    CHECK(card["Children"][1]["FontSize"].number() == 40);
    CHECK(card["Children"][2]["LeftMargin"].number() == 10);
    CHECK(card["Children"][2]["TopMargin"].number() == 8);
}

TEST_CASE("a motion counts from the node's own place") {
    LayoutScreen screen;
    screen.write(
        "test.layd",
        stringize(
            compile(
                R"({"screen", clips = {up = "0-10"}, {"box", name = "it", at = "center", y = 40, w = 100, h = 50,
                    move = {y = "0:-100 10:0", alpha = "0:0 hold 10:1"}}})")
                .document));
    gameui::loadCCBFile("res://test.layd");
    gameui::Built built = gameui::newCCSLayer(screen.agent, "res://test.layd");
    gameui::Action action(screen.agent, built.actionData, built.symbols);
    const NodePtr& node = built.symbols["it"].getNode();
    action.setCurrentFrame(5);
    CHECK(node->localToWorld({}).y == doctest::Approx(320 + 40 - 50));
    CHECK(node->getAlpha() == 0);
    action.setCurrentFrame(10);
    CHECK(node->localToWorld({}).y == doctest::Approx(360));
    CHECK(node->getAlpha() == 1);
    built.remove();
}

TEST_CASE("what a source asks for and nobody has is told with the word that is wrong") {
    struct {
        const char *source, *fault;
    } const cases[] = {
        {R"({"screen", {"picture", "ic_hoem"}})", "there is no picture ic_hoem | ic_hoem"},
        {R"({"screen", {"buton"}})", "there is no kind or part buton | buton"},
        {R"({"screen", {"file", "pop_mine"}})", "there is no layout pop_mine | pop_mine"},
        {R"({"screen", {"box", name = "a"}, {"box", name = "a"}})", "the name a is there twice | a"},
        {R"({"screen", {"frame", "ic_home", w = 9, h = 9}})",
         "ic_home has no cut lines: it can't stretch | ic_home"},
        {R"({"screen", {"bar", "ic_home"}})",
         "ic_home lies in a sheet: a bar needs a file of its own | ic_home"},
        {R"({"screen", {"card", colour = 1}})", "part card takes no colour | colour"},
        {R"({"screen", {"text", "a", style = "huge"}})", "there is no style huge | huge"},
        {R"({"screen", {"box", at = "middle"}})",
         "at takes left, right, top, bottom, center and fill | middle"},
        {R"({"screen", {"box", fill = "red"}})", "a colour is written #RRGGBB | red"},
        {R"({"screen", {"box", move = {y = "5:1 5:2"}}})", "the frames of a motion must grow | 5:2"},
        {R"({"screen", {"box", move = {y = "0:1 soon 5:2"}}})", "there is no easing soon | soon"},
        {R"({"screen", {"endless"}})", "part endless uses itself without end | endless"},
        {R"({"room"})", "a layout is a screen, a widget or an effect, not a room | room"},
    };
    for (const auto& one : cases) CHECK(faultOf(one.source) == one.fault);
}
