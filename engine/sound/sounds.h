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
    // Begins to decode it beside the program; `load` takes next to nothing once it isn't coming any more.
    void prepare();
    bool isComing() const;
    void unload();
    size_t bytes() const { return bytes_; } // in memory, while it is loaded

  private:
    friend class Sounds;
    friend class SoundPool;

    struct Decoded {
        std::vector<int16_t> samples;
        int channels = 1, rate = 1;
        std::string error;
    };
    static Decoded decode(std::string bytes, bool isHeard);

    std::string uri_;
    Sounds* owner_; // none once it has ended
    std::shared_ptr<const AudioBuffer> buffer_;
    struct Decoding;
    std::shared_ptr<Decoding> coming_; // until it is loaded
    size_t bytes_ = 0;
    bool missing_ = false;
};
using SoundPtr = std::shared_ptr<Sound>;

// Every effect once, for as long as somebody holds it.
class Sounds {
  public:
    struct Hooks {
        // The bytes of a file; false when there is none.
        std::function<bool(const std::string& uri, std::string& bytes)> read;
        // Missing and broken files.
        std::function<void(const std::string& line)> warn;
    };
    Sounds(std::shared_ptr<AudioDevice> device, Hooks hooks)
        : device_(std::move(device)), hooks_(std::move(hooks)) {}
    ~Sounds();
    Sounds(const Sounds&) = delete;
    Sounds& operator=(const Sounds&) = delete;

    SoundPtr get(const std::string& uri);
    // Tells those that are loaded.
    template <class F> void each(F tell) const {
        for (const auto& [uri, known] : sounds_)
            if (const SoundPtr sound = known.lock(); sound && sound->isLoaded()) tell(*sound);
    }
    const std::shared_ptr<AudioDevice>& device() const { return device_; }
    void warn(const std::string& uri, const std::string& error) const;

    Event<const Sound&> evLoaded, evUnloaded;

  private:
    friend class Sound;

    std::shared_ptr<AudioDevice> device_;
    Hooks hooks_;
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
    // From 0 to 1. What isn't prepared isn't played; what is still being decoded is heard a moment later. Of one
    // sound that is played many times in a frame, few are heard, as loud as all together.
    void play(const std::string& uri, double volume = 1);
    // Once a frame: begins what had to wait.
    void update();
    // Ends all that is heard.
    void hush();

  private:
    struct Voice {
        uint32_t source = 0;
        std::shared_ptr<const AudioBuffer> buffer;
        double volume = 1;
        uint64_t frame = 0; // in which it began
    };

    struct Late {
        SoundPtr sound;
        double volume = 1;
        int frames = 0; // that it has waited
    };

    void start(Sound& sound, double volume);
    // A source that is silent now; 0 when there is none.
    uint32_t takeSource();

    std::shared_ptr<AudioDevice> device_;
    Sounds& sounds_;
    std::unordered_map<std::string, SoundPtr> prepared_;
    std::vector<Voice> playing_; // the oldest first
    std::vector<Late> late_;
    uint64_t frame_ = 0;
};
