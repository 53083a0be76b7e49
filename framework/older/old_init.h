// The older toolkit's entry, by its own names, for code that still speaks so; no room of the game does.
// `openToolkit` comes before it.
#pragma once

#include "framework/gameui/gameui.h"

#include <string>

namespace older {
// An absolute URI names the folder that relative ones count from, until the next does.
std::string toAbsolute(const std::string& uri);

// A whole file as a widget in `father`, or without one on a stage of its own, which goes with it.
gameui::Built newCCB(const Agent& agent, gameui::UIBase* father, const std::string& uri,
                     gameui::Tables* into = nullptr);

// A list of descriptions on a stage of its own.
gameui::Built create(const Agent& agent, const std::vector<gameui::Description>& descriptions);
} // namespace older
