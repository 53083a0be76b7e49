// Plain cells with a text, for screens that only testers see.
#pragma once

#include "engine/core/removable.h"
#include "engine/view/stage.h"

#include <functional>
#include <memory>
#include <string>

class Text;

namespace testers {
// In the middle of the cell there; a tap on it runs the function for as long as its owner lives.
std::shared_ptr<Text> newCell(Removable& owner, const NodePtr& parent, Box place, const std::string& text,
                              std::function<void()> tapped = {});
} // namespace testers
