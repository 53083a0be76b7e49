// How far a player has come in the campaign: for its stages, and for the matches against its bosses.
#pragma once

#include "server/game/server.h"

#include <string>

namespace campaign {
constexpr int scenes = 8, stages = 8;

int sceneOf(const std::string& stageId);       // "10903004": 3
int sceneOfBoss(const Value& bossId);          // "11001003": 3; 0 for what is none
std::string sceneId(int scene);                // "10903017"
std::string stageId(int scene, int stage);     // "10903004"
int passedIn(const Player& player, int scene); // stages
bool isOpen(const Player& player, int scene);
// Whether the player has come to that stage: it is the next one, or the boss, who plays as often as one likes.
bool mayPlay(const Player& player, const std::string& stageId);
void pass(const Player& player, const std::string& stageId, double score);

// Adds those that have come back since the last time, and gives how many there are. `takeLives` is false, and takes
// none, when there are fewer.
int regainLives(const Player& player);
bool takeLives(const Player& player, int count);
void giveLives(const Player& player, int count);

// What reading the tip before a stage of that scene brings, as its reply.
Value payForTip(const Player& player, int scene);
} // namespace campaign

namespace errors {
constexpr int tooFewLives = 221101;
} // namespace errors
