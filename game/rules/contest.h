// What a match of a contest is worth: the grand prix multiplies, the phone fee adds.
#pragma once

#include "game/rules/record.h"

#include <algorithm>

// What a player did, as the referee counts it.
struct ContestFigures {
    std::vector<int> comboShot, comboNum; // the runs' lengths
    int selfHoleBall = 0;

    // From a player's statistics in a message, whatever they lack.
    static ContestFigures of(const Value& statistics);
    // Who wins by the other's fouls may have potted fewer balls, and is still ahead.
    void win(const ContestFigures& loser) { selfHoleBall = std::max(selfHoleBall, loser.selfHoleBall + 1); }
};

// What adds up to a match's points.
struct ContestPoints {
    double comboShot = 0, comboNum = 0, lead = 0;

    double sum() const { return comboShot + comboNum + lead; }
};

// A session's worths, from the record's rewardData.
struct ContestWorths {
    std::vector<double> comboShot, comboNum; // of a run's balls, by their places
    Value winNum;                            // of the lead in balls, which may be negative

    void read(const Fields& field) {
        field("comboShot", comboShot);
        field("comboNum", comboNum);
        field("winNum", winNum);
    }

    // Of a run's first balls.
    static double product(const std::vector<double>& run, int length);
    static double sum(const std::vector<double>& run, int length);
    // Of the whole match.
    double multiple(const ContestFigures& own, const ContestFigures& other) const;
    ContestPoints points(const ContestFigures& own, const ContestFigures& other) const;
};
