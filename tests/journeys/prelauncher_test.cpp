/*
 * Walks through what a player meets before the lobby: files brought up to date, logos, the choice
 * of a server and the launcher's back key. Each case makes its own Journey, lets time pass with
 * wait and then checks the screen, the phone's questions or the count of done calls. The order of
 * steps matters in the update case, because the web server's files and the free space must be
 * changed before the answer that makes the prelauncher try again.
 */
#include "engine/io/files.h"
#include "engine/view/hooks.h"
#include "game/launcher/prelauncher.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/web_server.h"

TEST_CASE("the launcher's files are brought up to date before it begins, or the player is asked") {
    Journey player;
    player.game = nullptr;
    const Strings strings;
    config().NO_UPDATE = false;
    WebServer server("updates");
    int done = 0;
    Prelauncher prelauncher({.updateUrl = "http://updates/base", .logos = {}}, [&] { ++done; });
    player.wait(1);
    player.shoot("prelauncher");
    CHECK(done == 0);
    REQUIRE(player.phone.asked.size() == 1);
    CHECK(player.wasAsked("${UPDATE_RECONNECT}"));

    // The 12 in pool.rev is also the ending of the index and of each file asked for. The second
    // number of an index row fits the length of the body: 3 for "new", 2 for "{}".
    server.files = {{"/base/pool.rev", "12"},
                    {"/base/pool.idx.12",
                     "12 3 launcher/new.txt\n12 3 data/other.txt\n12 2 launcher/addresses.scr\n"
                     "12 2 launcher/ServerList.scr\n0 -1 *end*\n"},
                    {"/base/launcher/new.txt.12", "new"},
                    {"/base/launcher/addresses.scr.12", "{}"},
                    {"/base/launcher/ServerList.scr.12", "{}"}};
    CHECK(viewHooks().filter("res://launcher/new.txt").uri == "res://launcher/new.txt");
    files::setSpace(0);
    // The old question is answered once the server has files, so this second try gets as far as
    // the missing room.
    player.phone.asked[0].answered(0);
    player.wait(2);
    REQUIRE(player.wasAsked("${UPDATE_NO_ROOM}"));
    player.shootQuestion("prelauncher_no_room");
    files::setSpace(-1);
    // Questions stay in the list after their answer, so the newest one is at the back.
    player.phone.asked.back().answered(0);
    player.wait(2);
    CHECK(done == 1);
    CHECK(config().revision == 12);
    // What the game itself needs isn't fetched yet, nor whom the phone trusts. The new file is seen.
    for (const char* later : {"other", "addresses", "ServerList"})
        CHECK(server.asked.find(later) == std::string::npos);
    CHECK(viewHooks().filter("res://launcher/new.txt").uri == "data://cache/launcher/new.txt");
    CHECK(display().getStages().empty());
    config().NO_UPDATE = true;
}

TEST_CASE("logos are shown one after the other") {
    Journey player;
    player.game = nullptr;
    int done = 0;
    Prelauncher prelauncher({.updateUrl = "", .logos = {"prelauncher_1.png", "prelauncher_2.png"}},
                            [&] { ++done; });
    player.wait(0.5);
    player.shoot("logo");
    player.wait(5);
    CHECK(done == 0);
    // Two logos are still running after 5.5 seconds and over by 6.5.
    player.wait(1);
    CHECK(done == 1);
    CHECK(display().getStages().empty());
}

TEST_CASE("who builds the game chooses the server, but never the players' own") {
    Journey player;
    // The old game has to be gone first: a plain assignment would build the new one while the old
    // one still lives.
    player.game = nullptr;
    player.game = std::make_unique<Game>(Game::chooses);
    player.wait(0.5);
    player.shoot("servers");
    const auto tap = [&](int tile) {
        // Tiles lie 62 apart, so tile 1 is tapped at a height of 120 and tile 2 at 182.
        player.tapAt(
            display().contentToScreen({display().getContentSize().width / 2 - 110, 58.0 + 62 * tile}));
        player.wait(1);
        return player.sees("cont_launcher_act_launcherFX");
    };
    CHECK(!tap(1));
    CHECK(tap(2));
    CHECK(player.awaits("btn_luncherNotice_confirm"));
}

TEST_CASE("the back key closes what is open, then asks once whether to quit") {
    Journey player;
    const auto press = [&](Uint32 type) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = SDLK_AC_BACK;
        SDL_PushEvent(&event);
        player.program->host.step(Journey::aFrame());
        player.wait(0.1);
    };
    REQUIRE(player.awaits("btn_luncherNotice_confirm"));
    player.wait(1);
    // A release without a press before it, and then a press alone, must both leave the notice
    // open.
    press(SDL_KEYUP);
    press(SDL_KEYDOWN);
    player.wait(1);
    CHECK(player.sees("btn_luncherNotice_confirm"));
    press(SDL_KEYUP);
    player.wait(1);
    CHECK(!player.sees("btn_luncherNotice_confirm"));
    CHECK(player.phone.asked.empty());
    for (int i = 0; i < 2; ++i) press(SDL_KEYDOWN), press(SDL_KEYUP);
    REQUIRE(player.phone.asked.size() == 1);
    player.phone.asked[0].answered(1);
    CHECK(player.phone.quits == 0);
    player.phone.asked[0].answered(0);
    CHECK(player.phone.quits == 1);
}
