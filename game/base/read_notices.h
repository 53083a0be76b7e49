// Which of the house's notices the player has read: nothing opens by itself to tell old news.
#pragma once

#include "engine/core/value.h"

#include <string>

// `board` is their type, "login" or "ingame"; the notices are the list that the server gave.
bool hasUnread(const std::string& board, const Value& notices);
void markRead(const std::string& board, const Value& notices);
