// What is played for in a session of the grand prix, and who may come in.
#pragma once

#include "game/rules/record.h"

struct GrandStakes {
    static constexpr const char* family = "grand";

    double ante = 0;            // chips
    double least = 0, most = 0; // chips that a player must hold; most 0: any
    int cueLvLimit = 0;         // of the cue in hand; 0: any
    double maxMultiple = 0;     // 0: none
    bool isAllIn = false;       // for all that the poorer one has, without a multiple

    void read(const Fields& field) {
        field("modeData.ante.2", ante);
        field("modeData.admission.2", least);
        field.maybe("modeData.admission.3", most);
        field.maybe("modeData.cueLvLimit", cueLvLimit);
        field.maybe("modeData.maxMultiple", maxMultiple);
        field.maybe("modeData.isAllIn", isAllIn);
    }
};
