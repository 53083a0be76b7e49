// How many mails and finished tasks wait: the part "counts" with `mail`, `dailyTask` and `mainTask`.
#pragma once

#include "server/game/server.h"

// The lobby's red points follow them, and don't ask.
void tellCounts(GameServer& server, const Player& player);
