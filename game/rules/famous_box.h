// The older campaign: cities of sixteen levels, and a box of treasure for every four of them.
#pragma once

#include "game/rules/record.h"

struct FamousBox {
    static constexpr const char* family = "famousBox";
    static constexpr int cities = 7, levels = 16, ofBox = 4, boxes = levels / ofBox;

    // Three that rise with the points of its levels, and a last one for what the boxes before it have reached.
    std::array<double, 4> goals{};
    std::array<Value, 4> rewards;

    void read(const Fields& field);
    // 0 to 4: how many goals are reached.
    int level(double points, double gathered) const;
    // What it adds to the city's last box once it was opened.
    double worth(int level) const;

    static const std::string& idOf(int city, int box); // from 1; empty when there is none
    // Levels have no tables of their own. They are played on those of the live campaign's stages: "10901004", a puzzle
    // like every fourth, on "10901001".
    static std::string stageOf(const std::string& levelId);
};
