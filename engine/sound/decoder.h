// Sound files, decoded piece by piece: Ogg Vorbis and WAV of 8 or 16 bits.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

class Decoder {
  public:
    // The bytes of a whole file. None when they are no such file, and an error that says what was wrong.
    static std::unique_ptr<Decoder> open(std::string bytes, std::string& error);
    virtual ~Decoder() = default;

    int rate() const { return rate_; }         // frames a second
    int channels() const { return channels_; } // 1 or 2
    int64_t frames() const { return frames_; } // a frame is one sample of each channel
    double length() const { return static_cast<double>(frames_) / rate_; }

    // Up to `most` frames; fewer only at the end, which is also where a broken file breaks off.
    virtual int read(int16_t* to, int most) = 0;
    virtual void seek(int64_t frame) = 0;

  protected:
    // Says whether the game can play this.
    bool accept(int rate, int channels, int64_t frames, std::string& error);

  private:
    int rate_ = 1, channels_ = 1;
    int64_t frames_ = 0;
};
