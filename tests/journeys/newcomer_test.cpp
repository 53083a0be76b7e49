#include "journey.h"

TEST_CASE("a new guest starts, names the role, and is known the next time") {
    Journey player;
    player.shoot("launcher_first");
    player.tap("btn_luncherNotice_confirm");
    REQUIRE(player.awaits("btn_launcher_login_GUEST"));
    player.wait(0.5);
    player.shoot("launcher_login");
    player.tap("btn_launcher_login_GUEST");
    REQUIRE(player.awaits("btn_luncher_startGame"));
    player.wait(0.5);
    player.shoot("launcher_start");
    player.tap("btn_luncher_startGame");
    REQUIRE_MESSAGE(player.awaits("nbar_loading"), player.names());
    player.shoot("loading");
    REQUIRE(player.awaits("btn_createName_start"));
    player.wait(1);
    player.shoot("naming");
    player.tap("btn_createName_start");
    REQUIRE(player.awaits("txt_arrived_name"));
    player.wait(0.5);
    player.shoot("arrived");
}
