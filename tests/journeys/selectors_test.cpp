// Whatever players choose from.
#include "framework/gameui/item_list.h"
#include "game/frame/functions.h"
#include "game/general/circle_list.h"
#include "game/general/citys.h"
#include "game/general/widgets.h"
#include "tests/journeys/journey.h"

namespace {
struct Cities : GameScene {
    Cities() : GameScene("layer_citySelect") { citys = make<Logic_generalCitys>(symbols()); }
    std::shared_ptr<Logic_generalCitys> citys;
};

// Five things on the strip of the first cues.
struct Row : GameScene {
    // The things are bare nodes, since only places matter here. Each time the strip comes to rest
    // its place is added to chosen, counted from 1.
    Row() : GameScene("layer_create") {
        gameui::UIBase& father = get("cont_create_act_cue_show");
        list = make<TestCircleList>(
            father, get("slide_create_slt_cue"), 5, [&](int) { return father.getNode()->createNode(); },
            TestCircleList::Settings{70});
        on(list->evMoveEnd, [this](int place) { chosen.push_back(place); });
    }
    std::shared_ptr<TestCircleList> list;
    std::vector<int> chosen;
};
} // namespace

TEST_CASE("the city selector stops where the player's road ends") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Cities>();
    std::string told;
    // Each event writes a letter and its city into one string, so the check covers the order of
    // events as well as their number.
    scene->citys->evRight.add([&](int city) { told += "r" + std::to_string(city); });
    scene->citys->evLeft.add([&](int city) { told += "l" + std::to_string(city); });
    scene->citys->evLocked.add([&](int city) { told += "x" + std::to_string(city); });
    scene->citys->lockCityRange(3);
    scene->citys->initInfo(1);
    player.wait(1);
    CHECK(!player.sees("btn_citySelect_left"));
    // From city 1 the taps give r2 and r3, then x3 at the end of the road. The tap to the left
    // gives l2.
    for (int i = 0; i < 3; ++i) player.tap("btn_citySelect_right");
    player.tap("btn_citySelect_left");
    CHECK(told == "r2r3x3l2");
    player.wait(1);
    player.shoot("cities");

    told.clear();
    scene->citys->changeCityFunc(3);
    scene->citys->changeCityFunc(1); // not from the last one
    player.wait(1);
    CHECK(player.sees("btn_citySelect_left"));
    scene->citys->lockCity(3);
    player.tap("btn_citySelect_left");
    player.tap("btn_citySelect_right");
    // r3 is from changeCityFunc(3). The call with 1 tells nothing, and the two taps after lockCity
    // bring one x3 between them and move nowhere.
    CHECK(told == "r3x3");
    CHECK(scene->citys->getCurCityIndex() == 3);
    scene->remove();
}

TEST_CASE("a carousel always comes to rest, on the thing that is nearest") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Row>();
    player.wait(1);
    // Touches are given in screen coordinates, so the slider's own origin is converted first.
    const Point middle = player.find("slide_create_slt_cue")->getNode()->localToScreen({0, 0});
    // Moves the finger by way within the given seconds and holds it still for rest before letting
    // go, which takes the speed out of the throw. chosen is cleared just before the release, so
    // exactly one stop must follow it.
    const auto drag = [&](double way, double seconds, double rest) {
        player.touch(SDL_FINGERDOWN, middle);
        const int steps = static_cast<int>(seconds * 60);
        for (int i = 1; i <= steps; ++i)
            player.touch(SDL_FINGERMOTION, {middle.x + way * i / steps, middle.y});
        player.wait(rest);
        scene->chosen.clear();
        player.touch(SDL_FINGERUP, {middle.x + way, middle.y});
        player.wait(2);
        REQUIRE(scene->chosen.size() == 1);
        return scene->chosen[0];
    };
    CHECK(drag(0, 0.1, 0) == 1);
    CHECK(drag(20, 0.2, 0.5) == 1);  // back to where it was
    CHECK(drag(-20, 0.2, 0.5) == 1); // on both sides
    // The strip is a ring: left of the first of five things is the fifth.
    CHECK(drag(30, 0.2, 0.5) == 5);  // the one that was to the left
    // 210 is three times the 70 of the settings, which leads from 5 over 1 and 2 to 3.
    CHECK(drag(-210, 0.5, 0.5) == 3);
    // Without a rest the speed counts. 150 is about two steps of 70, which from 3 would end on 5,
    // so any other place shows that the strip ran on.
    const int thrown = drag(-150, 0.1, 0); // goes on by itself
    CHECK(thrown != 5);
    // setStartPosition counts from 0 while getSelected counts from 1, so 2 here is 3 there.
    scene->list->setStartPosition(2);
    CHECK(scene->list->getSelected() == 3);

    // A slow finger throws nothing, whenever between two frames its movements come.
    for (const double after : {0.001, 0.008, 0.016}) {
        CAPTURE(after);
        App& app = player.program->app;
        const auto finger = [&](ui::TouchEvent::Type type, double way) {
            // Goes past player.touch to give each touch its own time, between the last frame and
            // the next. The offsets all stay below a frame's 0.0167 seconds.
            ui::touches().touch(1, type, {middle.x + way, middle.y}, app.time() + after);
        };
        scene->list->setStartPosition(2);
        scene->chosen.clear();
        finger(ui::TouchEvent::Type::down, 0);
        // Half a unit a frame makes 10 units in 20 frames, or 30 a second. That is too little to
        // leave the third thing, so the strip must return to it.
        for (int i = 1; i <= 20; ++i) app.frame(1.0 / 60), finger(ui::TouchEvent::Type::move, 0.5 * i);
        finger(ui::TouchEvent::Type::up, 10);
        player.wait(2);
        CHECK(scene->chosen == std::vector{3});
    }
    scene->remove();
}

namespace {
struct Boxes : GameScene {
    Boxes() : GameScene("scene_gallery") {}
    // The order in the braces gives the places: "on" is 1 and "off" is 2. The group is built after
    // the base class has loaded the scene, so the boxes can be found.
    publicFuncs::addSwitch group{
        {&get<gameui::Switch>("ckb_gallery_on"), &get<gameui::Switch>("ckb_gallery_off")}};
};
} // namespace

TEST_CASE("of a group of check boxes one is on") {
    Journey player;
    player.arrive();
    const auto scene = std::make_shared<Boxes>();
    std::string told;
    scene->group.evSelected.add([&](int place) { told += std::to_string(place); });
    // setState changes the boxes without telling anybody, unlike select and a tap.
    scene->group.setState(2);
    CHECK(told.empty());
    player.tap("ckb_gallery_on");
    CHECK(told == "1");
    player.tap("ckb_gallery_on"); // chooses it again
    CHECK(told == "11");
    scene->group.select(2);
    CHECK(told == "112");
    CHECK(player.find("ckb_gallery_off") != nullptr);
    CHECK(static_cast<gameui::Switch*>(player.find("ckb_gallery_off"))->isChecked());
    CHECK(!static_cast<gameui::Switch*>(player.find("ckb_gallery_on"))->isChecked());
    scene->remove();
}

TEST_CASE("a list is filled with widgets, and takes them with it") {
    Journey player;
    player.arrive();
    // A weak pointer, so that the test itself doesn't keep the row alive and can see it go.
    std::weak_ptr<Widget_itemTips> last;
    struct List : GameScene {
        explicit List(std::weak_ptr<Widget_itemTips>& last) : GameScene("pop_mainFrame") {
            get<gameui::ListViewPanel2>("ver_mainFrame").fill(20, [&](gameui::UIBase& father, int place) {
                const auto row = make<Widget_itemTips>(father, Tip{"Row " + std::to_string(place), 300, 90});
                // Overwritten for every row, so it ends on the twentieth. Its place far down shows
                // that the rows are laid out one below the other.
                last = row;
                return row;
            });
        }
    };
    auto scene = std::make_shared<List>(last);
    player.wait(0.5);
    player.shoot("list");
    CHECK(last.lock()->getPosition().y > 1500);
    scene->remove();
    // The scene is removed and the test's own pointer dropped as well. If the row still lived
    // after that, something else would be holding on to it.
    scene = nullptr;
    player.wait(0.1);
    CHECK(last.expired());
}
