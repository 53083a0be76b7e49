// Somebody who plays the master road's levels as their records have them.
#pragma once

#include "game/rules/master_level.h"
#include "tests/journeys/journey.h"

struct Pupil : Journey {
    // All strokes of a level, each once the table is ready. `meanwhile` is done while the last one's balls roll.
    void playIdeal(const std::string& levelId, const std::function<void()>& meanwhile = nullptr) {
        size_t left = record<MasterMap>("115" + levelId.substr(3)).steps.size();
        for (const MasterMap::Step& step : record<MasterMap>("115" + levelId.substr(3)).steps) {
            REQUIRE(awaits("nod_contentGame_cueBall", 20)); // the aim
            wait(1);
            strike(step.ideal);
            if (--left == 0 && meanwhile) meanwhile();
            wait(1);
        }
    }
    void takeMedal() {
        REQUIRE(awaits("btn_mastericonFX", 30));
        wait(2); // until it has landed
        tap("btn_mastericonFX");
    }
};
