// Which phone credit goes to.
#pragma once

#include <functional>
#include <string>

// Asks in that input frame until the player has typed a number that phones of the country have, or gives up.
void askPhoneNumber(const std::string& frame, std::function<void(const std::string& number)> typed);
