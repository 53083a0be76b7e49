// What the shop sells for the game's own currencies.
#pragma once

#include "server/game/players.h"

// Whether the player has what these goods give: cues and voices are sold once.
bool isOwned(const Player& player, const Value& goods);
