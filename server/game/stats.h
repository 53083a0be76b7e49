// What a player's card tells of how they play.
#pragma once

#include "server/game/server.h"
#include "server/match/referee.h"

namespace stats {
// A match has ended.
void note(const Player& player, const Figures& figures, bool won);
// A shot was praised, by its kind and a level of 1 to 4.
void praise(const Player& player, int kind, int level);

// Matches won, lost and won in one visit; and the chart of fine shots, which is drawn anew every 20 matches.
Value info(const Player& player);
// The four ids that make a player's title.
Value title(const Player& player);
} // namespace stats
