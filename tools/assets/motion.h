// Motions are written as texts of keys and easing words: "0:-640 back 17:0 25:0 in 35:-640" is at -640 in
// frame 0, swings into its place until frame 17, and leaves again from frame 25 to 35.
#pragma once

#include "engine/core/value.h"
#include "tools/assets/places.h"

#include <vector>

// The timelines of a node's `move`, a table of such texts:
//   x, y or xy  design pixels from its place, to the right and down ("0:10,-20")
//   scale       factors of its own scale; two for the width and the height
//   alpha       0..1          turn    degrees          show    1 or 0
std::vector<Value> timelinesOf(const Value& move, int tag, Extent scale);
