// What the contests share: how a match is counted, and how its settlement is kept for who has missed it.
#pragma once

#include "game/rules/contest.h"
#include "server/game/battles.h"

ContestFigures figuresOf(const Battle& battle, int seat);

// The part of all points that a VIP gets beside them.
double vipBonus(const Player& player);

// The player's last settlement, in a part of the player's data, until the next one.
void keepSettlement(const Player& player, const char* part, const Battle& battle, int seat,
                    const Value& told);
// The reply to who asks for the one of the match `gameId`.
Value settlement(const Request& request, const char* part);
