/*
 * Opens a hint with up to two ways to go and keeps the player's choice as the dialog's answer. The
 * answer starts as 0 and changes only when a way is tapped, just before the dialog hides. One
 * hint, known by its id, also plays the opening of a gate once it is shown.
 */
#include "game/general/skip_hint.h"

#include "framework/gameui/widgets.h"
#include "game/frame/action.h"
#include "game/frame/pictures.h"
#include "game/general/config_dialog.h"
#include "game/general/widgets.h"

namespace {
constexpr const char* masterOpened = "17301001"; // its first way was shut until now
}

Dialog_skipHint::Dialog_skipHint(const Args& args)
    : GameDialog("pop_skipHint", {"act_skipHint_in", "act_skipHint_out", "act_skipHint_stay"}),
      opensGate_(args[0] == Value(masterOpened)) {
    const Value& hint = Config_dialog::getSkipHintData(args[0].text());
    showPicture(get("cont_skipHint_person"), hint["textureData"]["npc"]);
    fillTip(symbols(), "s9_skipHint_talk_bg", "txt_skipHint_talk_bg", Tip::of(hint["basicData"]["tips"]), 26);
    const Value& ways = hint["textureData"]["iconBg"];
    // A record may hold fewer than two pictures; a way without one gets neither picture nor
    // listener here.
    for (int way = 1; way <= std::min(2, ways["sprite"].size()); ++way) {
        const std::string number = "0" + std::to_string(way);
        showPicture(get("cont_skipHint_icon_" + number), ways, way);
        listen({{"btn_skipHInt_" + number + "_evTapped", [this, way] { choose(way); }}});
    }
    // Stands for staying, so a tap beside the ways needs only to hide the dialog.
    setAnswer(0);
    if (!args[1].truth()) listen({{"btn_skipHint_evTapped", [this] { dialogHide(); }}});
}

void Dialog_skipHint::onShown() {
    if (opensGate_) addNewAct();
}

void Dialog_skipHint::addNewAct() {
    const auto gate = make<GameAction>("act_opengateFX", get("cont_master_act_opengateFX"));
    gate->playAction("act_opengateFX_in", [gate = gate.get()] { gate->repeatAction("act_opengateFX_stay"); });
}

void Dialog_skipHint::choose(int way) {
    // A second tap while the dialog goes must not replace the answer already given.
    if (isHiding()) return;
    setAnswer(way);
    dialogHide();
}

void Dialog_skipHint::lockBtn(int way) {
    get<gameui::Button>("btn_skipHInt_0" + std::to_string(way)).setEnabled(false);
    get("s9_skipHint_master_shadow").show();
}
