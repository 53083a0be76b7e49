// Particle effects: from a few readable numbers to the descriptions that emitters read.
#pragma once

#include "engine/core/value.h"

#include <string>

// The property list of an effect; assets/particles/general.particles explains its fields. A field that there
// is none of is a fault.
std::string particleList(const Value& effect);
