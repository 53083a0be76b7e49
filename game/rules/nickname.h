// Which nicknames players may have.
#pragma once

#include <string_view>

namespace nickname {
// The server's errors, and what the naming screen tells the player.
enum Verdict { good = 310200, taken = 310201, badCharacter = 310202, tooLong = 310203, empty = 310204 };

// What only the server finds out when a name is changed: once a week, for gems.
constexpr int tooExpensive = 310205, tooOften = 310206;

// Up to 12 letters, digits and Chinese characters. Whether another player has the name, only the server
// knows.
Verdict check(std::string_view name);
} // namespace nickname
