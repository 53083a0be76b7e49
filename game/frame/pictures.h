// Pictures that records name, shown in a layout's containers.
#pragma once

#include "engine/core/value.h"
#include "framework/gameui/widget.h"

#include <string>
#include <vector>

// Where they lie: in front of what the layout itself has put there. hidePicture takes away whatever lies there.
constexpr double pictureZ = -1;

// A frame of a sprite sheet, centred on the widget's origin, in place of what was shown there before. A frame
// that the sheet lacks shows a placeholder.
void showFrame(gameui::UIBase& in, const std::string& sheet, const std::string& frame);
// The picture of a record's group: `path` and the name at that place of `sprite`. When `image` is an empty
// text the two together name a file of its own. Nothing for a group that isn't there.
void showPicture(gameui::UIBase& in, const Value& group, int place = 1);
// Several groups over one another, the first at the back.
void showPictures(gameui::UIBase& in, const std::vector<const Value*>& groups);
// Takes it away again.
void hidePicture(gameui::UIBase& in);
