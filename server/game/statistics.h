// How players play, for their cards: twelve strengths, wins and losses, and the title that follows from them.
#pragma once

#include "server/game/players.h"

// A match has ended. `praises` are the points of fine shots by their kind, such as {farPraise = 3}. The
// strengths move after each twentieth match.
void countMatch(const Player& player, bool isWon, bool isPerfect, const Value& praises = {});

// As the player's own card and those of others show them.
Value statInfoOf(const Player& player);
Value titleRoleOf(const Player& player); // four ids
