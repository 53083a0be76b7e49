// Screens and dialogs that are entered by their keys.
#include "game/frame/by_key.h"
#include "game/frame/director.h"
#include "game/general/config_dialog.h"
#include "tests/journeys/journey.h"

TEST_CASE("a key that nothing has ends in a tip, and the old screen is still there") {
    Journey player;
    player.arrive();
    // Tries one way of entering and expects the tip at once, with the lobby still behind it. It
    // then waits until the tip has gone, so the next attempt can't be passed by the old one.
    const auto sayNothingThere = [&](auto enter) {
        enter();
        CHECK(player.textOf("txt_pushTips_content") ==
              format(Config_dialog::getPushTipsData("102001").text, {}));
        CHECK(player.sees("btn_mainui_cue"));
        player.wait(4);
        CHECK(!player.sees("txt_pushTips_content"));
    };
    sayNothingThere([] { CHECK(!leaveFor("nowhere")); });
    sayNothingThere([] { CHECK(!leaveThroughLoading("nowhere", {1})); });
    sayNothingThere([] { CHECK(!GDirector().moudle("nowhere")); });
    int told = 0;
    // Whoever opens a dialog waits for its end, so that end has to be told even when the dialog
    // never came up.
    sayNothingThere([&] { openDialog("Dialog_nowhere", {}, [&] { ++told; }); });
    CHECK(told == 1);
    // Closing a key that was never opened has to pass without harm.
    closeDialog("Dialog_nowhere");
}

TEST_CASE("each start mode leads to its screen, with the player's data") {
    // Each mode is known by a widget of the screen it should lead to. All of them run in one
    // Journey, so each start also has to clear away the screen before it.
    const struct {
        const char *mode, *widget;
    } cases[] = {
        {"normal", "btn_mainui_cue"},
        {"debugMain", "btn_mainui_cue"},
        {"debugClub", "btn_readyStart_start"},
        {"debugMaster", "cut_powerBar_cue"},
        {"debugFamous", "btn_famous_normal"},
        {"debugGrandReady", "btn_mainGrand_start"},
        {"debugTest", "btn_mainFamous_treasure"},
        {"debugCue", "slide_cueList"},
    };
    Journey player;
    for (const auto& one : cases) {
        CAPTURE(one.mode);
        player.open(one.mode);
        CHECK_MESSAGE(player.awaits(one.widget), player.names());
        player.shoot(std::string("start_") + one.mode);
        player.checkPurse();
    }
}

TEST_CASE("whoever opens a dialog is told once that it has gone, whatever ends it") {
    Journey player;
    player.arrive();
    std::string told; // y: closed, n: cut
    const DialogEnd tell = [&](const Value& answer) { told += answer.truth() ? 'y' : 'n'; };
    const auto open = [&] { openDialog("Dialog_pushTips", {"102031"}, tell); };

    open();
    player.wait(5);
    CHECK(told == "y");
    open();
    player.wait(1);
    closeDialog("Dialog_pushTips");
    player.wait(1);
    CHECK(told == "yy");
    // The tip is cut off a tenth of a second after opening, when the screen changes. Its end comes
    // as n, and only after leaveFor has returned.
    open();
    player.wait(0.1);
    CHECK(leaveFor("main"));
    CHECK(told == "yy"); // not in the middle of it
    player.wait(0.1);
    CHECK(told == "yyn");

    // Whoever then opens the next one finds it on the new screen.
    openDialog("Dialog_pushTips", {"102031"}, [&] { open(); });
    // The first tip goes with the old screen, and its end opens the second. That one lives on the
    // new screen until its time is up, which adds the y at the end of yyny.
    leaveFor("main");
    player.wait(1);
    CHECK(player.sees("txt_pushTips_content"));
    player.wait(5);
    CHECK(told == "yyny");
    // No dialog, however it ended, may leave the touches locked.
    CHECK(!ui::touches().isLocked());
}
