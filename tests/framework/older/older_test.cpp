#include "engine/core/tabletext.h"
#include "engine/view/animation.h"
#include "framework/older/converters.h"
#include "framework/older/dialogs.h"
#include "framework/older/module_loader.h"
#include "framework/older/old_init.h"
#include "framework/older/scroll_map.h"
#include "framework/older/scrolling.h"
#include "framework/older/sequence.h"
#include "framework/older/simple_widgets.h"
#include "tests/support/layout_screen.h"

#include <doctest/doctest.h>

namespace {
Value table(const std::string& text) {
    std::string error;
    const Value value = evalTable("return " + text, error);
    REQUIRE(error == "");
    return value;
}

struct Older : LayoutScreen {
    Older() { older::openToolkit(); }

    // A widget of 200 x 200 at the screen's top left corner.
    template <class Widget>
    std::shared_ptr<Widget> make(const Value& own = Value::of(), Size size = {200, 200}) {
        gameui::Description description;
        description.name = "one";
        description.width = size.width, description.height = size.height;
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

std::string plistOf(const std::string& content) {
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?><!DOCTYPE plist PUBLIC \"-//\" "
           "\"PropertyList-1.0.dtd\"><plist><dict>" +
           content + "</dict></plist>";
}
std::string key(const std::string& name, const std::string& value) {
    return "<key>" + name + "</key>" + value;
}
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
    std::string list;
    for (const auto& [property, value] : properties)
        list += "<dict>" + key("name", word(property)) + key("value", value) + "</dict>";
    return "<dict>" + key("baseClass", word(type)) + key("memberVarAssignmentName", word(name)) +
           key("properties", "<array>" + list + "</array>") +
           key("children", "<array>" + children + "</array>") + "</dict>";
}
std::string newer(const std::string& root) {
    const auto resolution = [](const char* name, int w, int h) {
        return "<dict>" + key("name", word(name)) +
               key("width", "<integer>" + std::to_string(w) + "</integer>") +
               key("height", "<integer>" + std::to_string(h) + "</integer>") + "</dict>";
    };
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
    CHECK(director.load("a", [&](const Agent& agent) {
        first = agent;
        CHECK_FALSE(director.load("b", [](const Agent&) {}));
        CHECK_FALSE(director.load("c", [](const Agent&) {}));
    }));
    CHECK(told == "+a -a +c ");
    CHECK(first->isRemoved());
    CHECK_THROWS(director.load("bad", [](const Agent&) { throw 1; }));
    CHECK(director.load("d", [](const Agent&) {}));
    CHECK(director.currentModule() == "d");
}

TEST_CASE("frame tables move widgets; without a first value they jump") {
    Older screen;
    const auto ball = screen.make<gameui::Node>();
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
    CHECK(play(slide, 0.5) == std::pair(45L, 0));
    CHECK(ball->getPosition().x == 90);
    CHECK(play(slide, 1.1) == std::pair(90L, 1));
    CHECK(play("{fps = 30, {nodename = 'one', position = {[15] = {10, 0}, [30] = {20, 0}}}}", 0.8).first ==
          10);
    CHECK(play("{fps = 30, loop = true, {nodename = 'one', position = {[0] = {0, 0}, [30] = {90, 0}}}}", 3)
              .second == 0);
}

TEST_CASE("a bar shows where the view is, and moves it") {
    Older screen;
    const auto view = screen.make<older::ScrollView>(Value::of(), {200, 250});
    const auto bar = screen.make<older::ScrollBar>(Value::of(), {12, 250});
    view->setContentSize(200, 1000);
    view->setScrollBar(bar);
    bar->setValue(900);
    CHECK(bar->getValue() == 750);
    bar->setValue(0);
    screen.finger.down(6, 30);
    screen.finger.move(6, 90);
    screen.finger.move(6, 150);
    screen.app.run(0.1);
    CHECK(view->getVal() == doctest::Approx(475));
    screen.finger.up();
    view->scrollTo(200);
    CHECK(bar->getValue() == doctest::Approx(200));
    bar->setContainerLength(1000);
    CHECK_FALSE(bar->isVisible());
}

TEST_CASE("a list lets so many be chosen, and no more") {
    Older screen;
    const auto list = screen.make<older::ListView>();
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
    list->createList(5, 3, 2, 1, factory);
    CHECK(list->listItems().size() == 6);
    list->setItemPosition(300, 100);
    CHECK(list->listItems()[4]->widget->getPosition().x == 150);
    list->setMultiChoose({}, 2);
    const auto item = [&](size_t place) {
        return std::static_pointer_cast<gameui::Switch>(list->listItems()[place]->widget);
    };
    size_t confirmed = 0;
    list->evConfirmChoose.add(
        [&](const std::vector<older::ListView::ItemPtr>& items) { confirmed = items.size(); });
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
    members["a"]->changeState(true);
    group->select("b");
    CHECK(told == "a b! ");
    CHECK_FALSE(members["a"]->isChecked());
    members["b"]->changeState(false);
    CHECK_FALSE(group->getSelection());
    group->setStrict(true);
    group->select("a");
    members["a"]->changeState(false);
    CHECK(members["a"]->isChecked());
}

TEST_CASE("a bar's colour goes with its value") {
    Older screen;
    const auto bar = std::make_shared<older::BarView>(older::BarView::plain());
    screen.make<gameui::Node>()->add(bar, screen.tables, screen.agent);
    for (const auto& [value, colour] :
         {std::pair{0.0, Color{1, 0, 0, 1}}, {0.5, Color{0.5, 0.5, 0, 1}}, {1.0, Color{0, 1, 0, 1}}}) {
        bar->setValue(value);
        CHECK(bar->getColor() == colour);
    }
    bar->setLength(0);
    CHECK(bar->getLength() == 1);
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
    const older::Document document = older::convertCCBToDravikUI(newer(root), "tablet");
    REQUIRE(document.conversion.error == "");
    CHECK(document.resolutions.at("tablet").width == 1024);
    const auto& childs = document.conversion.layout->root.childs;
    REQUIRE(childs.size() == 4);
    CHECK((childs[0].width == 200 && childs[0].height == 100 && childs[0].y == 20 &&
           childs[0].relateAnchory == -0.5));
    CHECK(childs[0].rotation == doctest::Approx(1.5708));
    CHECK((childs[1].x == 200 && childs[1].y == -50));
    CHECK((childs[2].name == "ccb_panel.ccb" && childs[2].ccsPath == "panel.ccb"));
    CHECK(document.conversion.warnings ==
          std::vector<std::string>{"this type: Strange has not been supported yet."});
    CHECK(older::convertCCBToDravikUI(newer(node("CCBFile", "", {}))).conversion.error ==
          "CCBFile Need URI.");
}

TEST_CASE("older documents count children from their father's anchor") {
    const auto properties = [](const std::string& more) {
        return key("properties", "<dict>" + key("contentSize", numbers({100, 50})) + more + "</dict>");
    };
    for (const auto& [isAnchored, x, y] : {std::tuple{true, -40, 5}, {false, 10, -20}}) {
        const std::string child = "<dict>" + key("class", word("ZTNode")) +
                                  properties(key("position", numbers({10, 20}))) + "</dict>";
        const std::string root =
            "<dict>" + key("class", word("ZTNode")) +
            properties(key("anchorPoint", "<array><real>0.5</real><real>0.5</real></array>") +
                       key("isRelativeAnchorPoint", isAnchored ? "<true/>" : "<false/>")) +
            key("children", "<array>" + child + "</array>") + "</dict>";
        const auto document = older::convertCCBToDravikUI(
            plistOf(key("fileVersion", "<integer>1</integer>") + key("nodeGraph", root)));
        REQUIRE(document.conversion.layout);
        CHECK(document.conversion.layout->root.childs.at(0).x == x);
        CHECK(document.conversion.layout->root.childs.at(0).y == y);
    }
}

TEST_CASE("two hundred damaged documents are converted, or refused with a reason") {
    App app;
    const std::string good = newer(node(
        "ZTNode", "root", {{"contentSize", numbers({400, 200, 0})}},
        node("ZTMenuItemImage", "ok",
             {{"position", numbers({10, 20, 1})},
              {"normalSpriteFrame", "<array>" + word("") + word("a.png") + "</array>"}}) +
            node("ZTParticleSystem", "p", {{"life", numbers({1, 2})}, {"startColor", numbers({1, 2})}})));
    int refused = 0;
    for (int i = 0; i < 200; ++i) {
        std::string bad = good;
        for (int times = app.random.whole(1, 6); times > 0; --times) {
            const size_t at = static_cast<size_t>(app.random.whole(0, static_cast<int>(bad.size()) - 1));
            if (i % 2 == 0)
                bad[at] = static_cast<char>(app.random.whole(32, 126));
            else
                bad.erase(at, static_cast<size_t>(app.random.whole(1, 40)));
        }
        const gameui::Conversion conversion = older::convertCCBToDravikUI(bad).conversion;
        CHECK((conversion.layout != nullptr) == conversion.error.empty());
        refused += !conversion.layout;
    }
    CHECK((refused > 20 && refused < 200));
}

TEST_CASE("a document of the older editor is built like any other, and its stage goes with it") {
    Older screen;
    screen.write("old.ccb",
                 newer(node("ZTNode", "root", {{"contentSize", numbers({400, 200, 0})}},
                            node("ZTMenuItemImage", "btn_ok",
                                 {{"isEnabled", "<true/>"}, {"contentSize", numbers({100, 50, 0})}}))));
    const size_t before = screen.display.getStages().size();
    gameui::Built built = older::newCCB(screen.agent, nullptr, "res://old.ccb");
    int taps = 0;
    const auto handles = gameui::addListeners(built.selectors, {{"btn_ok_evTapped", [&] { ++taps; }}});
    CHECK(screen.warnings == "");
    built.selectors.find("btn_ok_evTapped")->operator()({*built.root});
    CHECK(taps == 1);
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
    const auto tapBehind = [&] {
        screen.finger.tap(100, 100);
        return std::exchange(taps, 0);
    };
    CHECK(tapBehind() == 1);
    older::Dialog dialog(screen.agent, "res://pop.layd", older::Dialog::Mask::dark);
    dialog.evDialogClosed.add([&](older::Dialog& one) { closed += one.symbols().uri == "res://pop.layd"; });
    CHECK(tapBehind() == 1);
    dialog.show();
    CHECK(tapBehind() == 0);
    dialog.close();
    CHECK(tapBehind() == 1);
    CHECK(closed == 1);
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
    CHECK(told == "2 3 end");
    CHECK(stage->children().at(0)->children().size() < 60);
}
