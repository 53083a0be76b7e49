// The box of treasure, and the lights of the older campaign that make it grow.
#include "game/general/treasure_box.h"
#include "game/older/box_lights.h"
#include "tests/journeys/desk.h"

namespace {
// The box hangs on Desk's root, which outlives it: the destructor takes the box off while the base
// is still whole. count holds this, so a copy of it counts here, too.
struct Treasure : Desk {
    const std::shared_ptr<Action_famousBox> box = std::make_shared<Action_famousBox>(*root, 1);
    int done = 0;
    const std::function<void()> count = [this] { ++done; };

    ~Treasure() { box->remove(); }
    bool shines(int light) const {
        return box->symbols()["rec_treasure_golw_" + std::to_string(light)].isVisible();
    }
};
} // namespace

// The box starts at 1. Neither a change to 1 nor one to 5 takes any time: both callbacks have run
// before a single frame passes.
TEST_CASE("a box grows before one's eyes, and whoever waits for it goes on in any case") {
    Treasure desk;
    desk.box->changeBox(1, desk.count);
    desk.box->changeBox(5, desk.count);
    CHECK(desk.done == 2);

    desk.box->changeBox(3, desk.count);
    desk.wait(0.6);
    desk.shoot("treasure_grows");
    desk.wait(1);
    CHECK(desk.done == 3);
    CHECK(desk.shines(2));
    desk.shoot("treasure_3");

    // The next one begins anew, and may grow to where the last one was.
    desk.box->exchangeBox(desk.count);
    desk.wait(2);
    CHECK(!desk.shines(2));
    desk.shoot("treasure_new");
    // Done is 4 through exchangeBox alone. Had the box still thought itself at 3, this call would
    // have answered at once, too, and made it 5.
    desk.box->changeBox(3, desk.count);
    CHECK(desk.done == 4);
    desk.wait(2);
    CHECK(desk.done == 5);
    CHECK(desk.shines(2));
}

TEST_CASE("three lights fly into the box, one after the other") {
    Treasure desk;
    desk.box->boxTwinkle({});
    const auto bar = std::make_shared<Action_famousBoxBar>(*desk.root);
    bar->setPosition(0, 170);
    bar->setScore(0.7);
    bar->wait();
    std::vector<std::shared_ptr<Action_famousBoxLight>> lights;
    for (int level = 1; level <= 3; ++level) {
        lights.push_back(std::make_shared<Action_famousBoxLight>(*desk.root, level));
        lights.back()->setPosition(50 * (level - 2), -140);
        // Each light is given three callbacks, and two of them run at once: 3 * 2 = 6. The three
        // that wait for a light to appear make it 9.
        lights.back()->disappear(desk.count); // it isn't there yet
        lights.back()->appear(desk.count);
        lights.back()->appear(desk.count);
    }
    CHECK(desk.done == 6);
    desk.wait(1);
    CHECK(desk.done == 9);
    desk.shoot("treasure_lights");

    lights[0]->disappear([] {});
    // The box twinkles only when the light has arrived, and counts after that: still 9 after 0.3
    // seconds, 10 a second later.
    lights[0]->fxAction->move([&] { desk.box->boxTwinkle(desk.count); });
    desk.wait(0.3);
    CHECK(desk.done == 9);
    desk.shoot("treasure_flies");
    desk.wait(1);
    CHECK(desk.done == 10);
    for (const auto& light : lights) light->remove();
    bar->remove();
}
