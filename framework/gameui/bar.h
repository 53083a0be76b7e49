// The filled part of bars and sliders.
#pragma once

#include <memory>
#include <string_view>

class ProgressBar;

namespace gameui {
class UIBase;

// A bar of the widget's size that shows the picture of a role in part, in place of that role. Its values run
// from 0 to 1. None, and a line in the log, when the widget has no such picture.
std::shared_ptr<ProgressBar> newBar(UIBase& widget, std::string_view role);
} // namespace gameui
