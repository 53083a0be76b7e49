/*
 * Plays one music track, a pool of effects and single players that their callers keep. What is
 * heard depends on `musicOn_`, `soundOn_` and `active_`, the last of which follows the app's pause
 * and resume events. The track and its volume are remembered in `music_` and `volume_` even while
 * there is no player, so that `goOn` can begin it later.
 */
#include "framework/media/audio_manager.h"

#include "engine/core/app.h"
#include "framework/log/log_manager.h"

#include <cassert>
#include <cmath>
#include <utility>

namespace {
AudioManager* current = nullptr;
// Effects aren't heard as loud as their volume says: the soft ones would get lost under the music.
constexpr double softness = 0.5;
} // namespace

AudioManager& audioManager() {
    assert(current && "the audio manager is made before anything asks for it");
    return *current;
}

AudioManager::AudioManager(App& app, bool mute)
    : pool_(audio().createPool()), mute_(mute), musicOn_(!mute), soundOn_(!mute),
      previous_(std::exchange(current, this)) {
    on(app.evPause, [this] { setActive(false); });
    on(app.evResume, [this] { setActive(true); });
}

AudioManager::~AudioManager() {
    // Right only when managers end in the reverse order of their making.
    current = previous_;
}

// True only when a player was started. The old player goes in any case, so after false `player_`
// is null and `goOn` knows that it has to begin anew.
bool AudioManager::change(bool loop) {
    if (player_) player_->stop();
    player_ = nullptr;
    if (!musicOn_ || !active_ || music_.empty()) return false;
    player_ = audio().createPlayer(music_);
    player_->setVolume(volume_ / 100);
    player_->start(loop);
    return true;
}

void AudioManager::setMusic(const std::string& uri, double volume) {
    if (uri == music_) return;
    music_ = uri;
    volume_ = volume;
    if (!change(true)) return;
    print(Category::DRAVIKPLUGIN, Level::DEBUG, "Play music:", uri);
}

void AudioManager::setOnceMusic(const std::string& uri) {
    music_ = uri;
    volume_ = 100;
    change(false);
}

void AudioManager::setMusicVOL(double volume) {
    volume_ = volume;
    if (player_) player_->setVolume(volume / 100);
}

double AudioManager::getMusicTell() const {
    return player_ ? player_->tell() : 0;
}

void AudioManager::setMusicSeek(double seconds) {
    if (player_) player_->seek(seconds);
}

void AudioManager::pause() {
    if (player_) player_->pause();
}

void AudioManager::resume() {
    if (player_) player_->resume();
}

void AudioManager::goOn() {
    if (player_)
        player_->resume();
    else
        change(true);
}

void AudioManager::setMusicOn(bool on) {
    // The order counts: a muted run never changes the switch, and in the background the new value
    // is stored but not acted on until `setActive` brings the game back.
    if (mute_ || std::exchange(musicOn_, on) == on || !active_) return;
    if (on)
        goOn();
    else
        pause();
}

void AudioManager::setActive(bool active) {
    if (std::exchange(active_, active) == active) return;
    for (const auto& one : followed_)
        if (const auto player = one.lock()) active ? player->resume() : player->pause();
    // The followed players were handled above, whatever the music switch says.
    if (!musicOn_) return;
    if (active)
        goOn();
    else
        pause();
}

void AudioManager::playSound(const std::string& uri, double volume) {
    if (!isSoundHeard()) return;
    print(Category::DRAVIKPLUGIN, Level::DEBUG, "Play sound:", uri, " at ", volume);
    pool_->prepare(uri);
    // The exponent is a square root, which lifts the soft effects: 25 percent plays at 0.5, while
    // 100 percent stays at 1.
    pool_->play(uri, std::pow(volume / 100, softness));
}

std::shared_ptr<AudioPlayer> AudioManager::createPlayer(const std::string& uri) {
    const auto player = audio().createPlayer(uri);
    // The list holds weak references, so it is the caller's pointer that keeps a player alive.
    // Dead entries are cleared here, or the list would grow with each sound.
    std::erase_if(followed_, [](const auto& one) { return one.expired(); });
    followed_.push_back(player);
    return player;
}

std::shared_ptr<SoundPool> AudioManager::resetSoundPool() {
    pool_ = audio().createPool();
    return pool_;
}
