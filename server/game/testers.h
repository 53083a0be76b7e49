// Commands of testers: money, progress, letters to others. Most would ruin a game, and some reach everybody.
#pragma once

#include "server/game/server.h"

// Runs for the accounts that `--testers` names; for all others there is no such command.
template <Value (*run)(Request&)> Value onlyTesters(Request& request) {
    if (!request.server.settings.testers.contains(request.player->uid)) return failed(errors::unknownCommand);
    return run(request);
}
