/*
 * Drives the older toolkit's widgets, document converters, dialogs, modules and scroll maps on a
 * simulated screen whose finger and clock the cases move, and checks what is told, placed or
 * drawn. Cases built on Older open the toolkit first and add widgets with make() to one root and
 * one set of tables, where names and events are looked up afterwards. Documents are put together
 * as text by small helpers, then written to a file for loadCCBFile and newCCB or handed straight
 * to convertCCBToDravikUI. Cases that read pixels draw tiny pictures and need frame() before at().
 */
#include "engine/core/tabletext.h"
#include "engine/host/recordinghost.h"
#include "engine/view/animation.h"
#include "framework/older/converters.h"
#include "framework/older/dialogs.h"
#include "framework/older/flurry_ex.h"
#include "framework/older/module_loader.h"
#include "framework/older/old_init.h"
#include "framework/older/scroll_map.h"
#include "framework/older/scrolling.h"
#include "framework/older/sequence.h"
#include "framework/older/simple_widgets.h"
#include "framework/older/sprite_ex.h"
#include "tests/support/layout_screen.h"
#include "tests/support/screen.h"

#include <doctest/doctest.h>

namespace {
// Takes the bare table and puts "return " before it, since evalTable runs a whole chunk. Text that
// cannot be read ends the case here, not later with an empty value.
Value table(const std::string& text) {
    std::string error;
    const Value value = evalTable("return " + text, error);
    REQUIRE(error == "");
    return value;
}

// The toolkit is opened before a case does anything else. The root appears only with the first
// make(), so cases that build whole documents have no stage but those that they count.
struct Older : LayoutScreen {
    Older() { older::openToolkit(); }

    // A widget of 200 x 200 at the screen's top left corner.
    template <class Widget>
    std::shared_ptr<Widget> make(const Value& own = Value::of(), Size size = {200, 200}) {
        gameui::Description description;
        // Every widget from here has the same name. Frame tables find it as nodename 'one', and a
        // group's events appear in tables.selectors as "one_ItemSelected" and the like.
        description.name = "one";
        description.width = size.width, description.height = size.height;
        // An anchor of -0.5 is the left or top edge, 0 the middle and 0.5 the right or bottom
        // edge. With -0.5 in both, a widget's position is its top left corner, and it reaches from
        // there to the right and down.
        description.anchorx = description.anchory = description.relateAnchory = -0.5;
        description.own = own;
        const auto widget =
            std::make_shared<Widget>(std::make_shared<const gameui::Description>(description));
        if (!root) root = gameui::newRoot(display.newStage2D(), agent);
        root->add(widget, tables, agent);
        return widget;
    }

    gameui::UIPtr root;
    gameui::Tables tables;
};

// The outer dict is added here, so content must be a run of key and value pairs and not a dict of
// its own.
std::string plistOf(const std::string& content) {
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?><!DOCTYPE plist PUBLIC \"-//\" "
           "\"PropertyList-1.0.dtd\"><plist><dict>" +
           content + "</dict></plist>";
}
// The value goes in as markup, already wrapped by word(), numbers() or by hand. Nothing is escaped
// in these helpers, so a name or text with < or & would break the document.
std::string key(const std::string& name, const std::string& value) {
    return "<key>" + name + "</key>" + value;
}
// In newer documents a size or position is three such integers: two amounts and then the kind that
// tells how to read them.
std::string numbers(std::initializer_list<int> list) {
    std::string text;
    for (const int one : list) text += "<integer>" + std::to_string(one) + "</integer>";
    return "<array>" + text + "</array>";
}
std::string word(const std::string& text) {
    return "<string>" + text + "</string>";
}
// A node of a newer document.
std::string node(const std::string& type, const std::string& name,
                 std::initializer_list<std::pair<std::string, std::string>> properties,
                 const std::string& children = "") {
    // Here the properties are an array of dicts with a name and a value each. olderNode() instead
    // writes them as the plain keys of one dict, and calls the type "class" instead of
    // "baseClass".
    std::string list;
    for (const auto& [property, value] : properties)
        list += "<dict>" + key("name", word(property)) + key("value", value) + "</dict>";
    return "<dict>" + key("baseClass", word(type)) + key("memberVarAssignmentName", word(name)) +
           key("properties", "<array>" + list + "</array>") +
           key("children", "<array>" + children + "</array>") + "</dict>";
}
// One of an older document.
std::string olderNode(const std::string& type, const std::string& properties,
                      const std::string& children = "") {
    return "<dict>" + key("class", word(type)) + key("properties", "<dict>" + properties + "</dict>") +
           key("children", "<array>" + children + "</array>") + "</dict>";
}
std::string older1(const std::string& root) {
    return plistOf(key("fileVersion", "<integer>1</integer>") + key("nodeGraph", root));
}
std::string newer(const std::string& root) {
    const auto resolution = [](const char* name, int w, int h) {
        return "<dict>" + key("name", word(name)) +
               key("width", "<integer>" + std::to_string(w) + "</integer>") +
               key("height", "<integer>" + std::to_string(h) + "</integer>") + "</dict>";
    };
    // The phone stands first in the list, and its 480 x 320 is what a document is built for when
    // no resolution is named.
    return plistOf(key("fileVersion", "<integer>4</integer>") +
                   key("resolutions", "<array>" + resolution("phone", 480, 320) +
                                          resolution("tablet", 1024, 768) + "</array>") +
                   key("nodeGraph", root));
}
} // namespace

TEST_CASE(
    "one module follows the other; what is asked for meanwhile comes after, and a fault blocks nothing") {
    Older screen;
    older::Director director;
    std::string told;
    director.leavingModule.add([&](const std::string& name, const Agent&) { told += "-" + name + " "; });
    director.enterModule.add([&](const std::string& name, const Agent&) { told += "+" + name + " "; });
    Agent first;
    // Both inner calls come while "a" is still loading, so they return false and are only noted.
    // The later request replaces the earlier one: "c" follows and "b" is never entered.
    CHECK(director.load("a", [&](const Agent& agent) {
        first = agent;
        CHECK_FALSE(director.load("b", [](const Agent&) {}));
        CHECK_FALSE(director.load("c", [](const Agent&) {}));
    }));
    CHECK(told == "+a -a +c ");
    // The agent of "a" is kept in first to show that leaving a module removes it, and with it what
    // hung on it.
    CHECK(first->isRemoved());
    // The exception reaches the caller, but the director must not go on believing that it is
    // loading: the next load has to return true at once.
    CHECK_THROWS(director.load("bad", [](const Agent&) { throw 1; }));
    CHECK(director.load("d", [](const Agent&) {}));
    CHECK(director.currentModule() == "d");
}

TEST_CASE("a module is counted as an event as long as it is open, with what was given to it") {
    Older screen;
    RecordingHost host(screen.app);
    older::Director director;
    // FlurryEx listens to the director, so it has to be there before the first load, as does the
    // host that records its calls.
    older::FlurryEx flurry(director);
    flurry.args.set("city", 3);
    for (const char* name : {"a", "b"}) director.load(name, [](const Agent&) {});
    std::string told;
    // An event's arguments are present only in calls with a second argument; endTimedEvent has
    // just the name. The city given beforehand goes with "a" alone, so "b" reads 0 for it.
    for (const auto& call : host.calls)
        told += call.method + " " + call.arguments[0].value().text() +
                (call.arguments.size() > 1 ? std::to_string(call.arguments[1].value()["city"].whole()) : "") +
                "; ";
    CHECK(told == "logEvent a3; endTimedEvent a; logEvent b0; ");
}

TEST_CASE("frame tables move widgets; without a first value they jump") {
    Older screen;
    const auto ball = screen.make<gameui::Node>();
    // Plays one description on a fresh action and gives back where the ball was when the time was
    // up, read before skip() moves it to the end. The count is read after skip() and remove(), so
    // it also shows that neither of them calls the ending.
    const auto play = [&](const char* description, double seconds) {
        int ended = 0;
        older::Action action(screen.agent, screen.tables.symbols, table(description));
        action.play([&] { ++ended; });
        screen.app.run(seconds);
        const double x = ball->getPosition().x;
        action.skip();
        action.remove();
        return std::pair(std::lround(x), ended);
    };
    const char* slide = "{fps = 30, {nodename = 'one', position = {[0] = {0, 0}, [30] = {90, 0}}}}";
    // Half a second at 30 frames a second is frame 15, halfway from 0 to 90, so x is 45. The skip
    // then leaves the ball at 90, as the next check shows.
    CHECK(play(slide, 0.5) == std::pair(45L, 0));
    CHECK(ball->getPosition().x == 90);
    CHECK(play(slide, 1.1) == std::pair(90L, 1));
    // The first value stands at frame 15. At 0.3 seconds, frame 9, the ball still lies at 90 where
    // the last play left it. At 0.8 seconds, frame 24, it is at 10 and not at the 16 that a slide
    // from 10 to 20 would give.
    const char* jumps = "{fps = 30, {nodename = 'one', position = {[15] = {10, 0}, [30] = {20, 0}}}}";
    CHECK(play(jumps, 0.3).first == 90);
    CHECK(play(jumps, 0.8).first == 10);
    // Three seconds are three whole rounds of a loop, and none of them counts as an ending.
    CHECK(play("{fps = 30, loop = true, {nodename = 'one', position = {[0] = {0, 0}, [30] = {90, 0}}}}", 3)
              .second == 0);
    const char* blinks = "{fps = 2, loop = true, {nodename = 'one', show = {[0] = true, [1] = false}}}";
    older::Action lamp(screen.agent, screen.tables.symbols, table(blinks));
    lamp.play();
    // Each of the two frames lasts half a second. Starting a quarter in puts the checks at 0.25,
    // 0.75, 1.25 and 1.75 seconds, in the middle of a frame and away from its edges.
    screen.app.run(0.25);
    for (const bool isOn : {true, false, true, false}) {
        CHECK(ball->isVisible() == isOn);
        screen.app.run(0.5);
    }
}

TEST_CASE("a bar shows where the view is, and moves it") {
    Older screen;
    const auto view = screen.make<older::ScrollView>(Value::of(), {200, 250});
    const auto bar = screen.make<older::ScrollBar>(Value::of({{"maxWidth", 40}}), {12, 250});
    view->setContentSize(200, 1000);
    view->setScrollBar(bar);
    // A view 250 high on a content of 1000 can scroll by 750, so 900 is cut down to that.
    bar->setValue(900);
    CHECK(bar->getValue() == 750);
    bar->setValue(0);
    screen.finger.down(20, 30); // beside it, where it grows
    screen.finger.move(6, 90);
    screen.finger.move(6, 150);
    screen.app.run(0.1);
    // The thumb's middle goes to the finger. A thumb of 250 * 250 / 1000 = 62.5 has its top at 150
    // - 31.25 = 118.75, of 187.5 that it can travel, and 118.75 / 187.5 * 750 = 475.
    CHECK(view->getVal() == doctest::Approx(475));
    screen.finger.up();
    // The tie works both ways: scrolling the view moves the bar too, just as dragging the bar
    // moved the view.
    view->scrollTo(200);
    CHECK(bar->getValue() == doctest::Approx(200));
    // With a container as long as the content there is nothing to scroll, and the bar hides.
    bar->setContainerLength(1000);
    CHECK_FALSE(bar->isVisible());
}

TEST_CASE("a view scrolls as its caller wants, within the part that is cut out of it") {
    Older screen;
    const auto view = screen.make<older::ScrollView>(Value::of(), {200, 250});
    view->setContentSize(200, 10'000);
    // Flings the content from its start and waits five seconds, long enough for it to come to
    // rest. The finger goes 200 up in 0.05 seconds, which is a speed of 4000.
    const auto flungFor = [&] {
        view->setScroll();
        view->scrollTo(0);
        screen.finger.down(20, 240);
        screen.finger.move(20, 40, 0.05);
        screen.finger.up();
        screen.app.run(5);
        return view->getVal();
    };
    const double far = flungFor();
    CHECK(far > 1500); // 4000 a second at most, and as much lost in each
    view->setCustomizedArgs([](ui::Scrolling& how) { how.maxVelocity = 1000; });
    // With the speed capped at 1000 and 4000 lost in each second, the glide is 1000 * 1000 / (2 *
    // 4000) = 125. Together with the 200 at most that the finger itself drags, it stays under 500.
    // Uncapped, the glide alone is about 2000.
    CHECK(flungFor() < 500);

    // The finger now goes down inside the view's own 200 x 250 but outside what the scissor leaves
    // of it, so a slow drag of 50 must not move the content.
    view->setScissor({}, 100);
    view->scrollTo(0);
    screen.finger.down(20, 90);
    screen.finger.move(20, 40, 0.5);
    screen.finger.up();
    CHECK(view->getVal() == 0);

    // touchWidth and touchHeight give the bar a touch area apart from its 12 x 250 look. It is
    // wider than the picture, so x = 340 still counts, but only 50 high, so y = 60 does not.
    const auto bar = screen.make<older::ScrollBar>(
        Value::of({{"length", 10}, {"containerLength", 1}, {"touchWidth", 100}, {"touchHeight", 50}}),
        {12, 250});
    bar->setPosition(300);
    screen.finger.down(340, 20); // far beside it
    screen.finger.move(340, 40, 0.1);
    CHECK(bar->getValue() > 0);
    screen.finger.up();
    // The value left by the first drag is cleared, since the check below must show that the second
    // one changes nothing.
    bar->setValue(0);
    screen.finger.down(306, 60); // on it, but too low
    screen.finger.move(306, 90, 0.1);
    CHECK(bar->getValue() == 0);
}

TEST_CASE("a list lets so many be chosen, and no more") {
    Older screen;
    const auto list = screen.make<older::ListView>();
    // The factory puts each item into the list itself and then returns it; the list keeps what is
    // returned as the item's widget.
    const auto factory = [&](older::ListView& father, int index, int, int) -> gameui::UIPtr {
        gameui::Description description;
        description.name = "item" + std::to_string(index);
        const auto item =
            std::make_shared<gameui::Switch>(std::make_shared<const gameui::Description>(description));
        father.add(item, screen.tables, screen.agent);
        item->setState(false);
        return item;
    };
    list->createList(5, 3, 2, 0, factory);
    CHECK(list->listItems().size() == 5);
    // Five are asked for again, but with 1 as the last number the list is filled up to 3 * 2 = 6.
    // The count also shows that a new list replaces the old items and is not added to them, which
    // would give 11.
    list->createList(5, 3, 2, 1, factory);
    CHECK(list->listItems().size() == 6);
    list->setItemPosition(300, 100);
    // Place 4 is the middle one in the second row of three, so its x is the middle of 300.
    CHECK(list->listItems()[4]->widget->getPosition().x == 150);
    list->setMultiChoose({}, 2);
    // The cast holds because the factory above makes nothing but switches.
    const auto item = [&](size_t place) {
        return std::static_pointer_cast<gameui::Switch>(list->listItems()[place]->widget);
    };
    size_t confirmed = 0;
    list->evConfirmChoose.add(
        [&](const std::vector<older::ListView::ItemPtr>& items) { confirmed = items.size(); });
    // Two are chosen and two is the limit, so the others are disabled until one of the chosen is
    // given up again.
    item(0)->changeState(true), item(1)->changeState(true);
    CHECK_FALSE(item(2)->isEnabled());
    list->confirmMultiChoose();
    CHECK(confirmed == 2);
    item(0)->changeState(false);
    CHECK(item(2)->isEnabled());
}

TEST_CASE("of a group one is on; a strict one always has one") {
    Older screen;
    const auto group = screen.make<older::Group>();
    std::map<std::string, older::Group::Member> members;
    for (const char* key : {"a", "b"}) {
        members[key] = screen.make<gameui::Switch>();
        members[key]->setState(false);
        group->addSwitch(key, members[key]);
    }
    std::string told;
    group->evSelected.add([&](const std::string& key, bool called) { told += key + (called ? "! " : " "); });
    // A group makes these selectors just by being added under the name "one". They must be there,
    // as the next step uses the found pointer without asking.
    for (const char* event : {"one_ItemSelected", "one_ClearSelected", "one_AllCleared"})
        REQUIRE(screen.tables.selectors.find(event));
    screen.tables.selectors.find("one_ItemSelected")->add([&](const gameui::Press&) { told += "+"; });
    members["a"]->changeState(true);
    group->select("b");
    // Each choice is told first to the selector, as "+", and then to evSelected. The "!" marks a
    // choice made by calling select(), while a switch that was changed itself comes without it.
    // That "a" goes off for "b" is not told as a choice.
    CHECK(told == "+a +b! ");
    CHECK_FALSE(members["a"]->isChecked());
    members["b"]->changeState(false);
    // Without strictness the one that is on may be turned off, and the group is left with no
    // selection. After setStrict(true) the same step has no effect, and "a" stays on.
    CHECK_FALSE(group->getSelection());
    group->setStrict(true);
    group->select("a");
    members["a"]->changeState(false);
    CHECK(members["a"]->isChecked());

    // A strict group takes the press look from the members that it has.
    const auto button =
        screen.make<older::ButtonSwitch>(Value::of({{"scale_selected_off", 0.5}}), {100, 100});
    button->createTouchListener();
    // In the first round the button is in no group and shrinks to 0.5 under the finger. Then it
    // joins the strict group, and in the second round it keeps its full size.
    for (const double pressed : {0.5, 1.0}) {
        screen.finger.down(50, 50);
        CHECK(button->getScale().x == pressed);
        // The finger leaves the button before it is lifted, so that no tap comes of it and the
        // switch stays off. The scale tested here belongs to the off state.
        screen.finger.move(500, 50);
        screen.finger.up();
        group->addSwitch("c", button);
        // Strictness is set anew after the button has joined, because it works on the members
        // present at that moment.
        group->setStrict(true);
    }
}

TEST_CASE("a bar's colour goes with its value") {
    Older screen;
    const auto bar = std::make_shared<older::BarView>(older::BarView::plain());
    screen.make<gameui::Node>()->add(bar, screen.tables, screen.agent);
    // Red fades out as green comes in, both in step with the value: at 0.5 each is 0.5.
    for (const auto& [value, colour] :
         {std::pair{0.0, Color{1, 0, 0, 1}}, {0.5, Color{0.5, 0.5, 0, 1}}, {1.0, Color{0, 1, 0, 1}}}) {
        bar->setValue(value);
        CHECK(bar->getColor() == colour);
    }
    // A length of 0 is raised to 1, the least that a bar takes.
    bar->setLength(0);
    CHECK(bar->getLength() == 1);
}

TEST_CASE("a bar may be made of a sheet's frames, and fill upwards") {
    Screen screen;
    screen.draw("bar.png", {"rg", "rg", "bw", "bw"});
    const auto frame = [](const char* name, const char* place) {
        return key(name, "<dict>" + key("frame", word(place)) + key("rotated", "<false/>") +
                             key("offset", word("{0,0}")) + key("sourceColorRect", word("{{0,0},{2,4}}")) +
                             key("sourceSize", word("{2,4}")) + "</dict>");
    };
    // The metadata names no picture, so the sheet's picture is the one that goes by the name of
    // the plist, bar.png.
    files::write("data://bar.plist",
                 plistOf(key("frames", "<dict>" + frame("fill.png", "{{0,0},{2,4}}") + "</dict>") +
                         key("metadata", "<dict/>")));
    const gameui::UIPtr root = gameui::newRoot(screen.stage, screen.app.root());
    // Without smoothing, each pixel of the small pictures keeps its exact colour, so the checks
    // can compare for equality.
    root->getNode()->setSampler({.linear = false});
    gameui::Tables tables;
    gameui::Description d;
    d.x = d.y = 50;
    d.own = Value::of({{"sets", "data://bar.plist"}, {"bar", "fill.png"}, {"vertical", true}});
    const auto bar = std::make_shared<older::BarView>(std::make_shared<const gameui::Description>(d));
    root->add(bar, tables, screen.app.root());
    // The bar is 2 x 4 with its middle on (50, 50), so its rows are 48 to 51 and x = 49 is its
    // left column. A value of 0.25 shows one row, the lowest. The picture is cut and not squeezed,
    // so each row keeps its own colour, and 2.0 counts as full.
    for (const auto& [value, filled] : {std::pair{0.0, 0}, {0.25, 1}, {0.5, 2}, {2.0, 4}}) {
        bar->setValue(value);
        screen.frame();
        constexpr int rows[] = {0xFF0000, 0xFF0000, 0x0000FF, 0x0000FF};
        for (int y = 0; y < 4; ++y) CHECK(screen.at(49, 48 + y) == (y >= 4 - filled ? rows[y] : 0));
    }
    CHECK(screen.warnings.empty());
    root->remove();
}

TEST_CASE("a scroll bar's pictures keep the edges that its record names") {
    Screen screen;
    const std::string uri = screen.draw("thumb.png", {"rrr", "rrr", "rrr", "rrr", "ggg", "bbb"});
    const gameui::UIPtr root = gameui::newRoot(screen.stage, screen.app.root());
    root->getNode()->setSampler({.linear = false});
    gameui::Tables tables;
    gameui::Description d;
    d.anchorx = d.anchory = -0.5;
    d.width = 3, d.height = 40;
    // The thumb takes 1 / 2 of the bar's 40, which is 20. The insets are left, top, right and
    // bottom lines in the picture: four red rows above and one blue row below keep their size, and
    // the single green row between them is stretched over rows 4 to 18.
    d.own = Value::of({{"texContainer", uri},
                       {"insetContainer", Value::list({1, 4, 2, 5})},
                       {"length", 2},
                       {"containerLength", 1}});
    root->add(std::make_shared<older::ScrollBar>(std::make_shared<const gameui::Description>(d)), tables,
              screen.app.root());
    screen.frame();
    for (const auto& [y, colour] : {std::pair{3, 0xFF0000}, {4, 0x00FF00}, {18, 0x00FF00}, {19, 0x0000FF}})
        CHECK(screen.at(1, y) == colour);
    root->remove();
}

TEST_CASE("newer documents lie by their kinds of sizes and places") {
    const std::string root =
        node("ZTNode", "root", {{"contentSize", numbers({400, 200, 0})}},
             node("ZTNode", "a",
                  {{"contentSize", numbers({50, 100, 3})},
                   {"position", numbers({10, 20, 1})},
                   {"rotation", "<integer>90</integer>"}}) +
                 node("ZTNode", "b", {{"position", numbers({50, 25, 4})}}) +
                 node("CCBFile", "", {{"ccbFile", word("panel.ccb")}}) + node("Strange", "c", {}));
    // The last number of each triple decides. Size kind 3 takes the width in percent, 50 of 400
    // being 200, and leaves the height 100 as it is. Position kind 1 counts y from the top. Kind 4
    // takes both in percent, so b lies at 200 and, with y going upwards, at -25% of 200 = -50.
    const older::Document document = older::convertCCBToDravikUI(newer(root), "tablet");
    REQUIRE(document.conversion.error == "");
    CHECK(document.resolutions.at("tablet").width == 1024);
    const auto& childs = document.conversion.layout->root.childs;
    REQUIRE(childs.size() == 4);
    CHECK((childs[0].width == 200 && childs[0].height == 100 && childs[0].y == 20 &&
           childs[0].relateAnchory == -0.5));
    // Degrees in the document become radians: 90 is about 1.5708.
    CHECK(childs[0].rotation == doctest::Approx(1.5708));
    CHECK((childs[1].x == 200 && childs[1].y == -50));
    // An included document without a name of its own is called "ccb_" and its file.
    CHECK((childs[2].name == "ccb_panel.ccb" && childs[2].ccsPath == "panel.ccb"));
    // An unknown type costs only a warning and still yields a child, which is why there are four.
    // An include that names no file is an error, and nothing is built from that document.
    CHECK(document.conversion.warnings ==
          std::vector<std::string>{"this type: Strange has not been supported yet."});
    CHECK(older::convertCCBToDravikUI(newer(node("CCBFile", "", {}))).conversion.error ==
          "CCBFile Need URI.");
}

TEST_CASE(
    "newer documents are built for the resolution that is named, and may go by what their editor shows") {
    Older screen;
    const auto called = [](const std::string& shown) {
        std::string one = node("ZTNode", "", {});
        // The editor's name for a node stands beside its properties, so it is put in ahead of that
        // key. The node has no children, and so the first match is its own.
        return one.insert(one.find("<key>properties"), key("displayName", word(shown)));
    };
    screen.write("sized.ccb", newer(node("ZTNode", "", {}, called("okButton") + called("ZTNode"))));
    for (const bool isTold : {false, true}) {
        // The first member names the resolution, the second lets a shown name stand in for an
        // absent one. A shown name equal to the type, as "ZTNode" here, is not taken for a name.
        older::reading() = {isTold ? "tablet" : "", isTold};
        const auto layout = gameui::loadCCBFile("res://sized.ccb");
        CHECK(layout->root.width == (isTold ? 1024 : 480));
        CHECK(layout->root.childs.at(0).name == (isTold ? "okButton" : ""));
        CHECK(layout->root.childs.at(1).name == "");
    }
    // These settings are shared by all that is read from now on, so they are put back for the
    // cases that follow.
    older::reading() = {};
}

TEST_CASE("a list of widgets in a file is built with what lies beside it, and a broken one is seen") {
    Older screen;
    const size_t before = screen.display.getStages().size();
    screen.write("widgets.data", R"(return {
        {type="gameui.Node", name="panel", data={x=100, y=50, width=200, height=100,
                                                 anchorx=-0.5, anchory=-0.5}, childs={
            {type="gameui.Button3State", name="ok", data={percentx=0.25, normal="ok.png", enabled=true, z=1}},
            {type="gameui.Label", name="back", data={z=5, pssData={text={type="text", text="Hello"}}}}}},
        {type="CCBRoot", data={x=10, y=20, uri="nested.layd"}}})");
    screen.file("nested.layd", R"({Name = "within", Size = {X = 960, Y = 640}})");
    gameui::Built built = older::create(screen.agent, "res://widgets.data");
    CHECK(screen.warnings.find("res://ok.png") != std::string::npos); // that is where it was looked for
    const gameui::UIBase& ok = built.symbols["ok"];
    // The panel's left edge is at 100 and its middle 100 further on. percentx = 0.25 adds a
    // quarter of its width of 200, which is 50. In y the button stays on the middle, 50 below the
    // panel's top at 50.
    CHECK(ok.getNode()->localToWorld({}).x == 100 + 100 + 50);
    CHECK(ok.getNode()->localToWorld({}).y == 50 + 50);
    // Children are listed from the topmost down: "back" has z = 5 and comes before "ok" with z =
    // 1, though it was written after it.
    CHECK(ok.father()->getChilds().front()->name() == "back");
    CHECK(built.symbols.get<gameui::Label>("back").getText() == "Hello");
    const Box nested = built.symbols["within"].getLocalRect();
    // The corner is taken from the widget's own box, so the check holds wherever its anchor lies:
    // the nested screen's top left is at the place of its record.
    const Point corner = built.symbols["within"].getNode()->localToWorld({nested.left, nested.top});
    CHECK(corner.x == 10);
    CHECK(corner.y == 20);
    built.remove();
    CHECK(screen.display.getStages().size() == before);

    // The list holds a node whose childs are that same list, so walking down it would never end.
    // The reader has to stop by counting nodes.
    const Value within = Value::of({{"type", "gameui.Node"}}), endless = Value::list({within});
    within.set("childs", endless);
    const std::pair<std::string, std::string> broken[] = {{"return {{type=\"gameui.Node\"", ""},
                                                          {"return {{}}", "a description has no type"},
                                                          {stringize(endless), "too many nodes"},
                                                          {"return {7}", "a description has no type"}};
    for (const auto& [text, fault] : broken) {
        screen.warnings.clear();
        screen.write("widgets.data", text);
        built = older::create(screen.agent, "res://widgets.data");
        // Only the start of the warning is compared. For the text that breaks off, the fault is
        // left empty because the wording is the table reader's own.
        CHECK_MESSAGE(screen.warnings.starts_with("res://widgets.data: " + fault), screen.warnings);
        // In place of the broken list the root gets one child that bears text, so the fault shows
        // on the screen as well as in the warnings.
        REQUIRE(built.root->getChilds().size() == 1);
        CHECK(built.root->getChilds()[0]->getPss("text"));
        built.remove();
    }
    // The two values refer to each other, so the ring is taken apart here.
    endless.dissolve();
}

TEST_CASE("a child of an older document lies where it did in its editor, wherever its father's anchor is") {
    Older screen;
    for (const char* isAnchored : {"<true/>", "<false/>"}) {
        const std::string child = olderNode("ZTNode", key("position", numbers({10, 20})) +
                                                          key("memberVarAssignmentName", word("child")));
        const std::string father = key("contentSize", numbers({100, 50})) +
                                   key("isRelativeAnchorPoint", isAnchored) +
                                   key("anchorPoint", "<array><real>0.5</real><real>0.5</real></array>") +
                                   key("position", numbers({300, 200}));
        screen.write("old.ccb", older1(olderNode("ZTLayer", key("contentSize", numbers({960, 640})),
                                                 olderNode("ZTNode", father, child))));
        // The same name holds another document in each round, so it is read afresh before newCCB
        // builds it.
        gameui::loadCCBFile("res://old.ccb");
        gameui::Built built = older::newCCB(screen.agent, nullptr, "res://old.ccb");
        const Point at = built.symbols["child"].getNode()->localToWorld({});
        // With a relative anchor the father's position is that of its middle, so its lower left
        // corner is 50 to the left and 25 below. Otherwise the position is the corner itself. The
        // child counts from that corner, and y goes upwards from 640: it lies at (260, 445) in the
        // first round and at (310, 420) in the second.
        const double corner = isAnchored == std::string("<true/>") ? 50 : 0;
        CHECK(at.x == 300 - corner + 10);
        CHECK(at.y == 640 - (200 - corner / 2 + 20));
        built.remove();
    }
}

TEST_CASE("the oldest documents number what lies above what") {
    std::string children, order;
    for (const auto& [name, z] : {std::pair{"top", "3"}, {"low", "-1"}, {"first", "0"}, {"second", "0"}})
        children += olderNode("ZTNode", key("memberVarAssignmentName", word(name)) +
                                            key("zOrder", "<integer>" + std::string(z) + "</integer>"));
    const auto read = older::convertCCBToDravikUI(older1(olderNode("ZTLayer", "", children)));
    REQUIRE(read.conversion.layout);
    for (const gameui::Description& one : read.conversion.layout->root.childs) order += one.name + " ";
    // The order is from the lowest number to the highest, and equal ones keep their order in the
    // document, as "first" and "second" do.
    CHECK(order == "low first second top ");
}

namespace {
std::string pair(const char* sheet, const char* name) {
    return "<array>" + word(sheet) + word(name) + "</array>";
}

// Documents with all that the older editor had.
std::string newerOfAll() {
    const std::string colour = numbers({255, 128, 0}),
                      spread = "<array>" + numbers({1, 0, 0, 1}) + numbers({0, 0, 0, 0}) + "</array>";
    // Holds a group with both kinds of switches, and an include of inner.ccb, which the case on
    // damaged documents makes point back to the document itself.
    return newer(node(
        "ZTLayerColor", "root", {{"contentSize", numbers({100, 100, 1})}, {"color", colour}},
        node("ZTSprite", "picture", {{"displayFrame", pair("", "a.png")}, {"blendFunc", numbers({770, 1})}}) +
            node("DravikAnimation", "hero", {{"displayFrame", pair("hero.plist", "hero_run_1.png")}}) +
            node("ZTScale9Sprite", "frame",
                 {{"spriteFrame", pair("", "a.png")},
                  {"preferedSize", numbers({90, 40})},
                  {"insetLeft", "<integer>3</integer>"}}) +
            node("ZTMenuItemImage", "ok",
                 {{"position", numbers({10, 20, 1})}, {"normalSpriteFrame", pair("", "a.png")}}) +
            node("ZTGroup", "tabs", {},
                 node("ZTSwitch", "first",
                      {{"normalSpriteFrame", pair("s.plist", "on")}, {"normalOff", word("off")}}) +
                     node("DravikSwitch", "second",
                          {{"normalOn", pair("", "a.png")}, {"normalOff", pair("", "b.png")}})) +
            node("ZTLabelTTF", "text",
                 {{"string", word("Hello")},
                  {"fontSize", numbers({24, 0})},
                  {"dimensions", numbers({200, 0})}}) +
            node("ZTPopupLayer", "pop", {}) + node("CCBFile", "", {{"ccbFile", word("inner.ccb")}}) +
            node("ZTParticleSystem", "sparks",
                 {{"totalParticles", "<integer>50</integer>"},
                  {"life", numbers({1, 2})},
                  {"startColor", spread}})));
}
std::string olderOfAll() {
    const std::string picture = key("spriteFile", word("a.png")),
                      size = key("contentSize", numbers({50, 40}));
    return older1(olderNode(
        "ZTLayer", size,
        olderNode("ZTSprite", picture + size + key("flipX", "<true/>")) +
            olderNode("ZTMenuItemImage", size + key("spriteFileNormal", word("a.png"))) +
            olderNode("ZTSwitch", size + key("spriteFileSelected", word("a.png"))) +
            olderNode("ZTLabelBMFont", key("fontFile", word("a.fnt")) + key("string", word("Hello"))) +
            olderNode("ZTNode", size + key("customClass", word("gameui.ScrollBar"))) +
            olderNode("ZTParticleSystem", picture + key("life", "<integer>1</integer>"))));
}
} // namespace

TEST_CASE("two hundred damaged documents are built and used, or refused with the place and the reason") {
    Older screen;
    // The newer document includes inner.ccb, and that one includes bad.ccb again. Building must
    // therefore come to an end even when the includes go round in a ring.
    screen.write("inner.ccb", newer(node("CCBFile", "", {{"ccbFile", word("bad.ccb")}})));
    int refused = 0;
    for (int i = 0; i < 200; ++i) {
        std::string bad = i % 2 == 0 ? newerOfAll() : olderOfAll();
        Random& random = screen.app.random;
        // A place within the text as it is now. The text is never empty, since cutting keeps at
        // least one byte, so the upper bound does not fall below 0.
        const auto anywhere = [&] {
            return static_cast<size_t>(random.whole(0, static_cast<int>(bad.size()) - 1));
        };
        // One to four damages are laid on each other. By the last digit of i, 0 cuts the text off,
        // 1 and 2 overwrite single bytes, 3 to 7 replace an integer, and 8 and 9 replace a string.
        for (int times = random.whole(1, 4); times > 0; --times) {
            if (i % 10 == 0)
                bad.resize(anywhere() + 1);
            else if (i % 10 < 3)
                bad[anywhere()] = static_cast<char>(random.whole(1, 255));
            else if (const size_t at = bad.find(i % 10 < 8 ? "<integer>" : "<string>", anywhere());
                     at != bad.npos) {
                // These stay well formed but have a wrong sign, size or type: 1e300 is beyond a
                // float, and 2000000000 is close to the end of a 32-bit int.
                constexpr const char* others[] = {
                    "<integer>-7</integer>",        "<real>1e300</real>", "<string/>", "<true/>", "<dict/>",
                    "<integer>2000000000</integer>"};
                // Searching from at + 10 passes over the '>' of the opening tag, so the one found
                // closes the whole value; the + 1 takes it along.
                bad.replace(at, bad.find('>', at + 10) + 1 - at, others[random.whole(0, 5)]);
            }
        }
        screen.write("bad.ccb", bad);
        screen.warnings.clear();
        const auto layout = gameui::loadCCBFile("res://bad.ccb");
        // The same bytes are converted directly as well, to learn what the file should have given:
        // a layout or an error, never both and never neither.
        const gameui::Conversion conversion = older::convertCCBToDravikUI(bad).conversion;
        REQUIRE((conversion.layout != nullptr) == conversion.error.empty());
        if (!conversion.layout) {
            ++refused;
            // The warning is compared as a whole, so a refused document must be told exactly once,
            // with its place and its reason.
            CHECK(screen.warnings == "res://bad.ccb: " + conversion.error + "\n");
        }
        // This runs for refused documents too: newCCB must still give something that can be
        // tapped, run and removed.
        gameui::Built built = older::newCCB(screen.agent, nullptr, "res://bad.ccb");
        screen.finger.tap(100, 600);
        screen.app.run(0.2);
        built.remove();
        screen.app.run(0.1);
    }
    // Keeps the damage in balance: with too few or too many refused, one of the two ways would
    // hardly be tried.
    CHECK((refused > 20 && refused < 180));
}

TEST_CASE("a document of the older editor is built like any other, and its stage goes with it") {
    Older screen;
    screen.write("old.ccb",
                 newer(node("ZTNode", "root", {{"contentSize", numbers({400, 200, 0})}},
                            node("ZTMenuItemImage", "btn_ok",
                                 {{"isEnabled", "<true/>"}, {"contentSize", numbers({100, 50, 0})}}) +
                                node("ZTNode", "panel", {{"position", numbers({200, 100, 0})}},
                                     node("CCBFile", "", {{"ccbFile", word("inner.ccb")}})))));
    // Its root is no larger than it says, and lies with its middle on its place.
    screen.write("inner.ccb", newer(node("ZTNode", "",
                                         {{"contentSize", numbers({100, 60, 0})},
                                          {"anchorPoint", "<array><real>0.5</real><real>0.5</real></array>"}},
                                         node("ZTNode", "corner", {{"position", numbers({0, 0, 2})}}))));
    gameui::loadCCBFile("res://old.ccb");
    gameui::loadCCBFile("res://inner.ccb");
    const size_t before = screen.display.getStages().size();
    gameui::Built built = older::newCCB(screen.agent, nullptr, "res://old.ccb");
    int taps = 0;
    const auto handles = gameui::addListeners(built.selectors, {{"btn_ok_evTapped", [&] { ++taps; }}});
    CHECK(screen.warnings == "");
    // The button lies in the lower left corner of the screen, 100 wide and 50 high, so it covers y
    // from 590 to 640. The first tap hits it, and the second, at x = 150, passes by.
    screen.finger.tap(50, 620);
    screen.finger.tap(150, 620);
    CHECK(taps == 1);
    const Point corner = built.symbols["corner"].getNode()->localToWorld({});
    // The inner root of 100 x 60 has its middle on the panel's place (200, 100), and position kind
    // 2 counts from the upper right corner. That gives 200 + 50 = 250 and 100 + 30 = 130 from
    // below.
    CHECK(corner.x == 250);
    CHECK(corner.y == 640 - 130);
    // The whole document takes one stage; the included one adds none of its own.
    CHECK(screen.display.getStages().size() == before + 1);
    built.remove();
    CHECK(screen.display.getStages().size() == before);
}

TEST_CASE("a dialog takes what its widgets leave, as long as it is shown") {
    Older screen;
    const auto behind = screen.make<gameui::Button>();
    behind->createTouchListener();
    int taps = 0, closed = 0;
    behind->evTapped.add([&](const gameui::Press&) { ++taps; });
    screen.file("pop.layd", "");
    // Tells how many taps came through to the button behind and sets the count back to 0, so each
    // check stands for itself.
    const auto tapBehind = [&] {
        screen.finger.tap(100, 100);
        return std::exchange(taps, 0);
    };
    CHECK(tapBehind() == 1);
    older::Dialog dialog(screen.agent, "res://pop.layd", older::Dialog::Mask::dark);
    dialog.evDialogClosed.add([&](older::Dialog& one) { closed += one.symbols().uri == "res://pop.layd"; });
    // Making a dialog does not block anything yet; only show() does.
    CHECK(tapBehind() == 1);
    dialog.show();
    CHECK(tapBehind() == 0);
    dialog.close();
    // Closing twice must be told once.
    dialog.close();
    CHECK(tapBehind() == 1);
    CHECK(closed == 1);
}

TEST_CASE("pictures of documents are mirrored, moved and switched") {
    Screen screen;
    ui::TouchTree touches(screen.app.root());
    older::openToolkit();
    // Each frame is a single pixel of the picture: run_1 is red, run_2 green and still blue.
    const auto frame = [](const char* name, const char* left) {
        return key(name, "<dict>" + key("frame", word("{{" + std::string(left) + ",0},{1,1}}")) +
                             key("rotated", "<false/>") + key("offset", word("{0,0}")) +
                             key("sourceColorRect", word("{{0,0},{1,1}}")) +
                             key("sourceSize", word("{1,1}")) + "</dict>");
    };
    screen.draw("hero.png", {"rgb"});
    files::write("data://hero.plist",
                 plistOf(key("frames", "<dict>" + frame("run_1.png", "0") + frame("run_2.png", "1") +
                                           frame("still.png", "2") + "</dict>") +
                         key("metadata", "<dict/>")));
    const std::string ten = "<array><integer>10</integer><integer>10</integer></array>";
    const auto at = [](int x) {
        return std::pair<std::string, std::string>("position", numbers({x, 50, 0}));
    };
    files::write(
        "data://hero.ccb",
        newer(node("ZTNode", "", {{"contentSize", numbers({100, 100, 0})}},
                   node("DravikAnimation", "",
                        {at(20), {"scale", ten}, {"displayFrame", pair("hero.plist", "run_1.png")}}) +
                       node("ZTSprite", "",
                            {at(50),
                             {"scale", ten},
                             {"displayFrame", pair("", "hero.png")},
                             {"flip", "<array><true/><false/></array>"}}) +
                       node("ZTSwitch", "turn",
                            {at(90),
                             {"scale", ten},
                             {"normalSpriteFrame", pair("hero.plist", "run_1.png")},
                             {"normalOff", word("still.png")}}))));
    gameui::Built built = older::newCCB(screen.app.root(), nullptr, "data://hero.ccb");
    built.root->getNode()->setSampler({.linear = false});
    constexpr int red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF;
    screen.frame();
    screen.save("older_document");
    CHECK(screen.warnings.empty());
    // Each picture has its lower left corner on its place and is ten times as large. The sprite
    // covers 50 to 80 and is mirrored, so blue comes first and red last. The switch, still off,
    // shows still.png from the sheet of its other picture.
    CHECK(screen.at(24, 46) == red);
    CHECK(screen.at(54, 46) == blue);
    CHECK(screen.at(74, 46) == red);
    CHECK(screen.at(94, 46) == blue);
    built.symbols.get<gameui::Switch>("turn").setState(true);
    // A tenth of a second is enough for the animation to go on to its second frame, while the
    // switch shows its picture for on.
    screen.app.run(0.1);
    screen.frame();
    CHECK(screen.at(24, 46) == green);
    CHECK(screen.at(94, 46) == red);
    built.remove();
}

TEST_CASE("a layer pops in and out, and a mask takes what lies around it") {
    Older screen;
    screen.write("pop.ccb",
                 newer(node("ZTNode", "", {{"contentSize", numbers({960, 640, 0})}},
                            node("ZTPopupLayer", "pop", {{"contentSize", numbers({200, 100, 0})}}))));
    gameui::loadCCBFile("res://pop.ccb");
    gameui::Built built = older::newCCB(screen.agent, nullptr, "res://pop.ccb");
    auto& layer = built.symbols.get<older::PopupLayer>("pop");
    // A popup layer is built shrunk to nothing and grows to its full size when it is called.
    CHECK(layer.getScale().x == 0);
    layer.popup(0.2);
    screen.app.run(0.3);
    CHECK((layer.isVisible() && layer.getScale().x == 1));
    layer.popdown(0.2);
    screen.app.run(0.1);
    CHECK(layer.isVisible()); // on its way
    screen.app.run(0.2);
    CHECK_FALSE(layer.isVisible());
    built.remove();

    const auto button = screen.make<gameui::Button>();
    button->createTouchListener();
    const auto mask = screen.make<older::ScreenMask>(Value::of({{"selector", "onMask"}}));
    int beside = 0, told = 0;
    // The mask makes the selector that its record names, so it can be looked up only after make().
    screen.tables.selectors.find("onMask")->add([&](const gameui::Press&) { ++beside; });
    screen.finger.tap(800, 500);
    screen.finger.tap(100, 100);
    // The mask is 200 x 200 in size, yet the tap at (800, 500) is told as well as the one on it.
    CHECK(beside == 2);
    mask->remove();

    // It may be closed by what it tells.
    older::SimpleDialog dialog(button);
    // The second tap finds the button gone, so each round counts one. The second round also shows
    // that closing drops the listeners: if those of the first were still there, told would reach
    // 3.
    for (int time = 0; time < 2; ++time) {
        dialog.addSelector(button->evTapped, "evOk");
        dialog.events["evOk"].add([&] { ++told, dialog.close(); });
        dialog.start();
        screen.finger.tap(100, 100);
        screen.finger.tap(100, 100);
        CHECK(told == time + 1);
        CHECK_FALSE(button->isVisible());
    }
}

TEST_CASE("an action played once gives way to the one before, and a light grows around its point") {
    Screen screen;
    const std::string uri = screen.draw("two.png", {"rg"});
    const auto sheet = std::make_shared<Sheet>();
    sheet->uri = uri;
    sheet->texture = screen.display.textures.get(uri);
    for (const auto& [name, x] : {std::pair{"walk", 0.0}, {"jump", 1.0}}) {
        // The index is taken before the frame is added, so the size at that moment is the frame's
        // own place.
        sheet->framemap[name] = static_cast<int>(sheet->frames.size());
        sheet->frames.push_back({name, {x, 0, 1, 1}, {-0.5, -0.5, 0.5, 0.5}, {1, 1}});
    }
    // "walk" and "stand" both show the red frame and "jump" the green one, so red after the jump
    // means that the earlier action is back.
    const auto actions = std::make_shared<std::vector<SheetAction>>(
        std::vector<SheetAction>{{"walk", {0}, 0.1}, {"jump", {1}, 0.5}, {"stand", {0}, 0.1}});
    const auto sprite = older::newDSprite(screen.stage, screen.app.root(),
                                          std::make_shared<Animation>(sheet, actions), "walk");
    sprite->setSampler({.linear = false});
    sprite->setScale(20);
    sprite->setPosition(50, 50);
    int over = 0;
    for (const char* before : {"walk", "stand"}) {
        sprite->changeAction(before);
        sprite->playAction("jump", [&] { ++over; });
        screen.frame();
        CHECK(screen.at(50, 50) == 0x00FF00);
        // The jump has one frame of 0.5 seconds, so after 0.6 it is over and its callback has run
        // once.
        screen.app.run(0.6);
        screen.frame();
        CHECK(screen.at(50, 50) == 0xFF0000);
    }
    CHECK(over == 2);

    screen.stage->clear();
    const auto light =
        older::newSpotLightImage(screen.stage, screen.draw("light.png", {"kkk", "kwk", "kkk"}), 30, 70);
    light->setSampler({.linear = false});
    for (const double scale : {1, 10}) {
        light->setLightScale(scale, scale);
        screen.frame();
        CHECK(screen.at(30, 70) == 0xFFFFFF);
        // The white pixel lies in the middle of the 3 x 3 picture. At scale 1 it is too small to
        // reach a point 4 away; at 10 it covers 5 to each side.
        CHECK(screen.at(34, 66) == (scale == 1 ? 0 : 0xFFFFFF));
        CHECK(screen.at(99, 0) == 0);
    }
    light->setAnchor(-0.5, 0.5); // its lower left corner
    screen.frame();
    // The picture, now 30 x 30, reaches right and up from (30, 70), so its white middle lies from
    // 40 to 50 in x and from 50 to 60 in y.
    CHECK(screen.at(45, 55) == 0xFFFFFF);
    CHECK(screen.at(30, 70) == 0);
}

TEST_CASE("layers of pictures scroll down, one picture after the other, and come to an end") {
    Older screen;
    auto map =
        older::ScrollMap::newWithData(table("{{{'res://none.png', 6000, 3}, {'res://none.png', 3000, 2}}}"));
    std::string told;
    map->layers[0]->evMapChange.add([&](int place) { told += std::to_string(place) + " "; });
    map->layers[0]->evFinished.add([&] { told += "end"; });
    const StagePtr stage = map->createStage(screen.agent);
    screen.app.run(30);
    // The layer has two pictures, and the change to place 3, one past the last, is still told
    // before the end.
    CHECK(told == "2 3 end");
    // Bounds how many pictures the layer may hold at the end, however far it has scrolled.
    CHECK(stage->children().at(0)->children().size() < 60);
}
