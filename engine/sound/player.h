// Plays one sound file, decoding a little ahead.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

class AudioDevice;
class Decoder;

class AudioPlayer {
  public:
    // Without a decoder it stays silent.
    AudioPlayer(std::shared_ptr<AudioDevice> device, std::unique_ptr<Decoder> decoder);
    ~AudioPlayer();
    AudioPlayer(const AudioPlayer&) = delete;
    AudioPlayer& operator=(const AudioPlayer&) = delete;

    // From where it stands; after `stop` and at its end that is the beginning.
    void start(bool loop = false);
    void stop();
    void pause();
    void resume(); // only what was paused

    enum class State { stopped, playing, paused };
    State state() const { return state_; }

    void setVolume(double volume); // from 0 to 1
    // Seconds from the file's beginning.
    double tell() const;
    void seek(double seconds);
    double length() const;

  private:
    friend class AudioService;

    // On a silent device: so many seconds have been heard.
    void pass(double seconds);
    // The device has lost its card, or has one again: it goes on from where it was.
    void leaveCard();
    void takeCard();
    // Decodes for what has been heard, `most` pieces at once.
    void feed(int most);
    bool decodePiece();
    void empty();
    int64_t heard() const; // frames from the file's beginning

    struct Piece {
        uint32_t buffer;
        int64_t start; // frames from the file's beginning
        int frames;
    };

    std::shared_ptr<AudioDevice> device_;
    std::unique_ptr<Decoder> decoder_;
    uint32_t source_ = 0;
    double volume_ = 1;
    std::vector<uint32_t> free_;
    std::deque<Piece> queue_; // handed to the device
    std::vector<int16_t> samples_;
    int64_t next_ = 0; // the frame that is decoded next
    State state_ = State::stopped;
    bool loop_ = false;
};
