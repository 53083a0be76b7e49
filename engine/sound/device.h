// The sound card, or the twin of it that renders on the app's clock.
#pragma once

#include "engine/sound/output.h"

#include <cstdint>
#include <future>

struct ALCdevice_struct;
struct ALCcontext_struct;

// Players and pools keep it for as long as they need it.
class AudioDevice {
  public:
    // The twin, too, when there is no card. A card takes its time to open: it does so beside the program, and
    // whoever needs it first waits for the rest.
    AudioDevice(AudioOutput output, int rate);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;

    // The twin, and open.
    bool isClock();
    bool isSilent() const { return silent_; }
    // Of the twin: so many frames, left and right in turn.
    void render(int16_t* to, int frames);

    // Sources and buffers die with the device; 0 when the system has no more, or the device is silent. Any other use of the library
    // comes after one of these.
    uint32_t newSource();
    uint32_t newBuffer();

  private:
    void openCard();
    void openClock();
    void finish();

    const int rate_;
    const bool silent_;
    ALCdevice_struct* device_ = nullptr;
    ALCcontext_struct* context_ = nullptr;
    bool clock_ = false;
    std::future<void> opening_; // valid until somebody has waited for it
};
