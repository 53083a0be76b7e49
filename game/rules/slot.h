// The slot machine: what it costs, and how often it pays.
#pragma once

#include "engine/core/random.h"
#include "game/rules/record.h"

#include <vector>

struct SlotRecord {
    static constexpr const char* family = "gameUnit";

    std::vector<int> price; // chips, for each of its stakes
    Value icon, ruleIcon;   // the balls from 0 to 15; the page with the rules
    // Rows of a chance, what the stake is multiplied by, and what the reels show.
    std::vector<Value> wins;

    void read(const Fields& field) {
        field("basicData.price", price);
        field("textureData.icon", icon);
        field("textureData.ruleIcon", ruleIcon);
        field("modeData.wins", wins);
    }

    // The row that a spin wins; nothing for the others.
    Value draw(Random& random) const {
        double left = random.unit();
        for (const Value& win : wins)
            if ((left -= win[1].number()) < 0) return win;
        return {};
    }
};

constexpr const char* slotMachine = "16701001";
