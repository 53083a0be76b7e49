/*
 * Asks for an item, pictures, a text and a screen that aren't there, and checks that the lack is
 * reported instead of passing unnoticed.
 */
#include "game/frame/pictures.h"
#include "game/general/widgets.h"
#include "tests/journeys/journey.h"

TEST_CASE("what the package lacks shows a placeholder and a log line") {
    Journey player;
    player.arrive();
    player.complaints->announced = {"12601999", "ic_unheard", "UNHEARD_OF"};

    const Value& thing = GameConfig::readDataByID("12601999");
    // Widget, picture, frame and text look things up in their own ways, so the scene goes all four
    // ways at once.
    struct Tips : GameScene {
        explicit Tips(const Value& record) : GameScene("scene_loading") {
            make<Widget_itemTips>(rootNode(), Tip::of(record["basicData"]["tips"]))->setPosition(100, 300);
            showPicture(get("cont_loading_ball"), record["textureData"]["icon"]);
            showFrame(get("sbar_loading"), "res://ani/asset/general/spi/general_01.plist", "ic_unheard.png");
            get<gameui::Label>("txt_loading_tips").setText("${UNHEARD_OF}");
        }
    };
    const auto scene = std::make_shared<Tips>(thing);
    player.wait(0.5);
    // The announced list is also the list of claims: a missing thing that is passed over in
    // silence fails here.
    for (const std::string& missing : player.complaints->announced) CHECK(player.complaints->tell(missing));
    player.shoot("missing");
    scene->remove();
}

TEST_CASE("a screen whose file is missing says so, and isn't just dark") {
    Journey player;
    player.arrive();
    player.complaints->announced = {"scene_unheard", ": no such file"};
    struct Lost : GameScene {
        Lost() : GameScene("scene_unheard") {}
    };
    const auto scene = std::make_shared<Lost>();
    player.wait(0.1);
    CHECK(player.wasAsked("${SCREEN_MISSING}"));
    scene->remove();
}
