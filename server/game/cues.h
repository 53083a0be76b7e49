// Players' cues, for features that ask what is played with.
#pragma once

#include "game/rules/cue_state.h"
#include "server/game/players.h"

// The one in hand, with its parts.
WornCue cueInHand(const Player& player);
