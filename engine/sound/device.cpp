#include "engine/sound/device.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace {
template <class F> F find(const char* name) {
    return reinterpret_cast<F>(alcGetProcAddress(nullptr, name));
}
} // namespace

AudioDevice::AudioDevice(bool card, int rate) {
    if (card) device_ = alcOpenDevice(nullptr);
    if (device_) context_ = alcCreateContext(device_, nullptr);
    if (!context_) open(rate);
    alcMakeContextCurrent(context_);
}

void AudioDevice::open(int rate) {
    clock_ = true;
    if (device_) alcCloseDevice(device_);
    device_ = find<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr);
    const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_SHORT_SOFT,
                             ALC_FREQUENCY,
                             rate,
                             ALC_HRTF_SOFT,
                             ALC_FALSE,
                             0};
    context_ = alcCreateContext(device_, format);
}

AudioDevice::~AudioDevice() {
    if (alcGetCurrentContext() == context_) alcMakeContextCurrent(nullptr);
    if (context_) alcDestroyContext(context_);
    if (device_) alcCloseDevice(device_);
}

void AudioDevice::render(int16_t* to, int frames) {
    static const auto renderSamples = find<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
    renderSamples(device_, to, frames);
}

uint32_t AudioDevice::newSource() {
    alGetError();
    ALuint source = 0;
    alGenSources(1, &source);
    return alGetError() == AL_NO_ERROR ? source : 0;
}

uint32_t AudioDevice::newBuffer() {
    alGetError();
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    return alGetError() == AL_NO_ERROR ? buffer : 0;
}
