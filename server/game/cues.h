// Players' cues, for features that ask what is played with.
#pragma once

#include "game/rules/cue_state.h"
#include "server/game/players.h"

// The one in hand, with its parts.
WornCue cueInHand(const Player& player);
// The same as a record that needs no other: the parts themselves are in it instead of their numbers. Who keeps it has
// the cue as it is now.
Value wholeCueInHand(const Player& player);
// A match has ended that was played with that cue: its bonuses may be asked for, once, by the id of the room or stage.
void earnsByCue(const Player& player, const std::string& levelID, const CueState& cue);
