#include "engine/sound/audio.h"

#include "engine/core/app.h"
#include "engine/sound/decoder.h"
#include "engine/sound/device.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace {
AudioService* current = nullptr;

std::unique_ptr<Decoder> openFile(const AudioService::Hooks& hooks, const std::string& uri) {
    std::string bytes, error = "no such file";
    std::unique_ptr<Decoder> decoder;
    if (hooks.read(uri, bytes)) decoder = Decoder::open(std::move(bytes), error);
    if (!decoder && hooks.warn) hooks.warn("no sound from " + uri + ": " + error);
    return decoder;
}
} // namespace

AudioService& audio() {
    assert(current && "the audio service is made before anything asks for it");
    return *current;
}

AudioService::AudioService(App& app, Hooks hooks, Output output)
    : sounds(std::make_shared<AudioDevice>(output == Output::card, rate),
             [this](const std::string& uri) { return openFile(hooks_, uri); }),
      device_(sounds.device()), hooks_(std::move(hooks)), previous_(std::exchange(current, this)) {
    frames_ = app.root()->onFrame([this](double, double delta) { frame(delta); });
}

AudioService::~AudioService() {
    frames_.cancel();
    current = previous_;
}

std::shared_ptr<SoundPool> AudioService::createPool() {
    return std::make_shared<SoundPool>(device_, sounds);
}

std::shared_ptr<AudioPlayer> AudioService::createPlayer(const std::string& uri) {
    auto player = std::make_shared<AudioPlayer>(device_, openFile(hooks_, uri));
    players_.push_back(player);
    return player;
}

void AudioService::feed() {
    // A few pieces for each frame: enough to get ahead, too little to be felt.
    constexpr int most = 3;
    std::erase_if(players_, [](const auto& player) { return player.expired(); });
    for (const auto& known : players_)
        if (const auto player = known.lock()) player->feed(most);
}

void AudioService::frame(double delta) {
    feed();
    if (!device_->isClock()) return;
    due_ += delta * rate;
    while (due_ >= 1) {
        const int frames = std::min(static_cast<int>(due_), rate / 20);
        due_ -= frames;
        heard_.resize(static_cast<size_t>(frames) * 2);
        device_->render(heard_.data(), frames);
        if (hear) hear(heard_);
        feed();
    }
}
