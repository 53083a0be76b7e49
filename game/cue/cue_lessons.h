// What the lessons of all cue screens have in common.
#pragma once

#include "game/rules/guides.h"

#include <functional>
#include <string>

// Learnt from now on, whatever the server says; calls back when it has answered.
void finishLesson(const std::string& guideId, std::function<void()> reported = nullptr);

// The pictures that explain it, until the player closes them; nothing for a guide without pictures.
void showInstructions(const std::string& guideId, std::function<void()> closed);
