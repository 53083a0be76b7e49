#include "game/frame/pictures.h"
#include "game/general/widgets.h"
#include "journey.h"

TEST_CASE("what the package lacks shows a placeholder and a log line") {
    Journey player;
    player.arrive();
    player.complaints->announced = {"12601999", "ic_unheard", "UNHEARD_OF"};

    const Value& thing = GameConfig::readDataByID("12601999");
    struct Tips : GameScene {
        explicit Tips(const Value& record) : GameScene("scene_arrived") {
            make<Widget_itemTips>(rootNode(), Tip::of(record["basicData"]["tips"]))->setPosition(100, 300);
            showPicture(get("txt_arrived_level"), record["textureData"]["icon"]);
            showFrame(get("txt_arrived_chip"), "res://ani/asset/general/spi/general_01.plist",
                      "ic_unheard.png");
            get<gameui::Label>("txt_arrived_gem").setText("${UNHEARD_OF}");
        }
    };
    const auto scene = std::make_shared<Tips>(thing);
    player.wait(0.5);
    for (const std::string& missing : player.complaints->announced) CHECK(player.complaints->tell(missing));
    player.shoot("missing");
    scene->remove();
}
