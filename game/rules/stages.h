// The campaign's stages and the tables that they are played on.
#pragma once

#include "game/rules/record.h"
#include "pool/ai.h"

// Stages 2, 3, 5 and 6 of a scene are played for points, 8 against its boss; the others are puzzles of one stroke.
enum class StageKind { puzzle, score, boss };
StageKind stageKind(const std::string& stageId);

// The campaign's lives that come back by themselves: up to so many, one after so many seconds.
constexpr int restedLives = 7;
constexpr double lifeRest = 30 * 60;

struct StageRecord {
    static constexpr const char* family = "famousStage";

    std::string mapId;                      // its table; none for a boss
    int time = 0;                           // seconds for a shot
    int reduceLife = 0, addLife = 0;        // what an attempt costs, and what it may give back
    double specialFoul = 0, commonFoul = 0; // parts of the points that fouls cost
    std::vector<double> targets;            // points of the stars, the least first
    Value rewards; // of a score stage's second and third star, or for beating the boss
    pool::Character boss{0};

    void read(const Fields& field);
};

// Where the balls lie when a level or a stage begins.
struct MapRecord {
    static constexpr const char* family = "map";

    std::array<int, 2 * pool::BALLS> spots{}; // x0, y0, x1, y1 ... in units of the physics
    unsigned off = 0;                         // bit i: ball i isn't there
    std::vector<int> target;                  // the balls to pot

    void read(const Fields& field);
};

// How far a score bar is with that total, 0 to 1: its three stars have their places, however far apart their points are.
double barProgress(double total, double first, double second, double third);

// What famous.startGame tells as `mapData`: a puzzle's table by its id, a score stage's ball by ball.
Value stageMap(const std::string& stageId);
