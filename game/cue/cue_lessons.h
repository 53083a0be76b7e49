// What the lessons of all cue screens have in common.
#pragma once

#include "game/rules/guides.h"

#include <functional>
#include <string>

// The guides that open the way through the cue screens.
constexpr const char *levelLesson = guides::levelCue, *advanceLesson = guides::advanceCue,
                     *equipLesson = guides::fitParts;

// Learnt from now on, whatever the server says; calls back when it has answered.
void finishLesson(const std::string& guideId, std::function<void()> reported = nullptr);

// The pictures that explain it, until the player closes them; nothing for a guide without pictures.
void showInstructions(const std::string& guideId, std::function<void()> closed);
