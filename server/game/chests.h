// The chests of the strongroom.
#pragma once

#include "server/game/server.h"

// Opens one of the three, 1 to 3, whatever it was paid with: what was in it is booked. The data of the reply.
Value openChest(Request& request, int chest);
