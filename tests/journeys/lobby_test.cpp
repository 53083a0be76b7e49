// The lobby: what a player sees most.
#include "game/general/config_dialog.h"
#include "game/session/user_info.h"
#include "journey.h"

TEST_CASE("an evening in the lobby: the modes, their doors, and what isn't open yet") {
    Journey player;
    player.server->settings.grown = true;
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(1.5);
    player.shoot("lobby");

    player.tap("btn_mainui_ball_01");
    REQUIRE(player.awaits("btn_skipHInt_02"));
    player.wait(1);
    player.shoot("lobby_campaign");
    player.tapAt({30, 30}); // beside the two ways
    player.wait(1);
    CHECK(!player.sees("btn_skipHInt_02"));

    player.tap("btn_mainui_ball_04");
    CHECK(player.textOf("txt_pushTips_content") == format(Config_dialog::getPushTipsData("102031").text, {}));
}
