#include "game/session/net_famousnewzel.h"
#include "journey.h"

TEST_CASE("the campaign's map leads through its open scenes, and sells lives") {
    Journey player;
    player.open("famousReady");
    player.wait(4);
    player.shoot("famous_scene");
    CHECK(net<Net_famousNewZel>().getCurCity() == 3);
    player.tap("btn_citySelect_right"); // the fourth is closed
    CHECK(player.awaits("txt_pushTips_content"));
    player.tap("btn_citySelect_left");
    player.wait(2);
    player.shoot("famous_beaten");
    CHECK(net<Net_famousNewZel>().getCurCity() == 2);

    net<Net_famousNewZel>().setLife(9);
    player.tap("btn_mainFamous_buyFamousLife");
    player.wait(1);
    player.shoot("famous_lives");
    player.tap("btn_frameIcon_confirm");
    player.wait(2);
    CHECK(net<Net_famousNewZel>().getBuyLifeTimes() == 1);
}

TEST_CASE("a stage opens for the life it has cost, also when other lives come in meanwhile") {
    Journey player;
    player.open("famousReady");
    player.wait(4);
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    const int before = campaign.getLife();
    player.tap("btn_readyStart_start");
    for (int i = 0; i < 100 && campaign.getLife() == before; ++i) player.wait(0.02);
    campaign.addLife(1);
    CHECK(player.awaits("cut_powerBar_cue", 20));
}
