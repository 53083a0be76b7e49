#include "game/frame/game_net.h"
#include "game/general/message_dialogs.h"
#include "journey.h"

TEST_CASE("boxes say what their records hold, and answer once") {
    Journey player;
    player.wait(1);
    const auto question = openDialog<Dialog_frameIcon>(Config_dialog::getFrameDialogData("301022"));
    question->withFriendName("|cff${NONE}%s");
    int answers = 0;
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
    player.wait(4);
    CHECK(!player.sees("txt_pushTips_content"));

    showServerErrors();
    showServerError(1007);
    player.wait(1);
    player.shoot("box_refused");
    CHECK(player.sees("txt_pushTips_content"));
    player.wait(4);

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
        void onShown() override { ++shown; }
        int shown = 0;
    };
    const auto hasty = openDialog<Hasty>(Config_dialog::getFrameDialogData("301007"));
    player.wait(0.1);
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
