// Widgets of the game that no screen shows.
#include "framework/gameui/gameui.h"
#include "game/older/free_list.h"
#include "game/player/title_change.h"
#include "tests/journeys/desk.h"

TEST_CASE("the older carousel follows the finger once it is let go, and stays where that leaves it") {
    Desk player;
    struct Row : GameScene {
        Row() : GameScene("layer_create") {
            gameui::UIBase& father = get("cont_create_act_cue_show");
            // Keeps each node that the carousel asks for, so that the test can see where it was
            // put.
            const auto thing = [&](int) { return things.emplace_back(father.getNode()->createNode()); };
            list = make<TestCircleListOne>(father, get("slide_create_slt_cue"), 5, thing,
                                           TestCircleList::Settings{100});
        }
        std::vector<NodePtr> things;
        std::shared_ptr<TestCircleListOne> list;
    };
    const auto row = std::make_shared<Row>();
    std::string told;
    row->list->evMoveDown.add([&] { told += "d"; });
    row->list->evMoveUp.add([&] { told += "u"; });
    row->list->evMoveEnd.add([&](int) { told += " end"; });
    player.wait(0.5);
    const Point middle = player.find("slide_create_slt_cue")->getNode()->localToScreen({0, 0});
    const auto drag = [&] {
        player.touch(SDL_FINGERDOWN, middle);
        for (const double way : {-70, -140, -130}) player.touch(SDL_FINGERMOTION, {middle.x + way, middle.y});
    };
    drag();
    // The carousel doesn't take the finger until setIsCanTouch(true) is called, so the first drag
    // tells nothing.
    CHECK(told.empty());
    player.touch(SDL_FINGERUP, middle);
    row->list->setIsCanTouch(true);
    drag();
    player.touch(SDL_FINGERUP, {middle.x - 130, middle.y});
    player.wait(2);
    // One letter for each movement: to -70 and on to -140 is up twice, and back to -130 is down
    // once. No end is told after the finger leaves.
    CHECK(told == "uud");
    CHECK(row->list->getSelected() == 2);
    // The second thing starts 100 to the right of the middle, and 100 - 130 = -30. It is the
    // nearest to the middle, hence the selection of 2, and it isn't drawn in to 0 afterwards.
    CHECK(row->things[1]->getPosition().x == doctest::Approx(-30));
    drag();
    row->list->setIsCanTouch(false); // in the middle of it
    player.touch(SDL_FINGERMOTION, middle);
    player.touch(SDL_FINGERUP, middle);
    // The third drag adds its own "uud". The way back to the middle comes after touch was turned
    // off and adds nothing.
    CHECK(told == "uuduud");
    row->remove();
}

TEST_CASE("the words of a whole title change one after the other, and those that stay are always seen") {
    Desk player;
    // A title has four places: three words that stand together, or a single one in the last place.
    const auto titleOf = [](const char* a, const char* b, const char* c, const char* alone = "") {
        return Value::list({a, b, c, alone});
    };
    struct Place : GameScene {
        explicit Place(const Value& first) : GameScene("scene_loading") {
            title = make<Action_titleName>(rootNode(), first);
        }
        std::shared_ptr<Action_titleName> title;
    };
    const auto place = std::make_shared<Place>(titleOf("19002003", "19003007", "19004006"));
    // A word has two layers, and it counts as seen when one of them has something in it and is
    // fully opaque. Which of the two that is may differ after each change.
    const auto sees = [&](const char* word) {
        for (const char* layer : {"1", "2"}) {
            const auto* in = player.find("cont_titlename_" + std::string(word) + "_" + layer);
            if (in && !in->getNode()->children().empty() && in->getNode()->getAlpha() == 1) return true;
        }
        return false;
    };
    // The order matters, as each case starts from the title that the one before left. "second"
    // changes one word of the first title; "same" changes nothing, so its callback isn't called;
    // "alone" leaves just txt_c, without ribbons; and "all" has to bring the other words back from
    // there.
    const struct {
        const char* name;
        Value title;
        bool hasRibbons;
        int told;
    } cases[] = {
        {"second", titleOf("19002003", "19003002", "19004006"), true, 1},
        {"same", titleOf("19002003", "19003002", "19004006"), true, 0},
        {"first", titleOf("19002004", "19003002", "19004006"), true, 1},
        {"alone", titleOf("", "", "", "19001001"), false, 1},
        {"all", titleOf("19002003", "19003007", "19004008"), true, 1},
    };
    for (const auto& one : cases) {
        CAPTURE(one.name);
        int told = 0;
        place->title->titleNameChange(one.title, [&] { ++told; });
        player.film(std::string("words_") + one.name, 30, 0.15);
        player.shoot(std::string("words_") + one.name);
        CHECK(told == one.told);
        CHECK(sees("txt_a") == one.hasRibbons);
        CHECK(sees("txt_b") == one.hasRibbons);
        CHECK(sees("txt_c"));
        CHECK(sees("diamond_c3") == one.hasRibbons);
    }
    place->remove();
}

TEST_CASE("the room of widgets has a page for the game's") {
    Journey player;
    player.open("olderWidgets4");
    player.shoot("gamewidgets");
    // The places are given in the coordinates of the content, while touches need those of the
    // screen.
    for (const Point cell : {Point{95, 192}, Point{95, 382}, Point{655, 382}})
        player.tapAt(display().contentToScreen(cell));
    player.wait(0.5);
    player.shoot("gamewidgets_moving");
    player.wait(1);
    player.touch(SDL_FINGERDOWN, display().contentToScreen({480, 90}));
    player.touch(SDL_FINGERMOTION, display().contentToScreen({400, 90}));
    player.touch(SDL_FINGERUP, display().contentToScreen({400, 90}));
    player.wait(2);
    player.shoot("gamewidgets_moved");
    CHECK(leaveFor("main"));
    CHECK(player.awaits("btn_mainui_cue"));
}
