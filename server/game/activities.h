// The events of the lobby's board. Their records say what counts for them, when they run and what they pay.
#pragma once

#include "server/game/server.h"

#include <string>

namespace activities {
// Whether it runs now, by the server's clock.
bool isOn(const std::string& id);

// The first cup that a player wins in a week pays more, in each mode of the league (1 to 3).
bool isFirstWinLeft(const Player& player, int mode);
void takeFirstWin(const Player& player, int mode);
} // namespace activities
