/*
 * Opens the general message boxes straight from their configuration records, without the screens
 * that normally ask for them. Each test hands a box its texts, lets some time pass because boxes
 * open and close over several frames, then ends it by a tap, by waiting or by code. What a box
 * reports through evClose is gathered in a number or a string, so that a missing, doubled or
 * misplaced answer shows in the final comparison. Pictures are taken of the boxes on the way.
 */
#include "game/frame/game_net.h"
#include "game/general/message_dialogs.h"
#include "tests/journeys/journey.h"

TEST_CASE("boxes say what their records hold, and answer once") {
    Journey player;
    player.wait(1);
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301022"));
    // The name itself holds a text key and a format place, which must do no harm when it is put
    // into the question.
    question->withFriendName("|cff${NONE}%s");
    int answers = 0;
    // A confirmation adds 10 and a refusal 1, so the 10 expected below means exactly one
    // confirmation; a second answer of either kind would make it 20 or 11.
    question->evClose.add([&](bool confirmed) { answers += confirmed ? 10 : 1; });
    player.wait(1);
    player.shoot("box_question");
    player.tap("btn_frameIcon_confirm");
    player.wait(1);
    CHECK(answers == 10);
    CHECK(question->isRemoved());

    openDialog<Dialog_pushTips>(Config_dialog::getPushTipsData("102031"));
    player.wait(1);
    player.shoot("box_tip");
    // Nobody touches the tip: it has to go by itself within these seconds.
    player.wait(4);
    CHECK(!player.sees("txt_pushTips_content"));

    // One refusal takes the place of the other.
    showServerErrors();
    showServerError(1007);
    player.wait(1);
    showServerError(1001);
    player.wait(1);
    player.shoot("box_refused");
    CHECK(player.textOf("txt_pushTips_content") ==
          format(Config_dialog::getErrTipsData("1001")[1].text(), {}));
    player.tap("btn_pushTips");
    player.wait(1);
    CHECK(!player.sees("txt_pushTips_content"));

    const auto notice = openDialog<Dialog_singleFrame>(Config_dialog::getSingleDialogData("401001"), true);
    notice->withEnemyName("Otto");
    player.wait(1);
    player.shoot("box_notice");
    notice->remove();

    const auto input = openDialog<Dialog_frameInput>(Config_dialog::getInputDialogData("302002"));
    player.wait(1);
    input->showErrorTips();
    player.shoot("box_input");
    input->remove();

    // Closed before it was open.
    struct Hasty : Dialog_frameIcon {
        using Dialog_frameIcon::Dialog_frameIcon;
        // Counts how often the box reports that it is fully open. Hidden a tenth of a second after
        // it was asked for, it must be removed without ever having said so.
        void onShown() override { ++shown; }
        int shown = 0;
    };
    const auto hasty = openDialog<Hasty>(Config_dialog::getFrameDialogData("301007"));
    player.watch(0.1);
    hasty->dialogHide();
    player.wait(1);
    CHECK(hasty->isRemoved());
    CHECK(hasty->shown == 0);

    // Removed while it opens, and still held.
    const auto cut = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301007"));
    dialogManager().clearDialogs();

    openDialog<Dialog_rule>("${LAUNCHER_AGREEMENT_TEXT}");
    player.wait(1);
    player.shoot("box_rule");
    player.tap("btn_pop_main_close");
    player.wait(1);
    CHECK(!player.sees("txt_mainFrame_rule"));
}

TEST_CASE("the price of a question follows the purchases before it") {
    Journey player;
    const Value prices =
        Value::list({Value::list({"gem", 10}), Value::list({"gem", 20}), Value::list({"chip", 900})});
    // The places in the description are filled with the amount, the currency's name and the number
    // of purchases before.
    const Value record =
        Value::of({{"basicData",
                    Value::of({{"desc", "%d %s, %d before"}, {"price", prices}, {"vipDesc", "%d free"}})}});
    const auto box = openDialog<Dialog_frameIcon>(record);
    const auto text = [&] { return player.textOf("txt_frameIcon_content"); };
    // Takes the currency's name from the configuration, so the expectation holds in whatever
    // language the texts are.
    const auto price = [](int amount, const char* currency, int times) {
        return format("%d " + Config_dialog::getContentIdx(currency) + ", %d before", {amount, times});
    };
    box->widthTimes(0);
    CHECK(text() == price(10, "gem", 0));
    // Without a number the count goes up by one, here from 0 to 1, which leads to the second
    // price.
    box->widthTimes();
    CHECK(text() == price(20, "gem", 1));
    // Past the end of the list the last price stays: after nine purchases it is still the third,
    // 900 chips, while the text says 9.
    box->widthTimes(9);
    CHECK(text() == price(900, "chip", 9));
    // A city picks the price with its own number, counted from 1: city 2 costs 20 gems. Two
    // purchases would have led to the third price instead.
    box->withCity(2);
    CHECK(text() == price(20, "gem", 2));
    CHECK(!box->isShopFreeTimes());
    // No free times leave the price as it was; with three of them the other description replaces
    // it.
    box->withVipFreeTimes(0);
    CHECK(text() == price(20, "gem", 2));
    box->withVipFreeTimes(3);
    CHECK(text() == "3 free");
}

TEST_CASE("a gift is counted down to, then collected") {
    Journey player;
    player.program->app.setWallTime(1798027200); // from now on it goes with the frames
    player.tap("btn_luncherNotice_confirm");
    player.wait(1);
    const auto title = [](const char* id) {
        return Config_dialog::getSingleDialogData(id)["basicData"]["tips"][1].text();
    };
    const auto box = openDialog<Dialog_singleFrame>(Config_dialog::getSingleDialogData("401006"), true);
    std::string answers;
    // For this box true means cancelled, the reverse of Dialog_frameIcon, where true means
    // confirmed.
    box->evClose.add([&](bool cancelled) { answers += cancelled ? "later" : "collected"; });
    box->countDown(3);
    player.wait(1.5);
    // Half of the three seconds have gone, and the 1.5 that are left are shown as 2.
    CHECK(player.textOf("txt_singleFrame_title") == format(title("401006"), {2}));
    CHECK(player.sees("btn_singleFrame_exit"));
    player.wait(2);
    // After 3.5 seconds the count is over, and the box has taken the title of another record,
    // 401007.
    CHECK(player.textOf("txt_singleFrame_title") == format(title("401007"), {}));
    player.tap("btn_singleFrame_confirm");
    player.wait(1);
    CHECK(answers == "collected");
}

TEST_CASE("a number is typed at once, looked at, and taken or not") {
    Journey player;
    player.tap("btn_luncherNotice_confirm");
    player.wait(1);
    const auto box = openDialog<Dialog_frameInput>(Config_dialog::getInputDialogData("302002"), true);
    std::string answers;
    // This box reports each confirmation and stays open; whoever listens decides. Here 305 hides
    // it, and any other confirmed text brings up the error line.
    box->evClose.add([&](bool confirmed, const std::string& text) {
        answers += confirmed ? "[" + text + "]" : "cancelled";
        if (text == "305")
            box->dialogHide();
        else if (confirmed)
            box->showErrorTips();
    });
    player.wait(1);
    // Written without a tap on the field first, so the field must take the keys as soon as the box
    // is open.
    player.write("x");
    player.tap("btn_frameInput_yes");
    CHECK(player.sees("txt_frameInput_3"));
    player.type("cont_frameInput_enter", "305");
    player.wait(0.1);
    CHECK(!player.sees("txt_frameInput_3")); // it was the last one that was wrong
    player.tap("btn_frameInput_yes");
    player.wait(1);
    // Hiding the box from within its own report must not add another one, such as a cancellation.
    CHECK(answers == "[x][305]");
    CHECK(box->isRemoved());

    const auto other = openDialog<Dialog_frameInput>(Config_dialog::getInputDialogData("302002"), true);
    player.wait(1);
    player.tapAt({20, 300});
    player.wait(1);
    CHECK(other->isRemoved());
}
