// What the daily practice is made of: its days, their games, and what the coach says.
#pragma once

#include "game/frame/data.h"

#include <string>

// Cards, prizes and readers of the new player's first week have the same names outside.
namespace practice {
struct Config_signIn : GameConfig {
    // The server's state, its prizes and games with their records as `info`.
    static const Value& getSignIn(const Value& state);
    // One of the game's levels, by chance.
    static const Value& getRandomLevelData(const Value& game);

    enum class Talk { greeting, farewell };
    static std::string getRandomSoundID(Talk talk);
};
} // namespace practice
