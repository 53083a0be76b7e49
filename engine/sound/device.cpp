/*
 * Opens an OpenAL device and its context, and replaces them when the card is lost. A card is
 * opened on another thread, which writes device_ and context_; this side leaves both alone until
 * it has waited for opening_. That happens in finish, called by whoever needs a source or buffer
 * first, or in follow while the card is away. The clock's twin is opened at once and never
 * followed.
 */
#include "engine/sound/device.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <chrono>

namespace {
constexpr std::chrono::seconds briefest{1}, rarest{30}; // between two looks for a card

template <class F> F find(const char* name) {
    return reinterpret_cast<F>(alcGetProcAddress(nullptr, name));
}
} // namespace

AudioDevice::AudioDevice(AudioOutput output, int rate) : rate_(rate), silent_(output == AudioOutput::silent) {
    if (silent_) return;
    if (output == AudioOutput::card) {
        opening_ = std::async(std::launch::async, [this] { openCard(); });
        return;
    }
    openClock();
    alcMakeContextCurrent(context_);
}

void AudioDevice::openCard() {
    device_ = alcOpenDevice(nullptr);
    if (device_) context_ = alcCreateContext(device_, nullptr);
}

void AudioDevice::openClock() {
    clock_ = true;
    device_ = find<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr);
    const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_SHORT_SOFT,
                             ALC_FREQUENCY,
                             rate_,
                             ALC_HRTF_SOFT,
                             ALC_FALSE,
                             0};
    context_ = alcCreateContext(device_, format);
}

void AudioDevice::finish() {
    if (!opening_.valid()) return;
    // get leaves the future invalid, so the rest happens once for each opening.
    opening_.get();
    if (!context_) return lose();
    alcMakeContextCurrent(context_);
}

void AudioDevice::lose() {
    // silent_ stops new sources and buffers, and isAway_ makes follow search.
    silent_ = isAway_ = true;
    expect();
}

void AudioDevice::expect() {
    // The start of the clock counts as long past, so the next follow looks at once.
    tried_ = {};
    patience_ = briefest;
}

bool AudioDevice::isClock() {
    // While the card is away the future is left to follow, which alone can report that it is back.
    if (!isAway_ && opening_.valid() &&
        opening_.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        finish();
    return clock_;
}

void AudioDevice::close() {
    // A context must not be current when it is destroyed.
    if (alcGetCurrentContext() == context_) alcMakeContextCurrent(nullptr);
    if (context_) alcDestroyContext(context_);
    if (device_) alcCloseDevice(device_);
    context_ = nullptr;
    device_ = nullptr;
}

AudioDevice::~AudioDevice() {
    // The thread uses this object, so it must be done before anything goes.
    if (opening_.valid()) opening_.get();
    close();
}

AudioDevice::Card AudioDevice::follow() {
    const bool isOpening = opening_.valid();
    if (!isAway_) {
        if (silent_ || clock_ || isOpening || !alcIsExtensionPresent(device_, "ALC_EXT_disconnect"))
            return Card::same;
        ALCint isThere = 1;
        alcGetIntegerv(device_, ALC_CONNECTED, 1, &isThere);
        if (isThere) return Card::same;
        lose();
        return Card::lost;
    }
    const auto now = std::chrono::steady_clock::now();
    if (!isOpening) {
        if (now - tried_ < patience_) return Card::same;
        tried_ = now;
        // After a loss the first look comes at once, the next ones after 2, 4, 8, 16 and then 30
        // seconds.
        patience_ = std::min(2 * patience_, rarest);
        // Sources and buffers of the lost card end here, so their owners must have let go of them
        // by now.
        close();
        opening_ = std::async(std::launch::async, [this] { openCard(); });
    }
    if (opening_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return Card::same;
    opening_.get();
    // No card this time: opening_ is used up, and a later call tries again.
    if (!context_) return Card::same;
    alcMakeContextCurrent(context_);
    silent_ = isAway_ = false;
    return Card::back;
}

void AudioDevice::render(int16_t* to, int frames) {
    static const auto renderSamples = find<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
    renderSamples(device_, to, frames);
}

uint32_t AudioDevice::newSource() {
    if (silent_) return 0;
    finish();
    // Clears an older error, so that the check below speaks of this call alone.
    alGetError();
    ALuint source = 0;
    alGenSources(1, &source);
    return alGetError() == AL_NO_ERROR ? source : 0;
}

uint32_t AudioDevice::newBuffer() {
    if (silent_) return 0;
    // This may find that no card has opened; without a context no buffer is made, and the answer
    // is 0.
    finish();
    alGetError();
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    return alGetError() == AL_NO_ERROR ? buffer : 0;
}
