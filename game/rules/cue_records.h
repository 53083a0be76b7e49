// What the records of cues and their parts say to the rules.
#pragma once

#include "game/rules/cue_property.h"
#include "game/rules/record.h"

struct CueRecord {
    static constexpr const char* family = "cue";

    // For each property the numbers m, n, k, b, c: see CueState::propertyFormula.
    ByProperty<std::array<double, 5>> property;
    double initialPow = 0, initialRot = 0, initialAccu = 0; // points before any property
    std::vector<int> levelLimit;                            // by quality
    std::vector<int> evolution;                             // chips for the rise from each quality
    std::string shopID;                                     // where it is for sale; empty: nowhere

    void read(const Fields& field) {
        for (size_t i = 0; i < cuePropertyKeys.size(); ++i)
            field(std::string("cueData.property.") + cuePropertyKeys[i], property.all[i]);
        field("cueData.debug.initialPow", initialPow);
        field("cueData.debug.initialRot", initialRot);
        field("cueData.debug.initialAccu", initialAccu);
        field("cueData.levelLimit", levelLimit);
        field("cueData.evolution", evolution);
        field.maybe("cueData.shopID", shopID);
    }
};

struct CueUnitRecord {
    static constexpr const char* family = "cueUnit";

    int position = 0; // 1, the butt's end, to 6, the tip
    int quality = 1;  // to 5

    void read(const Fields& field) {
        field("basicData.position", position);
        field("basicData.quality", quality);
    }
};
