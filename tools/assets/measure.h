// What nodes of a source take without being told.
#pragma once

#include "engine/core/value.h"
#include "tools/assets/places.h"

class Pictures;

// By its `w` and `h`, else by what it shows or holds; 0 when it can't be known.
Extent measured(const Value& source, const Pictures& pictures);

// Along its father, a row or a column, it takes what the others leave.
bool isRest(const Value& source, bool across);
