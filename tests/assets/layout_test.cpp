// From a layout's source to widgets on screens of different sizes.
#include "engine/core/tabletext.h"
#include "framework/gameui/action.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/switch.h"
#include "tests/support/layout_screen.h"
#include "tools/assets/fault.h"
#include "tools/assets/layout.h"
#include "tools/assets/parts.h"
#include "tools/assets/pictures.h"

#include <doctest/doctest.h>

namespace {
// Ends the test when the text itself doesn't parse, so that broken test data isn't taken for a
// fault of the layout.
Value table(const std::string& text) {
    std::string error;
    const Value value = evalTable(text, error);
    REQUIRE_MESSAGE(error.empty(), error);
    return value;
}

// Three kinds of picture: ic_home lies in a sheet and has no cut lines, s9_card has cut lines and
// a shadow, and fill has a file of its own. The shadow adds 10 on the left and on the right and 8
// at the top, so a card 200 wide needs a picture 220 wide.
const char* const drawn = R"({
    ic_home = {w = 64, h = 64, sheet = "res://a.plist"},
    s9_card = {w = 108, h = 111, sheet = "res://a.plist", cut = {40, 38, 40, 45}, shadow = {10, 8, 10, 15}},
    fill = {w = 400, h = 20, image = "res://fill.png"},
})";

// Compiles a source against fixed styles, parts and pictures, with pop_other as the one other
// layout. In the parts, "$text!" with "Hello" gives "Hello!", "txt_$(name)_title" with "a" gives
// txt_a_title, and "ic_home$_state" gives ic_home without a state and ic_home_lit with "lit". A
// node whose `when` is empty or doesn't hold is left out.
LayoutResult compile(const std::string& source, std::string_view shape = "middle") {
    Parts parts;
    parts.add(table(R"({
        styles = {title = {font = "title", size = 40}},
        parts = {
            card = {text = "", w = 200, {"frame", "s9_card", name = "$name", w = "$w", h = 100,
                {"text", "$text!", when = "$text", style = "title", name = "txt_$(name)_title", w = 100},
                {"children"}}},
            endless = {{"endless"}},
            sign = {size = 96, state = "", under = "", {"box", w = "$size-6*0.5", h = 10,
                {"picture", "ic_home$_state", when = "$size!=96"}, {"text", "$state"},
                {"pile", when = "$under", name = "pile", "$under"}}},
        },
    })"));
    return compileLayout("pop_test", table(source), parts, Pictures(table(drawn)),
                         {{{"pop_other", "res://other.layd"}}, {}}, shape);
}

// Goes the whole way from source to widgets: compiled, written as text, loaded and built, on a
// display that has its size before that. Each one writes the same test.layd, so it has to be
// loaded again after the write.
struct Shown {
    Shown(LayoutScreen& screen, const std::string& source, double width = 960, double height = 640) {
        screen.display.setContentSize(width, height);
        screen.write("test.layd", stringize(compile(source).document));
        gameui::loadCCBFile("res://test.layd");
        built = gameui::newCCSLayer(screen.agent, "res://test.layd");
    }
    ~Shown() { built.remove(); }

    // In the screen's frame.
    Box box(const char* name) const {
        const gameui::UIBase& it = built.symbols[name];
        const Box local = it.getLocalRect();
        const Point from = it.getNode()->localToWorld({local.left, local.top});
        const Point to = it.getNode()->localToWorld({local.right, local.bottom});
        return {from.x, from.y, to.x, to.y};
    }

    gameui::Built built;
};

// An empty answer means that the source compiled, so a fault that is expected and doesn't come
// shows up as a difference in the text.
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
    // For a box of 100 x 50: at the right with x = 10 it begins at 960 - 10 - 100 = 850 and,
    // centred in the height, at (640 - 50) / 2 = 295. px = 0.25 puts its centre at a quarter of
    // the width, 240 or 346.5. With fill, x is the margin on both sides: 4 to 956.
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
            const std::string node = std::string("{\"box\", name=\"it\", w=100, h=50, ") + one.place + "}";
            const Shown shown(screen, "{\"screen\", " + node + "}", wide ? 1386 : 960, wide ? 720 : 640);
            const Box box = shown.box("it"), &wanted = wide ? one.wide : one.small;
            CHECK(box.left == doctest::Approx(wanted.left));
            CHECK(box.top == doctest::Approx(wanted.top));
            CHECK(box.right == doctest::Approx(wanted.right));
            CHECK(box.bottom == doctest::Approx(wanted.bottom));
            if (wide) continue;
            // A window that is resized shows what a fresh start would.
            screen.display.setContentSize(1386, 720);
            CHECK(shown.box("it").left == doctest::Approx(one.wide.left));
            CHECK(shown.box("it").right == doctest::Approx(one.wide.right));
            CHECK(shown.box("it").bottom == doctest::Approx(one.wide.bottom));
        }
    }
    CHECK(screen.warnings == "");
}

TEST_CASE("a row gives what is left, and keeps its children to its ends on every screen") {
    // The rest is what sizes and gaps leave: 960 - 100 - 50 - 2 * 10 = 790, so the third begins at
    // 110 + 790 + 10 = 910. Without a rest, the 230 of children and gaps are centred, (960 - 230)
    // / 2 = 365, or moved to the end, 960 - 230 = 730. A row of fixed width shares its rest: (500
    // - 100 - 20) / 2 = 190 each, so the third begins at 10 + 110 + 190 + 10 = 320.
    struct {
        const char *row, *b, *c;  // the sizes of the second and the third child; the first is 100 wide
        double small[3], wide[3]; // where each begins, on 960 and on 1386
    } const cases[] = {
        {"at=\"left right top\"", "w=\"rest\"", "w=50", {0, 110, 910}, {0, 110, 1336}},
        {"at=\"left right top\", l=20, r=40", "w=60", "w=\"rest\"", {20, 130, 200}, {20, 130, 200}},
        {"at=\"left right top\"", "w=60", "w=50", {365, 475, 545}, {578, 688, 758}},
        {"at=\"left right top\", align=\"end\"", "w=60", "w=50", {730, 840, 910}, {1156, 1266, 1336}},
        {"x=10, w=500", "w=\"rest\"", "w=\"rest\"", {10, 120, 320}, {10, 120, 320}},
    };
    LayoutScreen screen;
    for (const auto& one : cases) {
        CAPTURE(one.row);
        for (const bool wide : {false, true}) {
            const Shown shown(screen,
                              std::string("{\"screen\", {\"row\", h=50, gap=10, ") + one.row +
                                  ", {\"box\", name=\"a\", w=100}, {\"box\", name=\"b\", " + one.b +
                                  "}, {\"box\", name=\"c\", " + one.c + "}}}",
                              wide ? 1386 : 960);
            for (int i = 0; i < 3; ++i)
                CHECK(shown.box(i == 0   ? "a"
                                : i == 1 ? "b"
                                         : "c")
                          .left == doctest::Approx((wide ? one.wide : one.small)[i]));
        }
    }
}

TEST_CASE("a widget that grows is as wide as its list, also after that has another size") {
    LayoutScreen screen;
    // Drawn 700 wide, but the list's 400 wins because of `grows`. The text keeps 30 from the right
    // edge, so its end shows whether the inside has followed.
    screen.write("row.layd", stringize(compile(R"({"widget", w = 700, h = 50, grows = true,
        {"text", "9", name = "note", align = "right", at = "left right top", l = 100, r = 30, h = 50}})")
                                           .document));
    gameui::loadCCBFile("res://row.layd");
    const Shown shown(screen, R"({"screen", {"list", "rows", name = "ver", x = 20, w = 400, h = 300}})");
    auto& list = shown.built.symbols.get<gameui::ListViewPanel2>("ver");
    gameui::Built row;
    // The row is kept from the callback, so the same widget is measured before and after the
    // list's new size, without another fill.
    list.fill(1, [&](gameui::UIBase& father, int) {
        row = gameui::newCCSNode(screen.agent, father, "res://row.layd");
        return gameui::ListItem(row.root);
    });
    const auto end = [&] { return row.symbols["note"].getNodePosition().x; }; // of its letters
    CHECK(row.symbols["item_space"].getSize().width == 400);
    CHECK(end() == doctest::Approx(400 - 30));
    list.setSize(600, 300);
    CHECK(row.symbols["item_space"].getSize().width == 600);
    CHECK(end() == doctest::Approx(600 - 30));
}

TEST_CASE("what belongs to one state of a check box is seen in it alone") {
    LayoutScreen screen;
    const Shown shown(screen, R"({"screen", {"check", name = "ckb", w = 90, h = 90,
        {"box", name = "lit", shown = "on", at = "fill"}, {"box", name = "dark", shown = "off", at = "fill"}}})");
    const auto seen = [&] {
        return std::pair(shown.built.symbols["lit"].isVisible(), shown.built.symbols["dark"].isVisible());
    };
    // The box starts as on, before anybody has switched it.
    CHECK(seen() == std::pair(true, false));
    shown.built.symbols.get<gameui::Switch>("ckb").changeState(false);
    CHECK(seen() == std::pair(false, true));
}

TEST_CASE("a list stacks its children without their shadows") {
    LayoutScreen screen;
    // The shadow of a reaches 8 above the list's edge, and b still begins at 100 + 10 = 110. Its y
    // = 77 has no effect in a list, and without r it goes to the right edge. c follows at 110 + 40
    // + 10 = 160 and is centred at (1386 - 100) / 2 = 643.
    const Shown shown(screen, R"({"screen", {"list", at = "fill", gap = 10,
        {"frame", "s9_card", name = "a", w = 300, h = 100},
        {"box", name = "b", y = 77, at = "left right", l = 30, h = 40},
        {"box", name = "c", at = "center", w = 100, h = 40}}})",
                      1386);
    CHECK(shown.box("a").top == -8); // with the shadow
    CHECK(shown.box("b").top == 110);
    CHECK(shown.box("b").left == 30);
    CHECK(shown.box("b").right == 1386);
    CHECK(shown.box("c").top == 160);
    CHECK(shown.box("c").left == doctest::Approx(643));
}

TEST_CASE("parts take texts, defaults and children; what lies in a frame doesn't lie in its shadow") {
    // Only the first card has a text and so a title: there is no txt_b_title among the names.
    const LayoutResult made = compile(
        R"({"screen", {"card", "Hello", name = "a", {"box", name = "inside", w = 10, h = 10}}, {"card", name = "b"}})");
    CHECK(made.symbols == std::set<std::string>{"a", "txt_a_title", "inside", "b"});
    // Lists count from 1, so this is card a. Its picture takes the shadow along: it is 200 + 10 +
    // 10 wide and begins 10 further left. The box inside is moved back by 10 and 8 to lie in the
    // visible frame.
    const Value& card = made.document["Content"]["Content"]["ObjectData"]["Children"][1];
    CHECK(card["Size"]["X"].number() == 220);
    CHECK(card["LeftMargin"].number() == -10);
    CHECK(card["Children"][1]["LabelText"].text() == "Hello!");
    CHECK(card["Children"][1]["FontSize"].number() == 40);
    CHECK(card["Children"][2]["LeftMargin"].number() == 10);
    CHECK(card["Children"][2]["TopMargin"].number() == 8);
}

TEST_CASE("parts compute, compare and take nodes, and leave out what is empty") {
    const auto inner = [](const std::string& sign, std::string_view shape = "middle") -> Value {
        return compile("{\"screen\", " + sign + "}", shape)
            .document["Content"]["Content"]["ObjectData"]["Children"][1];
    };
    CHECK(inner(R"({"sign"})")["Size"]["X"].number() == 45); // (96 - 6) * 0.5
    // With the default size of 96 the picture's condition fails, and the empty `state` and `under`
    // leave neither a text nor a pile.
    CHECK(inner(R"({"sign"})")["Children"].size() == 0);
    // 72 differs from 96, so the picture comes first. The pile takes the node that was handed over
    // as a value and gets its width, 30.
    const Value full = inner(R"({"sign", size = 72, under = {"box", w = 30, h = 20}})");
    CHECK(full["Children"][1]["FileData"]["Path"].text() == "ic_home.png");
    CHECK(full["Children"][2]["Size"]["X"].number() == 30);
    // The text is the first child here, because a size of 96 still leaves out the picture.
    CHECK(inner(R"({"sign", state = "lit"})")["Children"][1]["LabelText"].text() == "lit");
    // With both set, the picture's name becomes ic_home_lit, which isn't among the drawn ones.
    CHECK(faultOf(R"({"screen", {"sign", size = 72, state = "lit"}})") ==
          "there is no picture ic_home_lit | ic_home_lit");

    // A node is dropped on shapes that it doesn't name, so the first child is the box on narrow
    // and the sign on wide.
    const std::string shaped = R"({"box", w = 1, screen = "narrow"}, {"sign", screen = "middle wide"})";
    CHECK(inner(shaped, "narrow")["Size"]["X"].number() == 1);
    CHECK(inner(shaped, "wide")["Size"]["X"].number() == 45);
}

TEST_CASE("a motion counts from the node's own place") {
    LayoutScreen screen;
    screen.write(
        "test.layd",
        stringize(
            compile(
                R"({"screen", clips = {up = "0-10"}, {"box", name = "it", at = "center", y = 40, w = 100, h = 50,
                    move = {y = "0:-100 10:0", alpha = "0:0 hold 10:1"}},
                    {"box", name = "flat", sx = 2, sy = 0.5, move = {scale = "0:1 10:2"}}})")
                .document));
    gameui::loadCCBFile("res://test.layd");
    gameui::Built built = gameui::newCCSLayer(screen.agent, "res://test.layd");
    gameui::Action action(screen.agent, built.actionData, built.symbols);
    const NodePtr& node = built.symbols["it"].getNode();
    // Half-way from -100 to 0 the box is 50 above its own place, whose centre is at 320 + 40.
    // `hold` keeps alpha at 0 until frame 10 instead of passing through 0.5.
    action.setCurrentFrame(5);
    CHECK(node->localToWorld({}).y == doctest::Approx(320 + 40 - 50));
    CHECK(node->getAlpha() == 0);
    action.setCurrentFrame(10);
    CHECK(node->localToWorld({}).y == doctest::Approx(360));
    CHECK(node->getAlpha() == 1);
    const DisplayNode& flat = *built.symbols["flat"].getNode(); // keeps its shape
    // The motion's scale multiplies the node's own: 2 * 2 = 4 across and 2 * 0.5 = 1 down.
    const Point from = flat.localToWorld({}), to = flat.localToWorld({1, 1});
    CHECK(to.x - from.x == doctest::Approx(4));
    CHECK(to.y - from.y == doctest::Approx(1));
    built.remove();
}

TEST_CASE("what a source asks for and nobody has is told with the word that is wrong") {
    // Each fault is the message, a bar and the word that is wrong. Where two things clash, the
    // later one is named: 5:2 after 5:1, or y after xy. The row that stretches is the counterpart
    // of the one with w=500 in the test of rows, where two children may share the rest. A plain
    // "1-2" isn't computed, unlike "$size-6*0.5" in a part.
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
        {R"({"screen", {"text", "a", width = 500}})", "no kind takes width | width"},
        {R"({"screen", {"text", "a", style = "huge"}})", "there is no style huge | huge"},
        {R"({"screen", {"box", at = "middle"}})",
         "at takes left, right, top, bottom, center and fill | middle"},
        {R"({"screen", {"box", fill = "red"}})", "a colour is written #RRGGBB | red"},
        {R"({"screen", {"box", move = {y = "5:1 5:2"}}})", "the frames of a motion must grow | 5:2"},
        {R"({"screen", {"box", move = {y = "0:1 soon 5:2"}}})", "there is no easing soon | soon"},
        {R"({"screen", {"box", move = {xy = "0:1,2", y = "0:1"}}})",
         "a place moves by one of x, y and xy | y"},
        {R"({"screen", {"endless"}})", "part endless uses itself without end | endless"},
        {R"({"screen", {"box", w = "rest"}})", "only rows and columns have a rest to give | rest"},
        {R"({"screen", {"row", at = "fill", {"box", w = "rest"}, {"box", w = "rest"}}})",
         "in a row that stretches only one can take the rest | rest"},
        {R"({"screen", {"box", shown = "on"}})",
         "only a check or a switch has children that are shown on or off | on"},
        {R"({"screen", {"box", screen = "small"}})", "screens are narrow, middle and wide | small"},
        {R"({"screen", {"box", x = "1-2"}})", "x is a number, not 1-2 | 1-2"},
        {R"({"room"})", "a layout is a screen, a widget or an effect, not a room | room"},
    };
    for (const auto& one : cases) CHECK(faultOf(one.source) == one.fault);
}
