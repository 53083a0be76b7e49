// The game's sounds and music. Volumes run from 0 to 100.
#pragma once

#include "engine/core/handle.h"

#include <functional>
#include <memory>
#include <string>

class AudioPlayer;
class RtAgent;

// Sounds are files of the folder audio/sound/, music those of audio/music/.
namespace GameAudio {
// The player's switches, as the settings have kept them. Each scene does it: after a login they are another
// player's.
void applySwitches();

void playOneSound(const std::string& file, double volume = 100);

// The sound of a running effect. There is one of each kind in the whole game: a new one cuts the one before.
enum class Channel { animation, particle, general };
void play(Channel channel, const std::string& file, double volume = 100, bool loop = false);
void stop(Channel channel);

// A voice that nothing cuts: while a line of it is heard a new one is dropped, which is told by true.
bool playOneMusic(const std::string& file, double volume = 100);
void stopPlayMusic();

// The background music: fades across in 2 seconds, and each track goes on where it was left.
void playBgMusic(const std::string& file, double volume = 100);

// The game ends, and forgets all that plays.
void end();
} // namespace GameAudio

// A voice line, or any sound that somebody waits for: one at a time.
class OnceSound {
  public:
    // Gives the file's length in seconds. `over` is called once, when it has been heard to its end or is stopped;
    // not when its owner goes. With sound off it is silent, and as long.
    double playMusicOnce(const std::string& file, std::function<void()> over = nullptr);
    void stopOnceMusic();

    ~OnceSound() { end_.cancel(); }

  private:
    std::shared_ptr<AudioPlayer> player_;
    std::function<void()> waiting_;
    Handle end_;
};

// A sound of the list of general sounds, by its name there.
class SoundGeneral {
  public:
    explicit SoundGeneral(const std::string& name);
    ~SoundGeneral() { stop(); }

    // One that loops goes on.
    void play();
    void stop();

    // For a finger that drags something: tell the result where each step began and ended, and the sound is
    // heard once for every `threshold` that was passed, at most once a frame of the agent.
    std::function<void(double from, double to)> playBySpeed(const std::shared_ptr<RtAgent>& agent,
                                                            double threshold);

  private:
    std::string file_;
    bool loops_, isPlaying_ = false;
};
