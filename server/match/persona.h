// Who the computer is at the table: somebody like the player.
#pragma once

#include "game/rules/cue_state.h"
#include "server/match/room.h"

// What a cue's owner can play with it. A table that this build doesn't know counts as a plain cue.
pool::CueLimits limitsOf(const Value& cue);
pool::CueLimits limitsOf(const CueState& cue);

// What a player's screen shows of the computer.
Value computersCard(const Value& name, const std::string& head, int lv, const Value& cue, const Value& info);

// Somebody for a player whose card it is to meet.
Room::Seat persona(const Value& card, double strength, Random& random);
