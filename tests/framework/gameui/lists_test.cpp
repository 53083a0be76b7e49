/*
 * Tests panels that lay out and scroll items: lists with a row per item, a list that reuses a few
 * rows for many positions, and a grid that breaks items into lines. Row is the item they are
 * given, and it records what a panel does to it, so the checks read place and choice from the row
 * itself. Bench puts a panel on a screen; a test then fills it, moves it by calls or by a finger,
 * and runs the app's clock until it rests. Scroll length is what the items take beyond the panel's
 * 300.
 */
#include "framework/gameui/built.h"
#include "framework/gameui/gameui.h"
#include "framework/gameui/item_list.h"
#include "framework/gameui/list_panel.h"
#include "framework/gameui/recycling_list.h"
#include "tests/support/layout_screen.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <memory>
#include <numeric>
#include <set>

using namespace gameui;

namespace {
// Row has no base class: the panels reach its methods through the wrapper they keep it in. A copy
// would not raise alive, though its end would lower it, so rows are passed on by pointer.
struct Row {
    explicit Row(UIBase& father, Size size) : size_(size) {
        node = father.getNode()->createNode();
        ++alive;
    }
    ~Row() { --alive; }
    Size getSize() const { return size_; }
    void setPosition(double x, double y) { place = {x, y}; }
    void remove() { node->remove(), ++removed; }
    void selected() { chosen = true; }
    void setNormal() { chosen = false; }

    Event<int> evTapped;
    NodePtr node;
    Point place;
    bool chosen = false;
    int position = 0, removed = 0;
    static inline int alive = 0;

  private:
    Size size_;
};

// A panel of 300 x 300 as a layout would give it, live on a screen.
struct Bench : LayoutScreen {
    // how runs after the defaults, so a test can override them, and before the panel is built from
    // the description.
    template <class Panel> std::shared_ptr<Panel> make(const std::function<void(Description&)>& how) {
        auto description = std::make_shared<Description>();
        description->width = description->height = 300;
        description->anchorx = description->anchory = -0.5;
        description->relateAnchorx = description->relateAnchory = -0.5;
        description->list.isBounceEnabled = true;
        how(*description);
        auto panel = std::make_shared<Panel>(description);
        panel->toRoot(tables, agent, stage);
        return panel;
    }

    StagePtr stage = display.newStage2D();
    Tables tables;
};

// size is captured by value because the factory outlives this call.
ItemFactory rows(Size size) {
    return [size](UIBase& father, int) { return std::make_shared<Row>(father, size); };
}
} // namespace

// The area is 10 higher than its text and stays so: a text of 100 makes it 110, and with the
// margin of 10 the next item starts at 120. That is 180 in a list of 300, so nothing scrolls. A
// text of 300 gives 310 + 10 + 60 = 380, which leaves 80.
TEST_CASE("what follows a text makes room for it, and a list that it doesn't fill lies still") {
    LayoutScreen s;
    const Built built = s.layer(R"(
        {ctype = "ListViewObjectData", Name = "lpl", DirectionType = "Vertical", ItemMargin = 10,
         Size = {X = 300, Y = 300}, Children = {
            {Name = "area", Size = {X = 300, Y = 40}, Children = {{Name = "txt", Size = {X = 300, Y = 30}}}},
            {Name = "next", Size = {X = 300, Y = 60}}}})");
    auto& list = built.symbols.get<ListViewPanel>("lpl");
    // The position is read while the finger is still down, since after the release the list has
    // three seconds to come back and would hide a move.
    const auto pull = [&] {
        s.finger.down(100, 450);
        s.finger.move(100, 550, 0.1);
        const double position = list.getScrollPosition();
        s.finger.up();
        s.app.run(3);
        CHECK(list.getScrollPosition() == 0);
        return position;
    };
    list.updata("area", "txt", {300, 100});
    CHECK(built.symbols["next"].getPosition().y == 120);
    CHECK(pull() == 0);
    list.updata("area", "txt", {300, 300});
    CHECK(list.getScrollLength() == 80);
}

TEST_CASE("a filled list scrolls as far as its items go, and no further") {
    Bench bench;
    const auto list = bench.make<ListViewPanel2>([](Description& d) {
        d.list.vertical = true;
        d.list.itemMargin = 10;
        d.list.horizontalType = 1;
    });
    // Rows of 80 and margins of 10 make steps of 90, so the third lies at 180. The margin counts
    // after the last row too: 6 * 90 - 300 = 240. Across, a row of 100 is put in the middle, at
    // (300 - 100) / 2 = 100.
    list->fill(6, rows({100, 80}));
    CHECK(list->find(3)->object.as<Row>().place.x == 100);
    CHECK(list->find(3)->object.as<Row>().place.y == 180);
    CHECK(list->getScrollLength() == 240);
    list->setContainerPosition(4);
    CHECK(list->getScrollPosition() == 100);
    list->setContainerPosition(0);

    bench.finger.down(150, 250);
    bench.finger.move(150, 50, 0.3);
    CHECK(list->getScrollPosition() > 150);
    bench.finger.up();
    bench.app.run(3);
    CHECK(list->getScrollPosition() <= 240);
    CHECK(list->getScrollPosition() == doctest::Approx(240));

    while (list->find(3)) list->removeItemByIndex(1);
    // Removing the first moves the others down by one index, so the loop stops at two rows, 180 of
    // 300.
    CHECK(list->getScrollLength() == 0);
    list->clear();
    CHECK(list->getItems().empty());
    list->remove();
}

TEST_CASE("who marks a list's ends hears how far it is pulled beyond them, and where the finger is") {
    Bench bench;
    const auto list = bench.make<ListViewPanel2>([](Description& d) { d.list.vertical = true; });
    list->fill(6, rows({100, 80}));
    struct Told {
        double across = 0, beyond = 0;
        int end = 0;
    } told;
    // end is 1 when the list is pulled before its start, -1 when beyond its far end and 0 between
    // them.
    list->touchMask.add([&](double across, double beyond, int end) { told = {across, beyond, end}; });
    bench.finger.down(150, 250);
    bench.finger.move(150, 150, 0.2);
    CHECK(told.end == 0);
    // After 100 up, 140 down goes past the start. The position is negative there, hence the minus
    // in the check of beyond.
    bench.finger.move(120, 290, 0.2);
    CHECK(told.end == 1);
    CHECK(told.across == doctest::Approx(120));
    CHECK(told.beyond == doctest::Approx(-list->getScrollPosition()));
    bench.finger.up();
    bench.app.run(3);
    list->scrollTo(list->getScrollLength());
    bench.finger.down(150, 250);
    bench.finger.move(150, 200, 0.2);
    CHECK(told.end == -1);
    CHECK(told.beyond == doctest::Approx(list->getScrollPosition() - list->getScrollLength()));
}

TEST_CASE("a list shows what it was filled with last, and nothing of before") {
    Bench bench;
    const auto list = bench.make<ListViewPanel2>([](Description& d) { d.list.vertical = true; });
    const int before = Row::alive;
    std::vector<int> places;
    const auto row = [&](UIBase& father, const Value& height, int place) {
        places.push_back(place);
        return std::make_shared<Row>(father, Size{100, height.number()});
    };
    list->fill(std::vector<Value>{200, 300, 400}, row);
    list->scrollTo(500);
    // Filling anew releases the three old rows, counts places from 1 again and goes back to the
    // start. The heights come to 360, so 60 is left to scroll.
    list->fill(Value::list({350, 10}), row);
    CHECK(places == std::vector{1, 2, 3, 1, 2});
    CHECK(Row::alive - before == 2);
    CHECK(list->getScrollPosition() == 0);
    CHECK(list->getScrollLength() == 60);
    CHECK(list->find(2)->object.as<Row>().place.y == 350);
    list->fill(Value(), row);
    CHECK(Row::alive == before);
}

TEST_CASE("a list that is filled anew while it fills slowly takes no more of the first items") {
    Bench bench;
    const auto list = bench.make<ListViewPanel2>([](Description&) {});
    const auto row = [](UIBase& father, double width) {
        return std::make_shared<Row>(father, Size{width, 50});
    };
    std::string done;
    // One row comes per frame, and done is called in the frame after the last row. The second fill
    // therefore needs three frames for its two rows, and it drops the first fill together with its
    // callback.
    list->fillSlowly(std::vector<double>{10, 20, 30}, row, [&] { done += "first "; });
    bench.app.frame(0.1);
    CHECK(list->getItems().size() == 1);
    list->fillSlowly(std::vector<double>{40, 50}, row, [&] { done += "second "; });
    bench.app.frame(0.1), bench.app.frame(0.1);
    CHECK(done == "");
    bench.app.frame(0.1);
    CHECK(done == "second ");
    bench.app.run(1);
    CHECK(done == "second ");
    REQUIRE(list->getItems().size() == 2);
    CHECK(list->find(1)->size.width == 40);
    list->fillSlowly(std::vector<double>{60, 70}, row);
    list->clear();
    bench.app.run(1);
    CHECK(list->getItems().empty());
}

TEST_CASE("ten thousand rows cost what is seen, and remember what was chosen") {
    Bench bench;
    const auto list = bench.make<ListViewEx>([](Description&) {});
    std::set<const Row*> all;
    // An old row that is handed in must come back with new content; one is made only when old is
    // empty. This is what keeps the number of rows small.
    list->getItem = [&all](UIBase& father, const ListItem& old, int position) {
        const ListItem item = old ? old : ListItem(std::make_shared<Row>(father, Size{100, 100}));
        all.insert(&item.as<Row>());
        item.as<Row>().position = position;
        return item;
    };
    const int before = Row::alive;
    list->createList(10000, {.isSwitch = true});
    CHECK(list->items().size() == 9);
    int chosen = 0;
    list->evSelected.add([&](int position, const ListItem&) { chosen = position; });
    list->items().at(5).as<Row>().evTapped(7);
    CHECK(chosen == 5);
    for (int i = 0; i < 200; ++i) list->scrollTo(i * 37.0);
    // At an offset such as 7363 four lines are partly in view, which takes 12 rows, so 15 leaves
    // one line to spare.
    CHECK(Row::alive - before <= 15);
    for (const auto& [position, item] : list->items()) {
        CHECK(item.as<Row>().position == position);
        // Position 5 is out of view by now, so the row that stood there must have lost its mark
        // when it was used again.
        CHECK(!item.as<Row>().chosen);
        CHECK(item.as<Row>().place.y == (position - 1) / 3 * 100);
    }
    list->setCurPos(1);
    CHECK(list->items().at(5).as<Row>().chosen);
    list->setCurPos(10000);
    CHECK(list->items().rbegin()->first == 10000);
    // Rows that are put aside get a negative x, so this counts those on view. The set doesn't own
    // them: it must not be read after clearItems.
    const auto seen = [&] {
        return std::count_if(all.begin(), all.end(), [](const Row* row) { return row->place.x >= 0; });
    };
    CHECK(seen() == static_cast<int>(list->items().size()));
    list->createList(2, {.isSwitch = true});
    CHECK(seen() == 2);
    list->clearItems();
    CHECK(Row::alive == before);
}

TEST_CASE("a list whose data move keeps its place, and each item its data") {
    Bench bench;
    const auto list = bench.make<ListViewEx>([](Description&) {});
    std::vector<int> data(30);
    std::iota(data.begin(), data.end(), 100);
    list->getItem = [&](UIBase& father, const ListItem& old, int place) {
        const ListItem item = old ? old : ListItem(std::make_shared<Row>(father, Size{300, 100}));
        item.as<Row>().position = data[static_cast<size_t>(place) - 1];
        return item;
    };
    const auto refill = [&] {
        // The callback tells where a row's data are now, counted from 1, or 0 when they are gone.
        // It goes by the value the row last took, so it has to be asked before getItem writes a
        // new one.
        list->refill(static_cast<int>(data.size()), [&](const ListItem& item) {
            const auto found = std::find(data.begin(), data.end(), item.as<Row>().position);
            return found == data.end() ? 0 : static_cast<int>(found - data.begin()) + 1;
        });
        for (const auto& [place, item] : list->items()) {
            CHECK(item.as<Row>().position == data[static_cast<size_t>(place) - 1]);
            CHECK(item.as<Row>().place.y == (place - 1) * 100);
        }
    };
    refill();
    list->scrollTo(1000);
    // Place 12 shows data[11], which is 111. The swap brings it to index 10 and so to place 11,
    // and the same row has to go with it.
    const Row* const pressed = &list->items().at(12).as<Row>();
    std::swap(data[10], data[11]);
    data.erase(data.begin() + 12);
    refill();
    CHECK(list->getScrollPosition() == 1000);
    CHECK(&list->items().at(11).as<Row>() == pressed);
    data.clear();
    refill();
    CHECK(list->items().empty());
    data = {1, 2};
    refill();
    CHECK(list->items().size() == 2);
}

TEST_CASE("a list that is made anew by its own choice shows what it says is chosen") {
    Bench bench;
    const auto list = bench.make<ListViewEx>([](Description&) {});
    list->getItem = [](UIBase& father, const ListItem& old, int) {
        return old ? old : ListItem(std::make_shared<Row>(father, Size{100, 100}));
    };
    bool isCleared = false;
    list->evSelected.add([&](int, const ListItem&) {
        if (isCleared) list->clearItems();
        list->createList(6, {.isSwitch = true});
    });
    for (const bool clears : {false, true}) {
        isCleared = clears;
        list->createList(6, {.isSwitch = true});
        for (const int tapped : {3, 5}) {
            // Held by value: the handler makes the list anew during the tap, so a reference into
            // items() would not outlast it.
            const ListItem item = list->items().at(tapped);
            item.as<Row>().evTapped(7);
            for (const auto& [position, shown] : list->items())
                CHECK(shown.as<Row>().chosen == (position == list->getSelected()));
        }
    }
}

TEST_CASE("items flow into lines, each as high as its highest") {
    Bench bench;
    const auto grid = bench.make<WaterflowLayoutPanel>(
        [](Description& d) { d.scroll.scrollDirectionType = ScrollData::Direction::vertical; });
    const double widths[] = {100, 150, 100, 400, 100}, heights[] = {80, 120, 200, 50, 50};
    grid->fill(5, [&](UIBase& father, int i) {
        return std::make_shared<Row>(father, Size{widths[i - 1], heights[i - 1]});
    });
    // 100 + 150 leaves no room for another 100 in 300, so the third row starts a line at 120,
    // below the highest of the first. The row of 400 is wider than the grid and gets its own line
    // at 120 + 200 = 320. The end is at 370 + 50 = 420, which is 120 too far.
    const Point places[] = {{0, 0}, {100, 0}, {0, 120}, {0, 320}, {0, 370}};
    for (int i = 1; i <= 5; ++i) {
        CHECK(grid->find(i)->object.as<Row>().place.x == places[i - 1].x);
        CHECK(grid->find(i)->object.as<Row>().place.y == places[i - 1].y);
    }
    CHECK(grid->getScrollLength() == 120);
}

TEST_CASE("a grid's lines begin where it is told, and its gaps count in all that is measured") {
    struct Case {
        double row, line;
        int alignment, count;
        bool isVertical;
        Point last;
        double length;
    };
    // Two items with a gap of 10 take 210: in the middle they begin at 45, which puts the last at
    // 155. Three would take 320, so two go to a line, and seven make four lines with the last at 3
    // * 120 = 360. The gap after the last line counts: 4 * 120 - 300 = 180. Sideways the step is
    // 110, which gives 330 and 440 - 300 = 140.
    const Case cases[] = {
        {0, 0, 0, 2, true, {100, 0}, 0},      {0, 0, 1, 2, true, {150, 0}, 0},
        {10, 10, 1, 2, true, {155, 0}, 0},    {10, 10, 2, 2, true, {200, 0}, 0},
        {10, 20, 0, 3, true, {0, 120}, 0},    {10, 20, 0, 7, true, {0, 360}, 180},
        {10, 20, 0, 7, false, {330, 0}, 140},
    };
    for (const Case& c : cases) {
        CAPTURE(c.count);
        CAPTURE(c.alignment);
        Bench bench;
        const auto grid = bench.make<WaterflowLayoutPanel>([&](Description& d) {
            using Direction = ScrollData::Direction;
            d.scroll.scrollDirectionType = c.isVertical ? Direction::vertical : Direction::horizontal;
        });
        grid->fill(c.count, rows({100, 100}));
        // Both settings come after the fill, so the grid has to lay out again what it already
        // holds.
        grid->setRowAndLineWidth(c.row, c.line);
        grid->setAlignment(c.alignment);
        CHECK(grid->find(c.count)->object.as<Row>().place.x == c.last.x);
        CHECK(grid->find(c.count)->object.as<Row>().place.y == c.last.y);
        CHECK(grid->getScrollLength() == c.length);
    }
}
