/*
 * Turns the host's key events into actions that count on every screen, remembering between events
 * whether the back key is down.
 */
#include "app/game/keys.h"

#include "engine/host/host.h"
#include "game/base/config.h"
#include "game/base/quit.h"
#include "game/base/strings.h"
#include "game/frame/dialog.h"
#ifdef QUORVEL_TESTERS
#include "game/testers/debug_aids.h"
#endif

Keys::Keys(Strings& strings) : strings_(strings) {
    on(host().evKey, [this](const KeyInput& key) { press(key); });
}

// Each back event stores its new state, so only a release that follows a seen press goes back or
// asks to quit.
void Keys::press(const KeyInput& key) {
    // A release whose beginning a dialog has taken is none of ours.
    if (key.key == "back" && std::exchange(isBackDown_, key.down) && !key.down && !dialogManager().goBack())
        exitGame();
    if (key.down && key.key == "L") strings_.load();
#ifdef QUORVEL_TESTERS
    if (hasLayers && config().isDesktop()) debugKey(key);
#endif
}
