// Orders for money. This server knows no store: whoever has one tells it what was paid for.
#pragma once

#include "server/game/server.h"

// The store has the money for that order, which is now the player's to fetch. False when there is no such order, or
// it couldn't be kept: then the store has to tell it again.
bool orderPaid(GameServer& server, const std::string& uid, const std::string& orderId);
