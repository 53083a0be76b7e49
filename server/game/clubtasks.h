// The tasks of the club's rooms: each room has one for a player at a time.
#pragma once

#include "server/game/server.h"

// Rooms are told by their number, 1 to 7.
namespace clubTasks {
// What the player has done in the room that such a task counts.
void count(const Player& player, int room, const std::string& type, int amount = 1);

// The task as replies have it.
Value of(const Player& player, int room);
// Another one in its place.
Value renew(const Player& player, int room);
} // namespace clubTasks
