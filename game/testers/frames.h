// Widgets looked at one by one: the states of a screen that lie in one place, or what a layout is made of.
#pragma once

#include "framework/gameui/widget.h"

// The arrow keys go through these, as long as they are there, in place of those of the uppermost layout.
void showFrames(const std::vector<gameui::UIPtr>& widgets);
// Hides all but the next one, or the one before, and tells its name. It stops at both ends.
void stepFrames(bool isForth);
