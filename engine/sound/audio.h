// The one place that sounds come from.
#pragma once

#include "engine/core/handle.h"
#include "engine/sound/output.h"
#include "engine/sound/player.h"
#include "engine/sound/sounds.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class App;

// The program has one, made after the app.
class AudioService {
  public:
    using Output = AudioOutput;
    using Hooks = Sounds::Hooks;
    AudioService(App& app, Hooks hooks, Output output = Output::card);
    ~AudioService();
    AudioService(const AudioService&) = delete;
    AudioService& operator=(const AudioService&) = delete;

    // Effects, decoded whole.
    Sounds sounds;
    std::shared_ptr<SoundPool> createPool();
    // One file, decoded while it plays: music, speech, whatever is stopped or paused. A missing or broken one
    // gives a player that stays silent.
    std::shared_ptr<AudioPlayer> createPlayer(const std::string& uri);

    static constexpr int rate = 44100;
    // With Output::clock, each piece of what is heard: left and right in turn, `rate` times a second.
    std::function<void(const std::vector<int16_t>& samples)> hear;

  private:
    void feed();
    void followCard();
    void frame(double delta);

    std::shared_ptr<AudioDevice> device_;
    Hooks hooks_;
    std::vector<std::weak_ptr<AudioPlayer>> players_;
    std::vector<std::weak_ptr<SoundPool>> pools_;
    std::vector<int16_t> heard_;
    double due_ = 0; // frames of sound that the clock is ahead
    Handle frames_, resuming_;
    AudioService* previous_;
};

// The audio service that runs. There is none before main or the test has made it.
AudioService& audio();
