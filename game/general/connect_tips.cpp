/*
 * Tells the player that the connection is slow or broken. watch ties the network's events to two
 * steps: responseWait shows the notice and takes a filter and a cover, and connectEnd gives them
 * back and hides it. isConnecting_ lets either be called repeatedly, whichever event comes first.
 */
#include "game/general/connect_tips.h"

#include "engine/host/host.h"
#include "framework/gameui/plain_widgets.h"
#include "game/base/commands.h"
#include "game/base/net_manager.h"
#include "game/frame/director.h"

#include <algorithm>

namespace {
constexpr double waitLimit = 5; // seconds until the player is told
// Counted from when the notice appears, so after a slow request the text changes about 15 seconds
// after the wait began.
constexpr double patience = 10; // and then until the network should be looked after

// Whether the player has to wait for the answer.
bool isHolding(const PendingRequest& request) {
    // Quiet and lock-free requests may stay pending without keeping the lock or the notice up.
    return !request.isQuiet && !isLockFree(request.cmd);
}
} // namespace

DialogConnectTips::DialogConnectTips()
    : GameView(GDirector().getRtAgent("globalDialog"), "pop_connect", "audio.sound_dialog_bt") {
    built(
        gameui::newCCSSceneWithStage2D(rtAgent, GDirector().getStage("globalDialog"), ccsUri("pop_connect")));
    hide();
    action_ = make<GameAction>("pop_connect", symbols());
    watch();
}

void DialogConnectTips::watch() {
    NetManager& connection = netManager();
    using Requests = NetManager::Requests;
    on(connection.evOnRequest, [this](const Requests& pending, const std::string& cmd) {
        // A quiet request at the end of the queue starts neither lock nor timer.
        if (pending.empty() || pending.back()->isQuiet) return;
        if (!isLockFree(cmd) && !requestLock_) requestLock_ = ui::filter();
        // A running timer is left alone, so further requests don't put off the notice. Matchmaking
        // starts none.
        if (!isMatchmaking(cmd) && waitTimer_.isOver())
            waitTimer_ = rtAgent->after(waitLimit, [this] { responseWait(); });
    });
    on(connection.evOnRecv, [this](const Requests& pending, const std::string&) {
        // One answer isn't enough: while another holding request is pending, the lock, the timer
        // and the notice stay.
        if (std::any_of(pending.begin(), pending.end(), [](const auto& one) { return isHolding(*one); }))
            return;
        requestLock_.cancel();
        waitTimer_.cancel();
        connectEnd();
    });
    on(connection.evOnDisconnect, [this] {
        // The request's lock can go, since the notice holds a filter of its own.
        requestLock_.cancel();
        responseWait();
    });
    on(connection.evOnReconnected, [this] { connectEnd(); });
    on(connection.evHeld, [this] { connectEnd(); });
}

void DialogConnectTips::responseWait() {
    // A disconnection and the timer can both lead here; the second call must not restart the clip
    // or the patience timer.
    if (std::exchange(isConnecting_, true)) return;
    // Dialogs that were opened since lie above it.
    display().raiseStage(GDirector().getStage("globalDialog"));
    auto& text = get<gameui::Label>("txt_connect");
    text.setText("${LAUNCHER_CONNECTING}");
    silence_ = rtAgent->after(patience, [&text] { text.setText("${LAUNCHER_SILENCE}"); });
    show();
    lock_ = ui::filter();
    cover_ = host().textEntry.cover();
    action_->playAction("act_connect_in", [this] { action_->repeatAction("act_connect_stay"); });
}

void DialogConnectTips::connectEnd() {
    if (!std::exchange(isConnecting_, false)) return;
    // Otherwise the later text could still be set after the notice has ended.
    silence_.cancel();
    lock_.cancel();
    cover_.cancel();
    hide();
    action_->playAction("act_connect_out");
}
