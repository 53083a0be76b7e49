// What players gain and pay on the server. Each function changes the player's record at once; the frame's end saves
// it.
//
//     if (!pay(player, "gem", price)) return tooFew("gem");
//     return withData(withTotals(player, Value::of({{"reward", giveReward(player, "16002601")}})));
#pragma once

#include "game/rules/levels.h"
#include "game/rules/rewards.h"
#include "server/game/clock.h"
#include "server/game/server.h"

// Draws what the reward gives, so many times, and books it. Gives the entries for the reply's `reward`.
Value giveReward(const Player& player, const std::string& rewardID, int times = 1);
// Several rewards: rows with a `rewardId` and perhaps a `num`, as records have them.
Value giveRewards(const Player& player, const Value& rows);
// What is known already: {"chip", "16102501", "16102501", 500, true}. Phones show it by the ids, of its drop's record.
Value give(const Player& player, const Given& given);
// Several, and an entry for each: parts of a cue come one by one, since each is one of its own.
Value giveAll(const Player& player, const std::vector<Given>& things);

// Every currency that comes or goes passes here, with its caps: never below nothing, nor above what is kept. Gives
// what it has changed by. For a settlement; a price is paid, and a reward is given.
double change(const Player& player, const std::string& currency, double amount);
// What the player may spend or put down: all but what a match that is still played may take.
double purse(const Player& player, const std::string& currency);

// False when the player can't spend so much; then nothing is taken. Amounts below 0 are never paid.
bool pay(const Player& player, const std::string& currency, int amount);
// The refusal that tells what is missing.
Value tooFew(const std::string& currency);
// Adds to a reply's data what the player has now of the currencies: the client takes them over.
Value withTotals(const Player& player, const Value& data = Value::of());

// What the client reckons by itself when a match has ended.
void gainExp(const Player& player, MatchSystem system, int level, bool isWon);

// A cue as the server keeps a new one.
Value newCue(const std::string& id);

// Takes one of a stack of props; its number, or 0 when there is none left. `index` 0 is any of that kind.
int64_t takeProp(const Player& player, const std::string& indexType, int64_t index = 0);
