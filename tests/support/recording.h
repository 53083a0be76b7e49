// What is heard, in a file to listen to and to measure.
#pragma once

#include "engine/sound/audio.h"

#include <cstdint>
#include <fstream>
#include <string>

class Recording {
  public:
    // Of a service with AudioOutput::clock, which the recording mustn't outlive.
    Recording(AudioService& service, const std::string& path)
        : service_(service), file_(path, std::ios::binary) {
        writeHead();
        service_.hear = [this](const std::vector<int16_t>& samples) {
            const size_t size = samples.size() * sizeof samples[0];
            file_.write(reinterpret_cast<const char*>(samples.data()), static_cast<std::streamsize>(size));
            size_ += static_cast<uint32_t>(size);
        };
    }
    ~Recording() {
        service_.hear = nullptr;
        file_.seekp(0);
        writeHead();
    }
    double seconds() const { return size_ / 4.0 / AudioService::rate; }
    Recording(const Recording&) = delete;
    Recording& operator=(const Recording&) = delete;

  private:
    // Of a WAV file with two channels of 16 bits.
    void writeHead() {
        constexpr uint32_t rate = AudioService::rate, frame = 4;
        const uint32_t head[] = {0x46464952, size_ + 36,   0x45564157,        0x20746d66, 16,   0x00020001,
                                 rate,       rate * frame, 16u << 16 | frame, 0x61746164, size_};
        file_.write(reinterpret_cast<const char*>(head), sizeof head);
    }

    AudioService& service_;
    std::ofstream file_;
    uint32_t size_ = 0;
};
