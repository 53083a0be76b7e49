#include "game/base/quit.h"

#include "engine/host/native.h"
#include "engine/view/textkeys.h"

#include <utility>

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
