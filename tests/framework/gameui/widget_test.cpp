/*
 * Tests how layouts become widgets, and how the widgets lie, take touches and fail. A test writes
 * a layout as text, LayoutScreen builds it, and the result is looked up by name in symbols or
 * selectors. Layout positions count from the bottom left with y upwards, while fingers and nodes
 * have y downwards, so the numbers in the checks are often turned: on a screen of 640 a widget at
 * the bottom is touched near 640. Messages gather in warnings, which a test clears between steps.
 */
#include "framework/gameui/button.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/plain_widgets.h"
#include "framework/gameui/recycling_list.h"
#include "framework/gameui/slider.h"
#include "framework/gameui/switch.h"
#include "framework/gameui/symbols_area.h"
#include "tests/offscreen/offscreen.h"
#include "tests/support/layout_screen.h"

#include <doctest/doctest.h>

using namespace gameui;

TEST_CASE("widgets lie by their anchors, in the middle of the father or at its corner") {
    LayoutScreen s;
    const Built built = s.layer(R"(
        {Name = "panel", Size = {X = 300, Y = 200}, AnchorPoint = {ScaleX = 0.5, ScaleY = 0.5},
         Position = {X = 480, Y = 320}, Children = {
            {Name = "corner", Position = {X = 10, Y = 20}, Size = {X = 200, Y = 100}}}})");
    // A node's origin is its widget's anchor. The panel's is in the middle, 150 from the left and
    // 100 above the bottom, so the corner at 10, 20 comes to 10 - 150 = -140 and 100 - 20 = 80.
    // The corner's own anchor is its bottom left, so it reaches up to -100.
    const UIBase &panel = built.symbols["panel"], &corner = built.symbols["corner"];
    CHECK(panel.getNode()->localToWorld({}).x == 480);
    CHECK(panel.getNode()->localToWorld({}).y == 320);
    CHECK(corner.getNodePosition().x == -140);
    CHECK(corner.getNodePosition().y == 80);
    CHECK(corner.getLocalRect().top == -100);
    CHECK(corner.getLocalRect().right == 200);
    CHECK(corner.getRect().left == -140);
    CHECK(s.warnings == "");
}

TEST_CASE("children keep their margins when the screen is wider than the design") {
    LayoutScreen s;
    s.display.setContentSize(1386, 640);
    const Built built = s.layer(R"(
        {Name = "bar", Size = {X = 940, Y = 60}, Position = {X = 10, Y = 570}, HorizontalEdge = "BothEdge",
         PrePosition = {X = 0.5, Y = 0}, AnchorPoint = {ScaleX = 0.5, ScaleY = 0}, StretchWidthEnable = true,
         LeftMargin = 10, RightMargin = 10},
        {Name = "right", Size = {X = 100, Y = 50}, HorizontalEdge = "RightEdge", RightMargin = 20,
         VerticalEdge = "TopEdge", TopMargin = 8})");
    // Takes the top left corner to the screen, since the node itself stands at the anchor, which
    // is in the middle of the bar.
    const auto left = [&](const char* name) {
        UIBase& widget = built.symbols[name];
        return widget.getNode()->localToWorld({widget.getLocalRect().left, widget.getLocalRect().top});
    };
    // Both margins of 10 come off the real width: 1386 - 20 = 1366. The other widget ends 20
    // before the right edge and is 100 wide, which gives 1386 - 120.
    CHECK(built.symbols["bar"].getSize().width == 1366);
    CHECK(left("bar").x == 10);
    CHECK(left("right").x == 1386 - 120);
    CHECK(left("right").y == 8);

    UIBase& bar = built.symbols["bar"];
    Size told;
    bar.evResized.add([&](Size size) { told = size; });
    // An empty width leaves the width as it is, and the event tells the whole size, not just the
    // part that changed.
    bar.setSize({}, 80);
    CHECK(told.width == 1366);
    CHECK(told.height == 80);
}

TEST_CASE("what a screen lacks is reported, and harmless") {
    LayoutScreen s;
    Built built = s.layer(R"({Name = "txt"}, {Name = "txt"}, {ctype = "ButtonObjectData", Name = "btn"})");
    CHECK(s.warnings == "res://screen.layd: symbol have repeat name: txt\n");
    s.warnings.clear();
    // The same missing name is asked for twice but reported once, so code that runs in each frame
    // doesn't flood the log.
    built.symbols.get<Label>("txt_nme").setText("x");
    built.symbols.get<Label>("txt_nme").setText("y");
    CHECK(s.warnings == "res://screen.layd: no symbol txt_nme\n");
    s.warnings.clear();
    built.symbols.get<Label>("btn").setSize(1, 2);
    CHECK(s.warnings == "res://screen.layd: symbol of another kind: btn\n");
    s.warnings.clear();
    addListeners(built.selectors, {{"btn_evTaped", [] {}}});
    CHECK(s.warnings == "res://screen.layd: no selector btn_evTaped\n");

    s.warnings.clear();
    s.write("broken.layd", "return {Content = {Content = {ObjectData = {Size = {X = 1}, Children = {{Name = "
                           "\"fx\", ctype = \"ParticleObjectData\"}}}}}}");
    // The root is 960 wide although the file says 1 and has no Y.
    CHECK(newCCSLayer(s.agent, "res://broken.layd").root->getSize().width == 960);
    CHECK(s.warnings.find("res://broken.layd: node/fx: FileData is missing") != s.warnings.npos);
    newCCSNode(s.agent, *built.root, "res://none.layd");
    CHECK(s.warnings.find("res://none.layd: no such file") != s.warnings.npos);
}

TEST_CASE("whatever a screen does with a widget that isn't there, it goes on") {
    LayoutScreen s;
    // A table without widgets still answers each lookup with a widget of the kind asked for. It is
    // the same one for the same name, as the last check needs: it compares addresses from two
    // lookups.
    const Symbols none;
    none["a"].flash();
    none["a"].setSize(10, 10);
    none.get<Button>("btn").setEnabled(false);
    none.get<Switch>("ckb").changeState(false);
    none.get<Slider>("sld").setPercent(1);
    none.get<LoadingBar>("bar").setPercent(1);
    none.get<CCSRoot>("csd").createCCS();
    none.get<Sprite>("spi").changeAction("b");
    CHECK(none.get<Label>("txt").getSize().width == 0);
    none.get<ListViewPanel2>("lpl").fill(0, ItemFactory());
    none.get<ListViewEx>("ver").createList(0);
    const Built inside = newCCSNode(s.agent, none["a"], "res://none.layd");
    s.app.run(0.1);
    CHECK(inside.root->father() == &none["a"]);
}

TEST_CASE("a dialog closes from its own button, and its stage goes with it") {
    LayoutScreen s;
    const Built below = s.layer(R"({ctype = "ButtonObjectData", Name = "btn_below", TouchEnable = true,
                                    Size = {X = 960, Y = 640}})");
    int tapped = 0;
    addListeners(below.selectors, {{"btn_below_evTapped", [&] { ++tapped; }}});
    Built dialog = s.layer(R"({ctype = "ButtonObjectData", Name = "btn_close", TouchEnable = true,
                               Position = {X = 100, Y = 100}, Size = {X = 100, Y = 100}})");
    // The handler drops the selectors that hold it while it is still running, so the event has to
    // keep a handler alive until the call returns. After the reset the lambda must not use
    // anything it captured.
    addListeners(dialog.selectors, {{"btn_close_evTapped", [&] {
                                         dialog.remove();
                                         dialog = {}; // and lets go of everything
                                     }}});
    CHECK(s.display.getStages().size() == 2);
    // On the screen the close button covers 100 to 200 across and 440 to 540 down. The button
    // below covers the same point, so tapped stays 0 only if the dialog takes the touch for
    // itself.
    s.finger.tap(150, 490);
    CHECK(tapped == 0);
    CHECK(s.display.getStages().size() == 1);
    s.finger.tap(150, 490);
    CHECK(tapped == 1);
    // One that is only forgotten goes as well.
    s.layer("{Name = \"area\", TouchEnable = true, Size = {X = 960, Y = 640}}");
    // The result of the last layer was not kept, so its touch area is gone before this tap and the
    // button below gets it.
    s.finger.tap(150, 490);
    CHECK(tapped == 2);
    // A screen whose time is over is not touched any more.
    s.agent->remove();
    s.finger.tap(150, 490);
    CHECK(tapped == 2);
}

TEST_CASE("a full-screen touch area covers the real screen, and a panel cuts its children") {
    LayoutScreen s;
    s.display.setContentSize(1386, 640);
    s.display.setViewSize(1386, 640);
    const Built built = s.layer(R"(
        {Name = "area", TouchEnable = true, Size = {X = 960, Y = 640}, StretchWidthEnable = true,
         HorizontalEdge = "BothEdge", PrePosition = {X = 0.5}, AnchorPoint = {ScaleX = 0.5}},
        {Name = "cut", ClipAble = true, Size = {X = 100, Y = 100}, Children = {
            {Name = "inside", TouchEnable = true, Size = {X = 500, Y = 500}}}})");
    std::string seen;
    for (const char* name : {"area", "inside"})
        built.symbols[name].uiNode().evTapped.add([&seen, name](auto&&...) { seen += name; });
    // The first tap lies beyond the design's 960 and still hits the stretched area. The panel
    // covers 100 x 100 at the bottom left, so 50, 600 is inside it. 300, 500 would hit the child
    // of 500 x 500, but is cut off until the panel grows to 400.
    s.finger.tap(1380, 10);
    s.finger.tap(50, 600);
    s.finger.tap(300, 500);
    built.symbols["cut"].setSize(400, 400);
    s.finger.tap(300, 500);
    CHECK(seen == "areainsideareainside");
}

TEST_CASE("what takes touches is lit as far as it is seen, and around a shape that is turned inside out") {
    // Made before the screen, and so destroyed after it.
    const Offscreen offscreen(960, 640);
    LayoutScreen s;
    s.display.setViewSize(960, 640);
    const Built built = s.layer(R"(
        {ClipAble = true, Size = {X = 100, Y = 100}, Children = {
            {TouchEnable = true, Position = {X = 10, Y = 10}, Size = {X = 30, Y = 30}},
            {TouchEnable = true, Position = {X = 10, Y = 200}, Size = {X = 30, Y = 30}}}})");
    // Draws a frame and looks at four points: in the first touch area, beside it in the panel,
    // outside of both, and in the second area, which the panel cuts off. A pixel has four bytes,
    // and the second one is read.
    const auto lit = [&s] {
        s.app.frame(1.0 / 60);
        s.display.render();
        const Picture picture = s.display.capture();
        std::string all;
        for (const auto& [x, y] : {std::pair(25, 615), {80, 560}, {25, 500}, {25, 425}})
            all += picture.pixels[static_cast<size_t>((y * picture.width + x) * 4 + 1)] > 0 ? '#' : '.';
        return all;
    };
    showSymbolsArea();
    CHECK(lit() == "#...");
    ui::Node& inner = built.root->getChilds()[0]->getChilds()[0]->uiNode();
    // Both shapes fill the same 30 x 30 around the first point. Turned inside out they leave that
    // point dark and light the rest of the panel, still cut at its edge. revertShape changes the
    // loop's own copy.
    for (ui::Shape shape : {ui::Shape(Box{0, -30, 30, 0}), ui::Shape(ui::Circle{15, -15, 15})}) {
        inner.withShape(shape);
        CHECK(lit() == "#...");
        ui::revertShape(shape);
        inner.withShape(shape);
        CHECK(lit() == ".#..");
    }
    // The scissor cuts the inverted circle to its own box: the point beside it goes dark, and the
    // first one lies in the hole.
    inner.withScissor(Box{0, -30, 30, 0});
    CHECK(lit() == "....");
    showSymbolsArea();
    CHECK(lit() == "....");
}

TEST_CASE("files within files") {
    LayoutScreen s;
    s.file("inner.layd", R"({Name = "txt_inner", ctype = "TextObjectData", LabelText = "a"})");
    const std::string nested = R"({ctype = "ProjectNodeObjectData", Name = "CSD_inner",
                                   FileData = {Path = "inner.csd"}})";
    Built built = s.layer(nested);
    CHECK(built.symbols.has("txt_inner"));

    // This switch holds for the whole program, so it is set back right after the one layer that
    // needs it.
    setAutoCreateInnerCCS(false);
    built = s.layer(nested);
    setAutoCreateInnerCCS(true);
    CHECK(!built.symbols.has("txt_inner"));
    CCSRoot& slot = built.symbols.get<CCSRoot>("CSD_inner");
    const Built inner = slot.createCCS();
    CHECK(inner.symbols.has("txt_inner"));
    // A slot holds one layout at a time: a second call gives a result without a root until
    // removeCCS has emptied it.
    CHECK(!slot.createCCS().root);
    slot.removeCCS();
    CHECK(inner.root->isRemoved());
    // Given a Built, createCCS adds the inner names to it, as the automatic way does.
    CHECK(slot.createCCS(&built).root);
    CHECK(built.symbols.has("txt_inner"));
    CHECK(s.warnings == "");

    // The file now names itself. Building has to notice that and stop, or it would never end.
    s.file("inner.layd", nested);
    s.layer(nested);
    CHECK(s.warnings.find("res://inner.layd holds itself") != s.warnings.npos);
}

TEST_CASE("what an editor exports as JSON is built like any other layout, and reported when it is broken") {
    LayoutScreen s;
    const std::string whole =
        R"({"Content": {"Content": {"ObjectData": {"Size": {"X": 960, "Y": 640}, "Children": [
        {"ctype": "ButtonObjectData", "Name": "btn", "TouchEnable": true, "Size": {"X": 100, "Y": 50}}]},
        "Animation": {"Speed": 1, "Timelines": []}, "AnimationList": []}}})";
    s.write("export.json", whole);
    Built built = newCCSLayer(s.agent, "res://export.json");
    int taps = 0;
    built.symbols.get<Button>("btn").evTapped.add([&](const Press&) { ++taps; });
    s.finger.tap(50, 620);
    CHECK(taps == 1);
    CHECK(s.warnings == "");
    built.remove();
    int number = 0;
    // Three ways to be broken: cut off in the middle, valid JSON with a list where a table
    // belongs, and empty. Each must be reported under its own name and still give a root.
    for (const std::string& broken :
         {whole.substr(0, 100), std::string(R"({"Content": []})"), std::string()}) {
        const std::string name = "broken" + std::to_string(++number) + ".json";
        s.write(name, broken);
        s.warnings.clear();
        built = newCCSLayer(s.agent, "res://" + name);
        CHECK(s.warnings.starts_with("res://" + name + ": "));
        CHECK(built.root->getPss("text"));
        built.remove();
    }
}
