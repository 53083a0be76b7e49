// The way of a new player, whatever interrupts it.
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

#include <random>

namespace {
// Acts out the newcomer one action at a time: step() does at most one thing per call and nothing
// when the screen asks for nothing, so the tests alternate it with wait() to let the game react.
struct Newcomer : Journey {
    // Does the next thing that the screen asks for.
    void step() {
        // The first button of this list that is on the screen wins, so its order decides what is
        // tapped when several are visible. The guide below gets its turn only when none of them is
        // there.
        for (const char* button :
             {"btn_frameTreasure", "btn_luncherNotice_confirm", "btn_launcher_login_GUEST",
              "btn_luncher_startGame", "btn_createName_start", "btn_create_cue_confirm"})
            if (const auto* seen = find(button)) {
                // Only these buttons are counted; the taps at the guide's finger below are left
                // out of the number that the second test prints.
                taps += 1;
                return tapAt(middle(*seen));
            }
        // The tap goes to the origin of the finger's own node, turned into screen coordinates, so
        // it follows the finger wherever the guide puts it.
        if (sees("s9_guide_text_bg_1"))
            return tapAt(find("nod_guide_finger")->getNode()->localToScreen({0, 0}));
        if (!sees("s9_guide_text_bg_2")) return;
        const Point top = middle(*find("cut_powerBar_cue"));
        touch(SDL_FINGERDOWN, top);
        // The cue is pulled in five moves of 40, from top.y + 40 to top.y + 200, and let go where
        // the last one ended. This counts as one stroke.
        for (int i = 1; i <= 5; ++i) touch(SDL_FINGERMOTION, {top.x, top.y + 40 * i});
        touch(SDL_FINGERUP, {top.x, top.y + 200});
        strokes += 1;
    }
    // Both are needed: a name alone still leaves the guide to be played.
    bool hasBegun() const {
        return !userInfo().getNickname().empty() && userInfo().getIsGuideEnd("17098003");
    }

    int taps = 0, strokes = 0;
};
} // namespace

TEST_CASE("a newcomer whose game is killed again and again comes through, and is asked for nothing twice") {
    Newcomer player;
    // A fixed seed gives the same series of kill times in each run with the same library, so a
    // failure can be repeated.
    std::mt19937 chance(7);
    for (int kill = 0; kill < 20; ++kill) {
        const int seconds = std::uniform_int_distribution(1, 14)(chance);
        for (int i = 0; i < seconds; ++i) player.wait(1), player.step();
        const bool wasNamed = !userInfo().getNickname().empty();
        // The name is copied before start() replaces the game, and afterwards looked up among the
        // server's players.
        const std::string name = userInfo().getNickname();
        player.start();
        player.wait(1);
        if (wasNamed) CHECK(player.server->players.named("nickname", name));
    }
    // After the last kill the player has up to 60 undisturbed rounds of one second to finish what
    // is left.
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

TEST_CASE("the first evening, from the icon to the second match, by touches alone") {
    Newcomer player;
    // 400 rounds of 0.25 s give the guide at most 100 s of game time.
    for (int i = 0; i < 400 && !player.sees("btn_grandData"); ++i) {
        player.wait(0.25), player.step();
        // Counting from 1000 keeps the numbers at four digits, so the pictures sort in the order
        // in which they were taken.
        if (std::getenv("QUORVEL_FILM")) player.shoot("evening_" + std::to_string(1000 + i));
    }
    REQUIRE(player.sees("btn_grandData")); // the first match has begun by itself
    player.wait(10);
    player.shoot("evening_match");
    REQUIRE(player.playToTheEnd());
    player.wait(7);
    player.shoot("evening_result");
    CHECK(player.textOf("fnt_grandPlayer_lv") == "Lv." + std::to_string(userInfo().getLv()));
    player.tap("btn_resultBg_left");
    REQUIRE(player.awaits("btn_mainui_cue"));
    player.wait(15); // the lamps are lit, and the host says what is new
    player.shoot("evening_lobby");
    // The chips that the phone shows must be those that the server has kept, after a match has
    // changed them.
    CHECK(userInfo().getCurNumByType("chip") ==
          player.kept().info()["chip"].number());
    for (int i = 0; i < 20 && !player.sees("area_mainGrand"); ++i)
        player.tap("btn_mainui_ball_02"), player.wait(2);
    REQUIRE(player.awaits("area_mainGrand"));
    player.wait(1.5);
    const gameui::UIBase& cards = *player.find("area_mainGrand");
    const Box box = cards.getLocalRect();
    player.tapAt(
        cards.getNode()->localToScreen({(box.left + box.right) / 2, (box.top + box.bottom) / 2 + 175}));
    CHECK(player.awaits("btn_grandData", 30));
    player.wait(9);
    player.shoot("evening_second_match");
}

TEST_CASE("a first shot that the server can't book leads to the lobby") {
    Newcomer player;
    // The server answers the guide's end with an error, so the game has to find its own way on.
    player.server->scripted["guide.finishGuide"] = Value::of({{"err", 9999}});
    const double start = app().time();
    while (!player.sees("btn_mainui_cue") && app().time() < start + 90) player.wait(0.25), player.step();
    CHECK(player.sees("btn_mainui_cue"));
    // One stroke and no more: the failed booking must not make the newcomer play the guide's shot
    // again.
    CHECK(player.strokes == 1);
}
