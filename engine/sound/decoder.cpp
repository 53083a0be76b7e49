/*
 * Turns the bytes of a whole sound file into 16 bit samples. Decoder::open looks at the first 12
 * bytes, makes a Wav or else an Ogg, and drops it again if its constructor has set an error. Both
 * constructors pass what they found to accept, and only then do rate, channels and frames have
 * their values. After that, read goes on from where the last read or seek left off.
 */
#include "engine/sound/decoder.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

// The error must be empty on entry, since the answer is whether it still is. Nothing is stored
// unless all three values fit, and seek relies on there being at least one frame.
bool Decoder::accept(int rate, int channels, int64_t frames, std::string& error) {
    if (rate < 4000 || rate > 192000)
        error = "a sampling rate of " + std::to_string(rate);
    else if (channels < 1 || channels > 2)
        error = std::to_string(channels) + " channels";
    else if (frames < 1)
        error = "no samples";
    else
        rate_ = rate, channels_ = channels, frames_ = frames;
    return error.empty();
}

namespace {
// Reads from memory as from a file.
struct Bytes {
    std::string data;
    size_t at = 0;

    static size_t read(void* to, size_t size, size_t count, void* self) {
        auto& bytes = *static_cast<Bytes*>(self);
        // Near the end it gives what is left, and at the end 0, as fread would.
        const size_t length = std::min(size * count, bytes.data.size() - bytes.at);
        std::memcpy(to, bytes.data.data() + bytes.at, length);
        bytes.at += length;
        return size ? length / size : 0;
    }
    static int seek(void* self, ogg_int64_t offset, int whence) {
        auto& bytes = *static_cast<Bytes*>(self);
        const auto size = static_cast<ogg_int64_t>(bytes.data.size());
        const ogg_int64_t from = whence == SEEK_SET   ? 0
                                 : whence == SEEK_CUR ? static_cast<ogg_int64_t>(bytes.at)
                                                      : size;
        // With 100 bytes and a place of 40, a move from there may be -40 to 60. The end itself is
        // allowed, as the Ogg library goes there to learn the length.
        if (offset < -from || offset > size - from) return -1;
        bytes.at = static_cast<size_t>(from + offset);
        return 0;
    }
    static long tell(void* self) { return static_cast<long>(static_cast<Bytes*>(self)->at); }
};

class Ogg final : public Decoder {
  public:
    Ogg(std::string data, std::string& error) : bytes_{std::move(data)} {
        // There is no function for closing: the bytes belong to this object, and the library only
        // keeps their address.
        const ov_callbacks calls{Bytes::read, Bytes::seek, nullptr, Bytes::tell};
        open_ = ov_open_callbacks(&bytes_, &file_, nullptr, 0, calls) == 0;
        if (!open_) {
            error = "no Ogg Vorbis";
            return;
        }
        const vorbis_info* info = ov_info(&file_, -1);
        accept(static_cast<int>(info->rate), info->channels, ov_pcm_total(&file_, -1), error);
    }
    ~Ogg() override {
        if (open_) ov_clear(&file_);
    }

    int read(int16_t* to, int most) override {
        const int frame = channels() * static_cast<int>(sizeof *to);
        int done = 0;
        while (done < most && !broken_) {
            int section = 0;
            // The library may give less than was asked for, hence the loop. It counts in bytes: in
            // stereo a frame has 4, so 4096 bytes are 1024 frames. The last numbers ask for
            // little-endian, signed samples of two bytes.
            const long got = ov_read(&file_, reinterpret_cast<char*>(to + done * channels()),
                                     (most - done) * frame, 0, static_cast<int>(sizeof *to), 1, &section);
            if (got == OV_HOLE) continue; // a damaged page; the next one may be whole
            broken_ = got < 0;
            // Samples of a section in another format are already in the buffer but are not
            // counted, so the caller doesn't play them.
            if (got <= 0 || !isSameKind(section)) break;
            done += static_cast<int>(got) / frame;
        }
        return done;
    }

    void seek(int64_t frame) override {
        if (!broken_) broken_ = ov_pcm_seek(&file_, std::clamp<int64_t>(frame, 0, frames() - 1)) != 0;
    }

  private:
    // A file may go on in another format.
    bool isSameKind(int section) {
        const vorbis_info* info = ov_info(&file_, section);
        return info && info->channels == channels() && info->rate == rate();
    }

    Bytes bytes_;
    OggVorbis_File file_{};
    bool open_ = false;
    bool broken_ = false; // the library crashes when it is asked again after a refusal
};

// Lowest byte first: 68, 172, 0, 0 gives 68 + 172 * 256 = 44100. Callers see to it that the bytes
// are there. The cast to uint8_t keeps bytes above 127 from turning negative.
uint32_t number(std::string_view bytes, size_t at, size_t size) {
    uint32_t value = 0;
    for (size_t i = 0; i < size; ++i)
        value |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[at + i])) << (8 * i);
    return value;
}

class Wav final : public Decoder {
  public:
    Wav(std::string data, std::string& error) : bytes_(std::move(data)) {
        const std::string_view file = bytes_;
        uint32_t kind = 0, channels = 0, rate = 0;
        // Chunks follow each other, each with a name and a length, at even places.
        for (size_t at = 12; at + 8 <= file.size();) {
            const std::string_view name = file.substr(at, 4);
            const size_t length = number(file, at + 4, 4);
            at += 8;
            if (name == "fmt " && length >= 16 && at + 16 <= file.size()) {
                kind = number(file, at, 2), channels = number(file, at + 2, 2),
                rate = number(file, at + 4, 4);
                // 16 bits give 2 and 8 give 1; 24 give 3, which is refused below.
                width_ = number(file, at + 14, 2) / 8;
            } else if (name == "data") {
                // substr stops at the end of the file, so a length that promises too much yields
                // the samples that are there. The format must have come before, as the search ends
                // here.
                samples_ = file.substr(at, length);
                break;
            }
            // A chunk of 5 bytes takes up 6.
            at += length + length % 2;
        }
        // The cap on the rate keeps it positive as an int and still too high for accept; the lower
        // bound on channels avoids dividing by zero. An incomplete last frame is dropped: 1001
        // bytes in 16 bit stereo make 250 frames.
        if (kind != 1 || (width_ != 1 && width_ != 2))
            error = "a WAV file of another kind than plain 8 or 16 bits";
        else if (accept(static_cast<int>(std::min(rate, 1u << 20)), static_cast<int>(channels),
                        static_cast<int64_t>(samples_.size() / width_ / std::max(channels, 1u)), error))
            return;
        samples_ = {};
    }

    int read(int16_t* to, int most) override {
        const int count = static_cast<int>(std::min<int64_t>(most, frames() - at_));
        // Samples of 8 bits are unsigned around 128: 0 becomes -32768, 128 becomes 0 and 255
        // becomes 32512. Those of 16 bits are read unsigned and wrap in the cast, so 65535 becomes
        // -1.
        for (int64_t i = at_ * channels(), end = (at_ + count) * channels(); i < end; ++i) {
            const uint32_t sample = number(samples_, static_cast<size_t>(i) * width_, width_);
            *to++ = static_cast<int16_t>(width_ == 1 ? (static_cast<int>(sample) - 128) * 256
                                                     : static_cast<int>(sample));
        }
        at_ += count;
        return count;
    }

    void seek(int64_t frame) override { at_ = std::clamp<int64_t>(frame, 0, frames() - 1); }

  private:
    // samples_ looks into this string, so it must neither change nor move.
    const std::string bytes_;
    std::string_view samples_;
    size_t width_ = 0; // bytes of a sample
    int64_t at_ = 0;
};
} // namespace

std::unique_ptr<Decoder> Decoder::open(std::string bytes, std::string& error) {
    error.clear();
    std::unique_ptr<Decoder> decoder;
    if (bytes.size() >= 12 && bytes.starts_with("RIFF") && bytes.compare(8, 4, "WAVE") == 0)
        decoder = std::make_unique<Wav>(std::move(bytes), error);
    else
        decoder = std::make_unique<Ogg>(std::move(bytes), error);
    if (!error.empty()) decoder = nullptr;
    return decoder;
}
