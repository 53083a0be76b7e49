/*
 * Shows that the game waits for an answer and blocks input until connectEnd. isConnecting_ pairs
 * the two calls: further waits change nothing, and one end closes them all.
 */
#include "game/launcher/connect_tips.h"

#include "engine/host/host.h"
#include "framework/gameui/plain_widgets.h"
#include "game/frame/director.h"

namespace {
constexpr double patience = 10; // seconds until the player should look after the network
} // namespace

DialogConnectTips::DialogConnectTips()
    : GameView(GDirector().getRtAgent("globalDialog"), "pop_connect", "audio.sound_dialog_bt") {
    built(
        gameui::newCCSSceneWithStage2D(rtAgent, GDirector().getStage("globalDialog"), ccsUri("pop_connect")));
    hide();
    action_ = make<GameAction>("pop_connect", symbols());
}

void DialogConnectTips::responseWait() {
    // A repeated wait doesn't start the ten seconds anew.
    if (std::exchange(isConnecting_, true)) return;
    // Dialogs that were opened since lie above it.
    display().raiseStage(GDirector().getStage("globalDialog"));
    auto& text = get<gameui::Label>("txt_connect");
    text.setText("${LAUNCHER_CONNECTING}");
    // The label belongs to this view, and connectEnd cancels the timer, so an answer in time keeps
    // the text from changing.
    silence_ = rtAgent->after(patience, [&text] { text.setText("${LAUNCHER_SILENCE}"); });
    show();
    lock_ = ui::filter();
    cover_ = host().textEntry.cover();
    action_->playAction("act_connect_in", [this] { action_->repeatAction("act_connect_stay"); });
}

void DialogConnectTips::connectEnd() {
    if (!std::exchange(isConnecting_, false)) return;
    silence_.cancel();
    lock_.cancel();
    cover_.cancel();
    hide();
    action_->playAction("act_connect_out");
}
