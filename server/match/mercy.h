// How the computer plays whoever has never won yet: as it would, but it misses before it is too far ahead, and when
// the match drags on the black slips into a pocket.
#pragma once

#include "server/match/computer.h"

// As strokeOf gives it, never one that wins.
pool::Placed kindStrokeOf(const Referee& referee, const pool::Character& who, Random& random);
