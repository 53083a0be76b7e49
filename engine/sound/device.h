// The sound card, or the twin of it that renders on the app's clock.
#pragma once

#include "engine/sound/output.h"

#include <chrono>
#include <cstdint>
#include <future>

struct ALCdevice_struct;
struct ALCcontext_struct;

// Players and pools keep it for as long as they need it.
class AudioDevice {
  public:
    // A card takes its time to open: it does so beside the program, and whoever needs it first waits for the rest. Where
    // it doesn't open, it is away.
    AudioDevice(AudioOutput output, int rate);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;

    // The twin, and open.
    bool isClock();
    // Also while the card is away.
    bool isSilent() const { return silent_; }

    // The card can go: a call takes it, or a plug is pulled. Each is told once, to whoever asks in every frame. What was
    // made on a lost card is let go before the next question; the next card that opens is `back`. It is looked for every
    // now and then, and soon after `expect`: there may be none on this machine.
    enum class Card { same, lost, back };
    Card follow();
    void expect();
    // Of the twin: so many frames, left and right in turn.
    void render(int16_t* to, int frames);

    // Sources and buffers die with the device; 0 when the system has no more, or the device is silent. Any other use of
    // the library comes after one of these.
    uint32_t newSource();
    uint32_t newBuffer();

  private:
    void openCard();
    void openClock();
    void finish();
    void lose();
    void close();

    const int rate_;
    bool silent_;
    bool isAway_ = false; // the card
    ALCdevice_struct* device_ = nullptr;
    ALCcontext_struct* context_ = nullptr;
    bool clock_ = false;
    std::future<void> opening_;                   // valid until somebody has waited for it
    std::chrono::steady_clock::time_point tried_; // when the card that is away was last looked for
    std::chrono::seconds patience_{};             // from then to the next look
};
