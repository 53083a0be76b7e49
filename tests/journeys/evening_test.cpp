// The way of a new player, whatever interrupts it.
#include "game/session/user_info.h"
#include "journey.h"

#include <random>

namespace {
struct Newcomer : Journey {
    // Does the next thing that the screen asks for.
    void step() {
        for (const char* button :
             {"btn_frameTreasure", "btn_luncherNotice_confirm", "btn_launcher_login_GUEST",
              "btn_luncher_startGame", "btn_createName_start", "btn_create_cue_confirm"})
            if (const auto* seen = find(button)) {
                taps += 1;
                return tapAt(middle(*seen));
            }
        if (sees("s9_guide_text_bg_1"))
            return tapAt(find("nod_guide_finger")->getNode()->localToScreen({0, 0}));
        if (!sees("s9_guide_text_bg_2")) return;
        const Point top = middle(*find("cut_powerBar_cue"));
        touch(SDL_FINGERDOWN, top);
        for (int i = 1; i <= 5; ++i) touch(SDL_FINGERMOTION, {top.x, top.y + 40 * i});
        touch(SDL_FINGERUP, {top.x, top.y + 200});
        strokes += 1;
    }
    bool hasBegun() const {
        return !userInfo().getNickname().empty() && userInfo().getIsGuideEnd("17098003");
    }

    int taps = 0, strokes = 0;
};
} // namespace

TEST_CASE("a newcomer whose game is killed again and again comes through, and is asked for nothing twice") {
    Newcomer player;
    std::mt19937 chance(7);
    for (int kill = 0; kill < 20; ++kill) {
        const int seconds = std::uniform_int_distribution(1, 14)(chance);
        for (int i = 0; i < seconds; ++i) player.wait(1), player.step();
        const bool wasNamed = !userInfo().getNickname().empty();
        const std::string name = userInfo().getNickname();
        player.start();
        player.wait(1);
        if (wasNamed) CHECK(player.server->players.named("nickname", name));
    }
    for (int i = 0; i < 60 && !player.hasBegun(); ++i) player.wait(1), player.step();
    CHECK(player.hasBegun());
}

TEST_CASE("from the icon to the first shot") {
    Newcomer player;
    const double start = app().time();
    while (player.strokes == 0 && app().time() < start + 60) player.wait(0.25), player.step();
    MESSAGE(player.taps << " taps and " << app().time() - start << " s before the first shot");
    CHECK(app().time() - start < 15);
    while (!player.hasBegun() && app().time() < start + 60) player.wait(0.25), player.step();
    CHECK(player.hasBegun());
}

TEST_CASE("a first shot that the server can't book leads to the lobby") {
    Newcomer player;
    player.server->scripted["guide.finishGuide"] = Value::of({{"err", 9999}});
    const double start = app().time();
    while (!player.sees("btn_mainui_cue") && app().time() < start + 90) player.wait(0.25), player.step();
    CHECK(player.sees("btn_mainui_cue"));
    CHECK(player.strokes == 1);
}
