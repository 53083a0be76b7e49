#include "engine/sound/sounds.h"

#include "engine/sound/decoder.h"
#include "engine/sound/device.h"

#include <AL/al.h>

#include <algorithm>
#include <utility>

namespace {
// What is longer is music, and played by a player.
constexpr int longest = 30; // seconds
} // namespace

// Samples within the device, for as long as an effect or a voice needs them.
class AudioBuffer {
  public:
    AudioBuffer(std::shared_ptr<AudioDevice> device, const Decoder& decoder,
                const std::vector<int16_t>& samples)
        : name(device->newBuffer()), device_(std::move(device)) {
        alBufferData(name, decoder.channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(samples.size() * sizeof samples[0]), decoder.rate());
    }
    ~AudioBuffer() { alDeleteBuffers(1, &name); }
    AudioBuffer(const AudioBuffer&) = delete;
    AudioBuffer& operator=(const AudioBuffer&) = delete;

    const uint32_t name;

  private:
    std::shared_ptr<AudioDevice> device_;
};

bool Sound::load() {
    if (buffer_ || missing_ || !owner_) return buffer_ != nullptr;
    const auto decoder = owner_->open_(uri_);
    missing_ = !decoder;
    if (missing_) return false;
    const auto channels = static_cast<size_t>(decoder->channels());
    const int most =
        static_cast<int>(std::min<int64_t>(decoder->frames(), int64_t{longest} * decoder->rate()));
    std::vector<int16_t> samples(static_cast<size_t>(most) * channels);
    samples.resize(static_cast<size_t>(decoder->read(samples.data(), most)) * channels);
    buffer_ = std::make_shared<AudioBuffer>(owner_->device_, *decoder, samples);
    bytes_ = samples.size() * sizeof samples[0];
    owner_->evLoaded(*this);
    return true;
}

void Sound::unload() {
    if (!std::exchange(buffer_, nullptr)) return;
    if (owner_) owner_->evUnloaded(*this);
    bytes_ = 0;
}

Sounds::~Sounds() {
    for (const auto& [uri, known] : sounds_)
        if (const SoundPtr sound = known.lock()) sound->owner_ = nullptr;
}

SoundPtr Sounds::get(const std::string& uri) {
    std::weak_ptr<Sound>& known = sounds_[uri];
    SoundPtr sound = known.lock();
    if (!sound) known = sound = std::make_shared<Sound>(uri, this);
    return sound;
}

SoundPool::~SoundPool() {
    for (const Voice& voice : playing_) alDeleteSources(1, &voice.source);
}

void SoundPool::prepare(const std::string& uri) {
    SoundPtr& sound = prepared_[uri];
    if (!sound) sound = sounds_.get(uri);
    sound->load();
}

uint32_t SoundPool::takeSource() {
    auto silent = std::find_if(playing_.begin(), playing_.end(), [](const Voice& voice) {
        ALint state = 0;
        alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        return state != AL_PLAYING;
    });
    if (silent == playing_.end()) {
        const uint32_t fresh = playing_.size() < voices ? device_->newSource() : 0;
        if (fresh || playing_.empty()) return fresh;
        silent = playing_.begin();
    }
    const uint32_t source = silent->source;
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    playing_.erase(silent);
    return source;
}

void SoundPool::play(const std::string& uri, double volume) {
    const auto sound = prepared_.find(uri);
    if (sound == prepared_.end() || !sound->second->isLoaded()) return;
    const uint32_t source = takeSource();
    if (!source) return;
    const auto& buffer = sound->second->buffer_;
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(source, AL_BUFFER, static_cast<ALint>(buffer->name));
    alSourcef(source, AL_GAIN, static_cast<float>(std::clamp(volume, 0.0, 1.0)));
    alSourcePlay(source);
    playing_.push_back({source, buffer});
}
