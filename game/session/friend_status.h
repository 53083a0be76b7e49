// Where friends are, as they tell one another.
#pragma once

#include "engine/core/value.h"

#include <string>

// What is told of a player, {type} or more, as screens show it: {type, number, name}. The number orders friends
// and says what can be done with them, the name is a text to be shown as it is.
Value friendStatus(const Value& told);
// Whether others know that type; else they show the player as offline.
bool isFriendStatus(const std::string& type);

namespace friendNumber {
constexpr int offline = 0;
constexpr int applies = 99; // no friend yet: would like to be one
} // namespace friendNumber

// In the lobby, on ready screens, with the cues.
inline bool canPlayNow(const Value& status) {
    return status["number"].whole() >= 2 && status["number"].whole() <= 8;
}
inline bool canTalkNow(const Value& status) {
    return status["number"].whole() > 1 && status["number"].whole() != friendNumber::applies;
}
