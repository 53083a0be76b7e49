// What cues and their parts are good at.
#pragma once

#include "engine/core/value.h"

#include <array>
#include <cstddef>

// The three that the player tunes, the three that campaigns score, the three that pay, and the technique that
// there is to spend on the first three. Records and messages know them by these names.
enum class CueProperty { nPow, nRot, nAccu, nPlus, gPlus, hPlus, eChip, ePiece, eGem, eTec };

constexpr std::array<const char*, 10> cuePropertyKeys = {"nPow",  "nRot",  "nAccu",  "nPlus", "gPlus",
                                                         "hPlus", "eChip", "ePiece", "eGem",  "eTec"};

template <class T> struct ByProperty {
    std::array<T, cuePropertyKeys.size()> all{};

    T& operator[](CueProperty key) { return all[static_cast<size_t>(key)]; }
    const T& operator[](CueProperty key) const { return all[static_cast<size_t>(key)]; }
};

// Points for each property; 0 where there are none.
using CuePoints = ByProperty<double>;

inline CuePoints cuePoints(const Value& byKey) {
    CuePoints points;
    for (size_t i = 0; i < cuePropertyKeys.size(); ++i) points.all[i] = byKey[cuePropertyKeys[i]].number();
    return points;
}
