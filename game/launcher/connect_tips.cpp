#include "game/launcher/connect_tips.h"

#include "engine/host/host.h"
#include "game/frame/director.h"

DialogConnectTips::DialogConnectTips()
    : GameView(GDirector().getRtAgent("globalDialog"), "pop_connect", "audio.sound_dialog_bt") {
    built(
        gameui::newCCSSceneWithStage2D(rtAgent, GDirector().getStage("globalDialog"), ccsUri("pop_connect")));
    hide();
    action_ = make<GameAction>("pop_connect", symbols());
}

void DialogConnectTips::responseWait() {
    if (std::exchange(isConnecting_, true)) return;
    show();
    lock_ = ui::filter();
    cover_ = host().textEntry.cover();
    action_->playAction("act_connect_in", [this] { action_->repeatAction("act_connect_stay"); });
}

void DialogConnectTips::connectEnd() {
    if (!std::exchange(isConnecting_, false)) return;
    lock_.cancel();
    cover_.cancel();
    hide();
    action_->playAction("act_connect_out");
}
