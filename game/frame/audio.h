// The game's sounds and music. Volumes run from 0 to 100.
#pragma once

#include <string>

namespace GameAudio {
// A short effect of the folder audio/sound/.
void playOneSound(const std::string& file, double volume = 100);
// The background music, of audio/music/: fades across, and goes on where it was left.
void playBgMusic(const std::string& file, double volume = 100);
} // namespace GameAudio
