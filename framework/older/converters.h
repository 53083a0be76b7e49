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

// How documents are read from now on; one that is in the toolkit's memory stays as it is.
struct Reading {
    std::string filterType; // the resolution of those that are built by their files
    // `_GAME_UI_USE_VIEW_NAME`: in version 4, a node without a member name is called by its displayName.
    bool useViewName = false;
};
Reading& reading();

// The resolution names the stage's size in documents of version 4; without one it is their first.
Document convertCCBToDravikUI(const std::string& text, const std::string& filterType = {});
} // namespace older
