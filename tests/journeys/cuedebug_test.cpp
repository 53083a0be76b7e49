// The tuning of a cue.
#include "game/frame/by_key.h"
#include "game/rules/guides.h"
#include "game/session/net_newcue.h"
#include "tests/journeys/journey.h"

namespace {
// Opens the tuning of one cue and taps three points onto its power without saving. The tests
// differ in how they leave the screen.
struct Tuning : Journey {
    // The comma opens the screen first and then looks up the cue. `before` reads through `cue` and
    // so has to be declared after it.
    const CuePtr cue = (open("cueDebug", {"10401001"}), net<Net_newCue>().getCueByID("10401001"));
    const double before = cue->tecPortion[CueProperty::nPow];

    Tuning() {
        wait(1);
        for (int i = 0; i < 3; ++i) tap("btn_cueDebug_Slide_add");
        CHECK(cue->tecPortion[CueProperty::nPow] == before); // the player only tries
    }
    // What the server has.
    double power() {
        net<Net_newCue>().updateMyCues(nullptr);
        wait(0.5);
        return cue->tecPortion[CueProperty::nPow];
    }
};
} // namespace

TEST_CASE("each tap moves one point, which plays once it is saved") {
    Tuning player;
    player.tap("btn_titleGeneral_back");
    player.tap("btn_frameIcon_confirm");
    CHECK(player.awaits("btn_cueSystem_equip_change"));
    // Checked twice: first what the game holds after saving, then what the server gives back. With
    // 0 before, both are 3.
    CHECK(player.cue->tecPortion[CueProperty::nPow] == player.before + 3);
    CHECK(player.power() == player.before + 3);
}

TEST_CASE("what wasn't saved never plays") {
    // Each subcase runs the test from the top, with a new player and three fresh taps.
    Tuning player;
    SUBCASE("refused by the player") {
        player.tap("btn_titleGeneral_back");
        player.tap("btn_frameIcon_exit");
    }
    SUBCASE("refused by the server") {
        player.server->scripted["cue.tecPortion"] = Value::of({{"err", 21003}});
        player.tap("btn_titleGeneral_back");
        player.tap("btn_frameIcon_confirm");
        // After the refusal the player is still at the tuning and hasn't lost the way back to it.
        CHECK(player.awaits("btn_cueDebug_Slide_add"));
    }
    SUBCASE("cut by another screen") {
        // Leaves without the back button, so the question whether to save is never answered.
        leaveFor("main");
    }
    player.wait(2);
    CHECK(player.cue->tecPortion[CueProperty::nPow] == player.before);
    CHECK(player.power() == player.before);
}

TEST_CASE("power, aim and spin can be tried") {
    Journey player;
    player.open("cueDebug", {"10401001"});
    player.wait(1);
    // Puts the finger down and moves it in eight equal steps, the last one exactly on `to`. It
    // doesn't lift the finger, so the pose can be looked at while held; the caller has to send the
    // `SDL_FINGERUP`.
    const auto drag = [&](Point from, Point to) {
        player.touch(SDL_FINGERDOWN, from);
        for (int i = 1; i <= 8; ++i)
            player.touch(SDL_FINGERMOTION,
                         {from.x + (to.x - from.x) * i / 8, from.y + (to.y - from.y) * i / 8});
    };
    const double rest = player.find("cont_cueDebugPower_cue_spi")->getPosition().x;
    const Point ball = Journey::middle(*player.find("area_cueDebugPower_slide"), 0.3);
    drag(ball, {ball.x - 200, ball.y});
    player.shoot("tune_power");
    // The finger went 200 to the left, and the cue has to follow by more than 150.
    CHECK(player.find("cont_cueDebugPower_cue_spi")->getPosition().x < rest - 150);
    player.touch(SDL_FINGERUP, ball);
    // Read without a frame in between: letting go puts the cue back at once, not by a movement.
    CHECK(player.find("cont_cueDebugPower_cue_spi")->getPosition().x == rest);

    player.tap("ckb_cueDebug_tag_sight");
    player.wait(1);
    const Point side = Journey::middle(*player.find("area_cueDebugSight_slider"), 0.3);
    drag({side.x, side.y - 90}, {side.x, side.y + 90});
    player.shoot("tune_aim");
    const double turned = player.find("cont_cueDebugSight_cue_slide")->getNode()->getRotation();
    // The drag has to turn the cue visibly, yet not beyond its limit.
    CHECK((turned > 0.05 && turned <= 0.323));
    player.touch(SDL_FINGERUP, side);

    player.tap("ckb_cueDebug_tag_rotation");
    player.wait(1);
    const Point middle = Journey::middle(*player.find("area_cueDebugSpin_slider"));
    drag(middle, {middle.x + 100, middle.y - 40});
    player.wait(0.1);
    player.shoot("tune_spin");
    player.touch(SDL_FINGERUP, middle);
}

TEST_CASE("the host goes out at the edge when the player turns away from what she explains") {
    Journey player;
    player.arrive();
    // With these two marked as known, the host has nothing to say until the aim is opened.
    for (const char* known : {guides::tuneCue, guides::tunePower}) userInfo().setFinishGuides(known);
    leaveFor("cueDebug", {userInfo().getCurCue()});
    player.tap("ckb_cueDebug_tag_sight");
    player.wait(1);
    player.tapAt(Journey::middle(*player.find("ckb_cueDebug_tag_power")));
    // She is still seen after a tenth of a second and gone a second later, so she leaves by a
    // movement and doesn't just vanish.
    player.watch(0.1);
    CHECK(player.sees("cont_npcGuide_talk"));
    player.wait(1);
    CHECK(!player.sees("cont_npcGuide_talk"));
}
