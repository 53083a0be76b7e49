// The sound card, or the twin of it that renders on the app's clock.
#pragma once

#include <cstdint>

struct ALCdevice_struct;
struct ALCcontext_struct;

// Players and pools keep it for as long as they need it.
class AudioDevice {
  public:
    // The twin, too, when there is no card.
    AudioDevice(bool card, int rate);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;

    bool isClock() const { return clock_; }
    // Of the twin: so many frames, left and right in turn.
    void render(int16_t* to, int frames);

    // Sources and buffers die with the device; 0 when the system has no more.
    uint32_t newSource();
    uint32_t newBuffer();

  private:
    void open(int rate);

    ALCdevice_struct* device_ = nullptr;
    ALCcontext_struct* context_ = nullptr;
    bool clock_ = false;
};
