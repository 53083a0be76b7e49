// What is left behind is still allocated: a forgotten listener is two of these.
#pragma once

#include <cstddef>

// How many blocks `new` has handed out that nobody has given back yet. Always 0 under the address sanitizer,
// which has its own eye on them.
size_t allocations();
