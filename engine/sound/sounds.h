// Sound effects: short, decoded once, played as often and as thickly as the game likes.
#pragma once

#include "engine/core/event.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class AudioBuffer;
class AudioDevice;
class Decoder;
class Sounds;

// One effect by URI. It can be loaded and unloaded at any time, also while it is heard.
class Sound {
  public:
    Sound(std::string uri, Sounds* owner) : uri_(std::move(uri)), owner_(owner) {}
    ~Sound() { unload(); }
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    const std::string& uri() const { return uri_; }
    bool isLoaded() const { return buffer_ != nullptr; }
    // False when there is no such file or it is broken, which is logged once.
    bool load();
    void unload();
    size_t bytes() const { return bytes_; } // in memory, while it is loaded

  private:
    friend class Sounds;
    friend class SoundPool;

    std::string uri_;
    Sounds* owner_; // none once it has ended
    std::shared_ptr<const AudioBuffer> buffer_;
    size_t bytes_ = 0;
    bool missing_ = false;
};
using SoundPtr = std::shared_ptr<Sound>;

// Every effect once, for as long as somebody holds it.
class Sounds {
  public:
    using Open = std::function<std::unique_ptr<Decoder>(const std::string& uri)>;
    Sounds(std::shared_ptr<AudioDevice> device, Open open)
        : device_(std::move(device)), open_(std::move(open)) {}
    ~Sounds();
    Sounds(const Sounds&) = delete;
    Sounds& operator=(const Sounds&) = delete;

    SoundPtr get(const std::string& uri);
    const std::shared_ptr<AudioDevice>& device() const { return device_; }

    Event<const Sound&> evLoaded, evUnloaded;

  private:
    friend class Sound;

    std::shared_ptr<AudioDevice> device_;
    Open open_;
    std::unordered_map<std::string, std::weak_ptr<Sound>> sounds_;
};

// Plays effects, and keeps what it has prepared.
class SoundPool {
  public:
    static constexpr size_t voices = 24; // at once; one more takes the place of the oldest

    SoundPool(std::shared_ptr<AudioDevice> device, Sounds& sounds)
        : device_(std::move(device)), sounds_(sounds) {}
    ~SoundPool();
    SoundPool(const SoundPool&) = delete;
    SoundPool& operator=(const SoundPool&) = delete;

    void prepare(const std::string& uri);
    // From 0 to 1. What isn't prepared isn't played.
    void play(const std::string& uri, double volume = 1);

  private:
    struct Voice {
        uint32_t source = 0;
        std::shared_ptr<const AudioBuffer> buffer;
    };

    // A source that is silent now; 0 when there is none.
    uint32_t takeSource();

    std::shared_ptr<AudioDevice> device_;
    Sounds& sounds_;
    std::unordered_map<std::string, SoundPtr> prepared_;
    std::vector<Voice> playing_; // the oldest first
};
