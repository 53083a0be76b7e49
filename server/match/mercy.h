// How the computer plays whoever has never won yet: as it would, but it misses before it is too far ahead, and when
// the match drags on its misses leave the player easy balls. It never throws the match away: the player wins it.
// Only who never pots a ball, or needs for ever, sees it play to the end.
#pragma once

#include "server/match/computer.h"

// As strokeOf gives it, never one that ends the match.
pool::Placed kindStrokeOf(const Referee& referee, const pool::Character& who, Random& random);
