// Reads the documents of the older editor (property lists) as layouts.
#pragma once

#include "framework/gameui/layout.h"

#include <map>
#include <string>
#include <vector>

namespace older {
struct Document {
    gameui::Conversion conversion;
    std::map<std::string, Size> resolutions; // by name; none before version 4
    // What it needs: pictures, bitmap fonts, type faces and sheets.
    std::vector<std::string> res, font, ttffont, anim;
};

// The resolution names the stage's size in documents of version 4; without one it is their first.
Document convertCCBToDravikUI(const std::string& text, const std::string& filterType = {});
} // namespace older
