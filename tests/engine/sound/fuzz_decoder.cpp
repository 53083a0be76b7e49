/*
 * Feeds the decoder each input twice: as a file of its own, which is mostly refused early, and as
 * damage done to a real Ogg file, which gets deeper. The damaged copy has its page sums made anew
 * before it is played. Results are not compared: a run fails by crashing.
 */
#include "engine/sound/decoder.h"

#include <cstddef>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

namespace {
// Every page carries a sum over itself: without it, no damage would reach the decoder.
void signPages(std::string& ogg) {
    // A page header has 27 fixed bytes, with the sum at 22 to 25, so a page too short for them
    // ends the loop. So does npos after the last page.
    for (size_t at = ogg.find("OggS"); at != ogg.npos && at + 27 < ogg.size();) {
        const size_t next = ogg.find("OggS", at + 4);
        const size_t end = std::min(next, ogg.size());
        // The sum is taken with its own field at zero.
        for (size_t i = 0; i < 4; ++i) ogg[at + 22 + i] = 0;
        uint32_t sum = 0;
        for (size_t i = at; i < end; ++i) {
            sum ^= static_cast<uint32_t>(static_cast<uint8_t>(ogg[i])) << 24;
            for (int bit = 0; bit < 8; ++bit) sum = (sum << 1) ^ (sum >> 31 ? 0x04C11DB7u : 0);
        }
        for (size_t i = 0; i < 4; ++i) ogg[at + 22 + i] = static_cast<char>(sum >> (8 * i));
        at = next;
    }
}

void play(std::string bytes) {
    std::string error;
    const auto decoder = Decoder::open(std::move(bytes), error);
    if (!decoder) return;
    // Room for 4096 samples of each channel, as read() counts them per channel.
    std::vector<int16_t> samples(static_cast<size_t>(4096 * decoder->channels()));
    for (int i = 0; i < 8 && decoder->read(samples.data(), 4096) == 4096; ++i) {
    }
    // The middle, beyond the end, and before the start.
    for (const int64_t place : {decoder->frames() / 2, decoder->frames() * 2, int64_t{-5}}) {
        decoder->seek(place);
        decoder->read(samples.data(), 4096);
    }
}

std::string load(const char* path) {
    std::ostringstream bytes;
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    return bytes.str();
}
} // namespace

// The input itself, and a real file with the input's bytes put into it: three say where, one what.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    play(std::string(reinterpret_cast<const char*>(data), size));
    // Loaded once, by a path relative to the working directory. If it can't be read it is empty,
    // and the loop below is skipped, which also avoids a division by zero.
    static const std::string whole = load("assets/audio/sound/sound_button.ogg");
    std::string damaged = whole;
    // The bytes 1, 2, 0, 9 put a 9 at 1 + 2 * 256 = 513, wrapped to the file's length.
    for (size_t i = 0; i + 3 < size && !damaged.empty(); i += 4)
        damaged[(data[i] | data[i + 1] << 8 | data[i + 2] << 16) % damaged.size()] =
            static_cast<char>(data[i + 3]);
    signPages(damaged);
    play(std::move(damaged));
    return 0;
}
