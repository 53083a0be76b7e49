// How far a player is on the master road.
#pragma once

#include "server/game/players.h"

// The last level of the last city is passed: what waits there may be claimed.
bool hasEndedRoad(const Player& player);
