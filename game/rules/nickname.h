// Which nicknames players may have.
#pragma once

#include <string_view>

namespace nickname {
// The server's errors, and what the naming screen tells the player.
enum Verdict { good = 310200, taken = 310201, badCharacter = 310202, tooLong = 310203, empty = 310204 };

// Up to 12 letters, digits and Chinese characters. Whether another player has the name, only the server
// knows.
Verdict check(std::string_view name);
} // namespace nickname
