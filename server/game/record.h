// What the server keeps of a player from the first day on.
#pragma once

#include "engine/core/value.h"

#include <string>

Value newRecord(const std::string& uid);
// A player of some months: named, taught, with cues, friends' battles and campaigns behind them. For looking
// at screens that a new player doesn't reach.
Value grownRecord(const std::string& uid);

// Unworn equipment of the simplest kind for each of the six parts that the player has none left for. Gives
// the pieces that were added.
Value addBaseEquips(const Value& data);
