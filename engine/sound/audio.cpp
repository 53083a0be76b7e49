/*
 * Ties sounds, pools and players to one AudioDevice and moves them on once a frame. Each frame
 * first follows the card, then updates the pools, then either lets silent players pass the time or
 * feeds them. On the app's clock it also renders the sound that is due and hands it to hear. Pools
 * and players belong to their callers; here they are only held weakly.
 */
#include "engine/sound/audio.h"

#include "engine/core/app.h"
#include "engine/sound/decoder.h"
#include "engine/sound/device.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace {
AudioService* current = nullptr;

// Those that are still held.
template <class T, class F> void each(std::vector<std::weak_ptr<T>>& list, F f) {
    std::erase_if(list, [](const auto& one) { return one.expired(); });
    // Goes by index and asks for the size anew, so f may add to the list.
    for (size_t i = 0; i < list.size(); ++i)
        if (const auto one = list[i].lock()) f(*one);
}
} // namespace

AudioService& audio() {
    assert(current && "the audio service is made before anything asks for it");
    return *current;
}

// Members are made in the order the class declares them, so sounds gets the hooks before hooks_
// takes them. Services may nest, but must end in reverse order for current to be right.
AudioService::AudioService(App& app, Hooks hooks, Output output)
    : sounds(std::make_shared<AudioDevice>(output, rate), hooks), device_(sounds.device()),
      hooks_(std::move(hooks)), previous_(std::exchange(current, this)) {
    frames_ = app.root()->onFrame([this](double, double delta) { frame(delta); });
    resuming_ = app.evResume.add([this] { device_->expect(); }); // the call may be over
}

AudioService::~AudioService() {
    frames_.cancel();
    resuming_.cancel();
    current = previous_;
}

std::shared_ptr<SoundPool> AudioService::createPool() {
    auto pool = std::make_shared<SoundPool>(device_, sounds);
    pools_.push_back(pool);
    return pool;
}

std::shared_ptr<AudioPlayer> AudioService::createPlayer(const std::string& uri) {
    std::string bytes, error = "no such file";
    std::unique_ptr<Decoder> decoder;
    // The first text of error stands only when reading fails; open clears it.
    if (hooks_.read(uri, bytes)) decoder = Decoder::open(std::move(bytes), error);
    if (!decoder) sounds.warn(uri, error);
    auto player = std::make_shared<AudioPlayer>(device_, std::move(decoder));
    players_.push_back(player);
    return player;
}

void AudioService::feed() {
    // A few pieces for each frame: enough to get ahead, too little to be felt.
    each(players_, [](AudioPlayer& player) { player.feed(3); });
}

// After a call, or with other headphones, music goes on where it would be, and effects are heard again.
void AudioService::followCard() {
    const AudioDevice::Card card = device_->follow();
    if (card == AudioDevice::Card::same) return;
    each(pools_, [](SoundPool& pool) { pool.hush(); });
    sounds.each([](Sound& sound) { sound.unload(); });
    each(players_, [&](AudioPlayer& player) {
        if (card == AudioDevice::Card::lost)
            player.leaveCard();
        else
            player.takeCard();
    });
}

void AudioService::frame(double delta) {
    followCard();
    each(pools_, [](SoundPool& pool) { pool.update(); });
    if (device_->isSilent()) return each(players_, [&](AudioPlayer& player) { player.pass(delta); });
    feed();
    if (!device_->isClock()) return;
    due_ += delta * rate;
    // A frame of 0.016 s makes 705.6 due: 705 are rendered and 0.6 stays for the next. Pieces are
    // at most 2205 long, a twentieth of a second, and players are fed after each, so a long frame
    // doesn't drain them.
    while (due_ >= 1) {
        const int frames = std::min(static_cast<int>(due_), rate / 20);
        due_ -= frames;
        heard_.resize(static_cast<size_t>(frames) * 2);
        device_->render(heard_.data(), frames);
        if (hear) hear(heard_);
        feed();
    }
}
