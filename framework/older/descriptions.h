// Widget descriptions that stand in a data file, as `create` of old_init.h shows them.
#pragma once

#include "framework/gameui/layout.h"

#include <string>
#include <vector>

namespace older {
// From back to front, for a father of this size. With an error there are none.
std::vector<gameui::Description> readDescriptions(const Value& list, Size father, std::string& error);
} // namespace older
