#include "game/base/quit.h"

#include "engine/core/app.h"
#include "engine/host/native.h"
#include "engine/view/textkeys.h"
#include "game/base/config.h"
#include "game/base/stores.h"

#include <utility>

// One dialog for a key that is hit twice. Some stores don't tell that the player stays, so it never waits for long.
void exitGame() {
    const Store* store = config().platform == "Android" ? storeOf(config().CHANNAL) : nullptr;
    if (!store || !store->calls.contains("exit")) return askToQuit();
    static Handle pause;
    if (!pause.isOver()) return;
    pause = app().root()->after(1, [] {});
    // Quick doesn't say that the player leaves: whoever is still here at the next press is asked by the game.
    static bool isUnheard = false;
    if (std::exchange(isUnheard, !isUnheard && store->tag == std::string("QUICK"))) return askToQuit();
    askStore(store->tag, "exit", {}, [](const StoreReply& reply) {
        isUnheard = false;
        if (reply.told == StoreTold::done) native::quit();
        if (reply.told == StoreTold::unable) askToQuit();
    });
}

void askToQuit() {
    static bool isAsked = false;
    if (std::exchange(isAsked, true)) return;
    native::confirm(textkeys::replace("${QUIT_GAME}"), textkeys::replace("${QUIT_GAME_TITLE}"),
                    {textkeys::replace("${QUIT_GAME_OK}"), textkeys::replace("${QUIT_GAME_CANCEL}")},
                    [](int button) {
                        isAsked = false;
                        if (button == 0) native::quit();
                    });
}
