/*
 * Presents a cue built from its configuration and claims it from the server at the first tap on
 * the background. The dialog hides once the reply is in, whether the claim succeeded or not.
 */
#include "game/cue/dialog_getcuefx.h"

#include "engine/core/number.h"
#include "framework/gameui/plain_widgets.h"
#include "game/session/net_newcue.h"
#include "game/session/net_newequip.h"

Dialog_getCueFX::Dialog_getCueFX(const Args& args)
    : GameDialog("pop_getCueFX", {"act_getCueFX_in", "act_getCueFX_out", "act_getCueFX_stay"}),
      cueId_(written(args[0])), flag_(args[1].text()) {
    const CuePtr cue = Config_newCue::getCueByID(cueId_);
    cue->createBattleCue(get("cont_gameCue_3"));
    get<gameui::Label>("texe_cueName").setText(cue->name());
    listen({{"btn_getCueFX_BG_evTapped", [this] { take(); }}});
}

void Dialog_getCueFX::take() {
    // More taps may come before the reply does; the flag keeps them from claiming twice.
    if (std::exchange(isTaken_, true)) return;
    net<Net_newCue>().rewardCue(cueId_, flag_, bound([this](const Value& error, const Value&) {
                                    // Base parts are requested only after a successful claim.
                                    if (!error.truth()) net<Net_newEquip>().getBaseEquip(nullptr);
                                    if (error.truth()) setAnswer(error);
                                    dialogHide();
                                }));
}
