// The cue cabinet: which cue to play with, and how one grows.
#include "engine/core/number.h"
#include "game/session/net_newcue.h"
#include "game/session/user_info.h"
#include "tests/journeys/journey.h"

namespace {
// The tests hold a cue's upgrade button and compare what the player sees with what the server
// keeps. Cabinet opens the cue list, taps a cue on the shelf and writes level, experience, pieces
// and chips into one string, so a single comparison covers gain and price together. The string is
// read before the press, then after it, and in the first test once more after a reload from the
// server.
struct Cabinet : Journey {
    const CuePtr second =
        (open("cueList"), awaits("btn_cueList_game_equip"), net<Net_newCue>().getCueByID("10401001"));

    // The cue at that place of the list, in the light.
    void choose(int place) {
        wait(1);
        const gameui::UIBase& shelf = *find("cont_cueList_slt_cueBox");
        // Places count from 1 and lie 150 apart: place 1 is tapped at x = 70, place 2 at x = 220.
        tapAt(shelf.getNode()->localToScreen({150.0 * place - 80, 200}));
        wait(1);
    }
    void press(const char* button, double seconds) {
        const Point at = middle(*find(button));
        touch(SDL_FINGERDOWN, at);
        wait(seconds);
        touch(SDL_FINGERUP, at);
    }
    std::string state() const {
        return std::to_string(second->lv) + " " + std::to_string(second->exp) + " " +
               written(userInfo().get("piece")) + " " + written(userInfo().get("chip"));
    }
    // The same as the server has it.
    std::string truth() {
        net<Net_newCue>().updateMyCues(nullptr);
        userInfo().getInfo([](const Value&, const Value&) {});
        // Both requests are answered later, so reading at once would give the old numbers.
        wait(0.5);
        return state();
    }
};
} // namespace

TEST_CASE("a cue grows as long as the button is held, and by as much as is paid for it") {
    Cabinet player;
    player.choose(2);
    const std::string before = player.state();
    player.touch(SDL_FINGERDOWN, Journey::middle(*player.find("btn_cueDescBtn_LevelUp")));
    player.wait(1.5);
    player.shoot("cue_level_up");
    // Read while the finger is still down: growth has to show during the press, not only after it.
    const std::string held = player.state();
    CHECK(held != before);

    SUBCASE("until it is let go") {
        // The finger goes up in the corner, away from the button, and that has to end the growth
        // too.
        player.touch(SDL_FINGERUP, {0, 0});
        player.wait(0.5);
    }
    SUBCASE("until another screen comes") {
        leaveFor("main");
        player.wait(1);
    }
    SUBCASE("through a drop of the line") {
        player.network->cut();
        player.touch(SDL_FINGERUP, {0, 0});
        player.wait(5);
    }
    const std::string shown = player.state();
    CHECK(shown != before);
    CHECK(player.truth() == shown);
}

TEST_CASE("what the server refuses is taken back") {
    Cabinet player;
    player.choose(2);
    const std::string before = player.state();
    player.server->scripted["cue.cueLevelUp"] = Value::of({{"err", 21003}});
    player.press("btn_cueDescBtn_LevelUp", 1.5);
    player.wait(1);
    // Nothing is reloaded here, so the client itself must have undone what it showed in advance.
    CHECK(player.state() == before);
    CHECK(player.textOf("fnt_cueList_piece_num") == "4,200");
}
