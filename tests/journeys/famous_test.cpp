/*
 * Plays the campaign's map by taps and checks it against two counts of lives: the server's record
 * and the phone's own model. A test sets both to agree on a state, or only the server's to make
 * the phone's out of date. The phone catches up when it asks the server, and time brings lives
 * back on its own.
 */
#include "game/rules/stages.h"
#include "game/session/net_famousnewzel.h"
#include "server/game/rewards.h"
#include "tests/journeys/journey.h"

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

    // Nine lives are set on both sides, so the purchase starts from the same number at the server
    // and on the phone.
    player.kept().part("famous").set("life", 9);
    net<Net_famousNewZel>().setLife(9);
    player.tap("btn_mainFamous_buyFamousLife");
    player.wait(1);
    player.shoot("famous_lives");
    player.tap("btn_frameIcon_confirm");
    player.wait(2);
    CHECK(net<Net_famousNewZel>().getBuyLifeTimes() == 1);
}

TEST_CASE("lives that have come back are seen on the map, and played before others are sold") {
    Journey player;
    player.program->app.setWallTime(player.program->app.wallTime());
    player.open("famousReady");
    player.wait(4);
    const Value kept = player.kept().part("famous");
    // Sets the server's lives and starts their recovery from now, then has the phone fetch them.
    // Without the new lastTime, time that had already passed would count towards the next life.
    const auto have = [&](int lives) {
        kept.set("life", lives);
        kept.set("lastTime", serverNow());
        net<Net_famousNewZel>().getLifeFromSevers(nullptr);
        player.wait(1);
    };
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    have(2);
    // After half a rest there are still 2 lives; after the other half and 10 s to spare there are
    // 3.
    player.wait(lifeRest / 2);
    CHECK(campaign.getLife() == 2);
    player.wait(lifeRest / 2 + 10);
    CHECK(campaign.getLife() == 3);

    have(0);
    // Changed at the server only: the phone still believes in 0, and the tap on start must lead to
    // the table all the same.
    kept.set("life", 1); // the phone hasn't heard of it
    player.tap("btn_readyStart_start");
    CHECK(player.awaits("cut_powerBar_cue", 20));
}

TEST_CASE("a stage opens for the life it has cost, also when other lives come in meanwhile") {
    Journey player;
    player.open("famousReady");
    player.wait(4);
    Net_famousNewZel& campaign = net<Net_famousNewZel>();
    const int before = campaign.getLife();
    player.tap("btn_readyStart_start");
    // Looks every 0.02 s, for at most 2 s, to catch the moment when the cost is taken and before
    // the stage has opened.
    for (int i = 0; i < 100 && campaign.getLife() == before; ++i) player.wait(0.02);
    // If the stage cost one life, the count is now back at its old value, so opening it must not
    // depend on the count being lower.
    campaign.addLife(1);
    CHECK(player.awaits("cut_powerBar_cue", 20));
}
