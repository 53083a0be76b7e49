/*
 * Builds the strongroom's view: title bar, three stalls and the bar of keys. It decides nothing
 * itself: taps go out as events, and the logic calls showProgress() and box() with what the server
 * has told.
 */
#include "game/chestbox/scene_chestbox.h"

#include "engine/view/textkeys.h"
#include "game/chestbox/config_chestbox.h"
#include "game/cueshow/cue_wave.h"
#include "game/frame/action.h"
#include "game/general/message_dialogs.h"

#include <algorithm>

using gameui::Label;

namespace {
constexpr const char* places[] = {"cont_chestBox_unit_chestBox_Copper", "cont_chestBox_unit_chestBox_Silver",
                                  "cont_chestBox_unit_chestBox_Gold"};
}

// The label's text is the format for the keys still missing, so it is read here, before the body
// overwrites it.
Scene_chestBox::Scene_chestBox(int weekday)
    : GameScene("scene_chestBox"), titleLogic_(make<Logic_generalTitle>(symbols())),
      progressFormat_(get<Label>("txt_chestBox_state_desc__shot").getText()) {
    titleLogic_->setLeftBtnType("back");
    on(titleLogic_->evBack, [this] { evBackToMain(); });
    listen({{"btn_chestBox_button_info_evTapped", [this] { evBonus(); }},
            {"btn_chestBox_rule_evTapped", [] { openDialog<Dialog_rule>(Config_chestBox::getRuleInfo()); }}});
    make<CueWave>(get("cont_chestBox_ani"), 1);
    for (int chest = 1; chest <= chest::count; ++chest)
        boxList_[static_cast<size_t>(chest) - 1] =
            make<Widget_chestBox>(get(places[chest - 1]), chest, weekday);
    // This puts out all the keys but also writes the label, which is why the label is emptied
    // after it.
    showProgress(0);
    get<Label>("txt_chestBox_state_desc__shot").setText(""); // until the server has told it
    make<GameAction>("layer_cueEdge", symbols())->playAction("cue_Edge_in");
}

void Scene_chestBox::showProgress(int keys) {
    for (int key = 1; key <= chest::keysForBonus; ++key)
        get("spi_chestBox_stataBar_shot_" + std::to_string(key)).setVisible(key <= keys);
    // If ten are needed, 3 keys leave 7 to go; a surplus shows 0, not a negative number.
    get<Label>("txt_chestBox_state_desc__shot")
        .setText(format(progressFormat_, {std::max(0, chest::keysForBonus - keys)}));
}
