// How players play, for their cards: twelve strengths, wins and losses, and the title that follows from them.
#pragma once

#include "server/game/players.h"

// As the player's own card and those of others show them.
Value statInfoOf(const Player& player);
Value titleRoleOf(const Player& player); // four ids
