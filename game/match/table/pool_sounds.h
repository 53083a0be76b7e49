// What a table sounds like: the harder, the louder.
#pragma once

#include "pool/physics.h"

namespace pool_sounds {
void strike(int force);
void contact(const pool::Contact& contact);
} // namespace pool_sounds
