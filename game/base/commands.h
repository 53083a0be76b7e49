// What sets some of the server's commands apart from an ordinary request.
#pragma once

#include <string_view>

// The connection's own: they go out before the session is back.
bool isOfConnection(std::string_view cmd);
// What the player does at the table counts for the moment in which it was done.
bool isMatchInput(std::string_view cmd);
// Answered when an opponent has been found; the screen that asks has a button to leave.
bool isMatchmaking(std::string_view cmd);
// What the player doesn't have to wait for.
bool isLockFree(std::string_view cmd);
