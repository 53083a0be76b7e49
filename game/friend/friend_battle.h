// A match between friends, once both have agreed.
#pragma once

#include "engine/core/value.h"

#include <functional>
#include <string>

// Meets that player at the table, whatever becomes of the screen that asked. `failed` is told when the other
// doesn't come; the player has read it then.
void startFriendBattle(const std::string& uid, std::function<void()> failed = nullptr);
