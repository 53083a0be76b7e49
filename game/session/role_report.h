// Tells the store's SDK who plays: stores ask for it whenever a role is made, enters or rises.
#pragma once

#include "game/base/stores.h"

void reportRole(RoleMoment moment);
