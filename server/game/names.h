// Names, which no two players share.
#pragma once

#include "server/game/command.h"

#include <string>

// The reply to whoever wants that name. A paid change costs gems, and there is one a week.
Value rename(Request& request, const std::string& name, bool isPaid);
