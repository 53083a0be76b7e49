// What panels show of a cue's properties.
#pragma once

#include "engine/view/color.h"
#include "game/session/cue.h"

// With all that adds to a property, or without worn parts and spent technique.
enum class CueValue { total, base };

inline int cueValue(const Cue& cue, CueProperty key, CueValue mode) {
    return mode == CueValue::total ? cue.totalPropertyCount(key) : cue.basePropertyCount(key);
}

// Seconds in which bars and rings go over to another cue.
constexpr double cueGlideTime = 0.3;

// Power, spin and aim have a colour each, wherever they are shown; the others are white.
inline Color cueColor(CueProperty key) {
    switch (key) {
    case CueProperty::nPow:
        return Color::hex(0xFF6F55);
    case CueProperty::nRot:
        return Color::hex(0x4FD07C);
    case CueProperty::nAccu:
        return Color::hex(0x41A6FF);
    default:
        return {};
    }
}
