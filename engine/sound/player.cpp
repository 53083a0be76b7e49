/*
 * Plays a sound file through a device source by keeping short decoded pieces queued on it, or just
 * counts frames when the device is silent. A buffer goes from `free_` into `queue_` with its
 * samples and comes back once it has been heard. `next_` is the place in the file for both ways,
 * so a lost or regained card keeps the position. While it plays, `feed` or `pass` has to be called
 * again and again, as `start` and `seek` ask for two pieces at most.
 */
#include "engine/sound/player.h"

#include "engine/sound/decoder.h"
#include "engine/sound/device.h"

#include <AL/al.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
// Two seconds are ready, so that a screen that loads does not tear the music; one piece costs a frame next to
// nothing.
constexpr int pieces = 40;
// In seconds: at 44100 Hz a piece has 2205 frames, which is 4410 samples in stereo.
constexpr double pieceLength = 0.05;
} // namespace

AudioPlayer::AudioPlayer(std::shared_ptr<AudioDevice> device, std::unique_ptr<Decoder> decoder)
    : device_(std::move(device)), decoder_(std::move(decoder)) {
    takeCard();
}

void AudioPlayer::takeCard() {
    if (!decoder_ || device_->isSilent()) return;
    source_ = device_->newSource();
    // The decoder is kept here, because `pass` needs its rate and length to count on without a
    // card.
    if (device_->isSilent()) return; // the card hasn't opened
    // The card works but gives no source. Without its decoder the player has length 0 and `start`
    // no longer sets it playing.
    if (!source_) {
        decoder_ = nullptr;
        state_ = State::stopped;
        return;
    }
    alSourcei(source_, AL_SOURCE_RELATIVE, AL_TRUE);
    setVolume(volume_);
    for (int i = 0; i < pieces; ++i)
        if (const uint32_t buffer = device_->newBuffer()) free_.push_back(buffer);
    samples_.resize(static_cast<size_t>(decoder_->rate() * pieceLength) *
                    static_cast<size_t>(decoder_->channels()));
    decoder_->seek(next_);
}

AudioPlayer::~AudioPlayer() {
    leaveCard();
}

void AudioPlayer::leaveCard() {
    if (!source_) return;
    // Taken before `empty` clears the queue it is counted from. `empty` also detaches the buffers,
    // since OpenAL refuses to delete one that is still attached.
    next_ = heard();
    empty();
    alDeleteSources(1, &source_);
    alDeleteBuffers(static_cast<ALsizei>(free_.size()), free_.data());
    free_.clear();
    source_ = 0;
}

void AudioPlayer::empty() {
    if (!source_) return;
    alSourceStop(source_);
    alSourcei(source_, AL_BUFFER, 0);
    for (const Piece& piece : queue_) free_.push_back(piece.buffer);
    queue_.clear();
}

void AudioPlayer::start(bool loop) {
    loop_ = loop;
    if (!decoder_ || state_ == State::playing) return;
    state_ = State::playing;
    feed(2);
}

void AudioPlayer::stop() {
    // Comes first, or `seek` would find it playing and queue new pieces.
    state_ = State::stopped;
    seek(0);
}

void AudioPlayer::pause() {
    if (state_ != State::playing) return;
    state_ = State::paused;
    if (source_) alSourcePause(source_);
}

void AudioPlayer::resume() {
    if (state_ == State::paused) start(loop_);
}

void AudioPlayer::setVolume(double volume) {
    volume_ = std::clamp(volume, 0.0, 1.0);
    if (source_) alSourcef(source_, AL_GAIN, static_cast<float>(volume_));
}

double AudioPlayer::length() const {
    return decoder_ ? decoder_->length() : 0;
}

int64_t AudioPlayer::heard() const {
    if (queue_.empty()) return next_;
    // Counts from the first piece that the device still has.
    ALint passed = 0;
    alGetSourcei(source_, AL_SAMPLE_OFFSET, &passed);
    size_t i = 0;
    while (i + 1 < queue_.size() && passed >= queue_[i].frames) passed -= queue_[i++].frames;
    // A looped piece may run past the end of the file: of 1000 frames, 150 into a piece that
    // starts at 900 is frame 50.
    return (queue_[i].start + passed) % decoder_->frames();
}

double AudioPlayer::tell() const {
    return decoder_ ? static_cast<double>(heard() % decoder_->frames()) / decoder_->rate() : 0;
}

void AudioPlayer::seek(double seconds) {
    if (!decoder_) return;
    empty();
    const double last = static_cast<double>(decoder_->frames() - 1);
    next_ = static_cast<int64_t>(std::clamp(seconds * decoder_->rate(), 0.0, last));
    decoder_->seek(next_);
    if (state_ == State::playing) feed(2);
}

bool AudioPlayer::decodePiece() {
    const int most = static_cast<int>(samples_.size()) / decoder_->channels();
    const int64_t start = next_;
    int done = 0;
    // Fills one piece across the seam of a loop. With 3000 frames, room for 2205 and `next_` at
    // 2000, it reads 1000, goes back to 0 and reads 1205 more. Without a loop the last piece is
    // simply shorter.
    for (bool turned = false; done < most;) {
        const int got = decoder_->read(samples_.data() + done * decoder_->channels(), most - done);
        done += got;
        next_ += got;
        if (done == most) break;
        // A file that gives nothing at all must not hold us here.
        if (!loop_ || (turned && got == 0)) break;
        decoder_->seek(next_ = 0);
        turned = true;
    }
    if (done == 0) return false;
    const ALuint buffer = free_.back();
    free_.pop_back();
    alBufferData(buffer, decoder_->channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples_.data(),
                 done * decoder_->channels() * static_cast<int>(sizeof samples_[0]), decoder_->rate());
    alSourceQueueBuffers(source_, 1, &buffer);
    queue_.push_back({buffer, start, done});
    return true;
}

void AudioPlayer::pass(double seconds) {
    if (state_ != State::playing) return;
    next_ += static_cast<int64_t>(std::llround(seconds * decoder_->rate()));
    if (next_ < decoder_->frames()) return;
    if (loop_)
        next_ %= decoder_->frames();
    else
        stop();
}

void AudioPlayer::feed(int most) {
    if (state_ != State::playing || !source_) return;
    ALint heard = 0;
    alGetSourcei(source_, AL_BUFFERS_PROCESSED, &heard);
    // OpenAL gives processed buffers back in the order they were queued, so the front of `queue_`
    // is the same piece.
    for (; heard > 0 && !queue_.empty(); --heard) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(source_, 1, &buffer);
        free_.push_back(buffer);
        queue_.pop_front();
    }
    while (most-- > 0 && !free_.empty() && decodePiece()) {
    }
    // Nothing is left to hear and nothing more came from the decoder: the end of the file.
    if (queue_.empty()) {
        stop();
        return;
    }
    // New, paused, or run dry while the program was held up.
    ALint state = 0;
    alGetSourcei(source_, AL_SOURCE_STATE, &state);
    // Playing a source that already plays would begin its queue again, hence the question before.
    if (state != AL_PLAYING) alSourcePlay(source_);
}
