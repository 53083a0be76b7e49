/*
 * Decodes short effects into device buffers and plays them on a limited set of sources. `Sounds`
 * hands out one shared `Sound` for each URI, and `SoundPool` holds on to those it has prepared.
 * `play` starts a sound at once or, while it is still being decoded on another thread, leaves it
 * in `late_` for `update` to begin. `update` also counts the frames by which `start` recognises
 * sounds that begin together. A buffer is shared between its sound and the voices that play it, so
 * unloading doesn't cut them off.
 */
#include "engine/sound/sounds.h"

#include "engine/sound/decoder.h"
#include "engine/sound/device.h"

#include <AL/al.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>
#include <iterator>
#include <utility>

namespace {
// What is longer is music, and played by a player.
constexpr int longest = 30; // seconds
// A click that comes much later than its ball is worse than none.
constexpr int latest = 8; // frames
// A bursting rack clicks twenty times in one frame. Waves that lie exactly over one another only get loud and clip:
// so few of the same sound begin in a frame, each so much after it.
constexpr double delays[] = {0, 0.0031, 0.0054, 0.0091}; // seconds
} // namespace

// Samples within the device, for as long as an effect or a voice needs them.
class AudioBuffer {
  public:
    // `name` is declared before `device_` and so is set first, while the parameter still holds the
    // device.
    AudioBuffer(std::shared_ptr<AudioDevice> device, int channels, int rate,
                const std::vector<int16_t>& samples)
        : name(device->newBuffer()), device_(std::move(device)) {
        alBufferData(name, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(samples.size() * sizeof samples[0]), rate);
    }
    // Runs before `device_` is let go, so the device outlives its buffer.
    ~AudioBuffer() { alDeleteBuffers(1, &name); }
    AudioBuffer(const AudioBuffer&) = delete;
    AudioBuffer& operator=(const AudioBuffer&) = delete;

    const uint32_t name;
    // Silences of the same kind, for those that begin after the first of a frame. They are queued before the sound:
    // one that begins at an offset is faded in, and a click is over by then.
    std::vector<std::unique_ptr<AudioBuffer>> waits;

  private:
    std::shared_ptr<AudioDevice> device_;
};

// Touches no member, so it can run on another thread. A sound that nobody will hear is read for
// one frame, which still shows whether it can be opened and has samples.
Sound::Decoded Sound::decode(std::string bytes, bool isHeard) {
    Decoded decoded;
    const auto decoder = Decoder::open(std::move(bytes), decoded.error);
    if (!decoder) return decoded;
    decoded.channels = decoder->channels(), decoded.rate = decoder->rate();
    const auto channels = static_cast<size_t>(decoder->channels());
    const int64_t longestFrames = isHeard ? int64_t{longest} * decoder->rate() : 1;
    const int most = static_cast<int>(std::min<int64_t>(decoder->frames(), longestFrames));
    decoded.samples.resize(static_cast<size_t>(most) * channels);
    // Cut down to what really came, which may be less than the decoder promised.
    decoded.samples.resize(static_cast<size_t>(decoder->read(decoded.samples.data(), most)) * channels);
    if (decoded.samples.empty()) decoded.error = "no samples";
    return decoded;
}

// A future from `std::async` waits for its thread when it is destroyed, so dropping a sound in the
// middle of decoding blocks until that is done.
struct Sound::Decoding {
    std::future<Decoded> sound;
};

void Sound::prepare() {
    std::string bytes;
    // The file is read on the calling thread and only decoding goes elsewhere. When reading fails
    // nothing is begun, and a later `load` tries again and reports it.
    if (buffer_ || missing_ || !owner_ || coming_ || !owner_->hooks_.read(uri_, bytes)) return;
    coming_ = std::make_shared<Decoding>();
    coming_->sound = std::async(std::launch::async, decode, std::move(bytes), !owner_->device_->isSilent());
}

bool Sound::isComing() const {
    return coming_ && coming_->sound.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

bool Sound::load() {
    if (buffer_ || missing_ || !owner_) return buffer_ != nullptr;
    std::string bytes;
    Decoded decoded;
    // Moving leaves `coming_` empty. `get` waits if decoding hasn't finished; callers that must
    // not wait ask `isComing` first.
    if (const auto coming = std::move(coming_))
        decoded = coming->sound.get();
    else if (owner_->hooks_.read(uri_, bytes))
        decoded = decode(std::move(bytes), !owner_->device_->isSilent());
    else
        decoded.error = "no such file";
    // Remembered, so that a broken file is neither read nor reported again.
    missing_ = !decoded.error.empty();
    if (missing_) {
        owner_->warn(uri_, decoded.error);
        return false;
    }
    bytes_ = decoded.samples.size() * sizeof decoded.samples[0];
    const auto handOver = [&](const std::vector<int16_t>& samples) {
        return std::make_unique<AudioBuffer>(owner_->device_, decoded.channels, decoded.rate, samples);
    };
    std::shared_ptr<AudioBuffer> made = handOver(decoded.samples);
    // One silence for each delay but the first: at 44100 Hz, 0.0031 seconds become 136 frames of
    // zeros. `bytes_` leaves them out.
    for (size_t late = 1; late < std::size(delays); ++late)
        made->waits.push_back(handOver(std::vector<int16_t>(static_cast<size_t>(delays[late] * decoded.rate) *
                                                            static_cast<size_t>(decoded.channels))));
    buffer_ = std::move(made);
    owner_->evLoaded(*this);
    return true;
}

void Sound::unload() {
    // Listeners are told when the buffer is already gone but `bytes_` still has its size.
    if (!std::exchange(buffer_, nullptr)) return;
    if (owner_) owner_->evUnloaded(*this);
    bytes_ = 0;
}

Sounds::~Sounds() {
    // Sounds may outlive their owner. Without it they can't load any more, but keep what they
    // have.
    for (const auto& [uri, known] : sounds_)
        if (const SoundPtr sound = known.lock()) sound->owner_ = nullptr;
}

void Sounds::warn(const std::string& uri, const std::string& error) const {
    if (hooks_.warn) hooks_.warn("no sound from " + uri + ": " + error);
}

SoundPtr Sounds::get(const std::string& uri) {
    // The map holds weak pointers, so a URI that everybody has let go gets a new `Sound` in its
    // old place.
    std::weak_ptr<Sound>& known = sounds_[uri];
    SoundPtr sound = known.lock();
    if (!sound) known = sound = std::make_shared<Sound>(uri, this);
    return sound;
}

SoundPool::~SoundPool() {
    hush();
}

void SoundPool::hush() {
    for (const Voice& voice : playing_) alDeleteSources(1, &voice.source);
    playing_.clear();
}

void SoundPool::prepare(const std::string& uri) {
    SoundPtr& sound = prepared_[uri];
    if (!sound) sound = sounds_.get(uri);
    // On the app's clock nothing may depend on how fast the machine is.
    if (device_->isSilent() || device_->isClock())
        sound->load();
    else
        sound->prepare();
}

// Prefers a voice that has finished, then a new source while there are fewer than `voices`, and at
// last the oldest voice, even though it is still heard.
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
    // Detached before the voice goes, as that may delete the buffer.
    alSourcei(source, AL_BUFFER, 0);
    playing_.erase(silent);
    return source;
}

void SoundPool::play(const std::string& uri, double volume) {
    const auto sound = prepared_.find(uri);
    if (sound == prepared_.end()) return;
    if (sound->second->isComing())
        late_.push_back({sound->second, volume});
    else
        start(*sound->second, volume);
}

void SoundPool::update() {
    ++frame_;
    std::erase_if(late_, [this](Late& one) {
        // Given up at the ninth update that still finds it decoding.
        if (one.sound->isComing()) return ++one.frames > latest;
        start(*one.sound, one.volume);
        return true;
    });
}

void SoundPool::start(Sound& sound, double volume) {
    if (!sound.load() || device_->isSilent()) return;
    volume = std::clamp(volume, 0.0, 1.0);
    size_t together = 0;
    Voice* softest = nullptr;
    for (Voice& voice : playing_) {
        if (voice.frame != frame_ || voice.buffer != sound.buffer_) continue;
        ++together;
        if (!softest || voice.volume < softest->volume) softest = &voice;
    }
    // All delays are taken, so the softest voice grows instead. Powers are added, not volumes: 0.3
    // and 0.4 make 0.5.
    if (together == std::size(delays)) {
        softest->volume = std::min(1.0, std::hypot(softest->volume, volume));
        alSourcef(softest->source, AL_GAIN, static_cast<float>(softest->volume));
        return;
    }
    const uint32_t source = takeSource();
    if (!source) return;
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    // The third of a frame has `together` at 2 and waits through `waits[1]`, 0.0054 seconds.
    if (together > 0) alSourceQueueBuffers(source, 1, &sound.buffer_->waits[together - 1]->name);
    alSourceQueueBuffers(source, 1, &sound.buffer_->name);
    alSourcef(source, AL_GAIN, static_cast<float>(volume));
    alSourcePlay(source);
    playing_.push_back({source, sound.buffer_, volume, frame_});
}
