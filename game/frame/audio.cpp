#include "game/frame/audio.h"

#include "engine/sound/audio.h"
#include "engine/sound/player.h"
#include "framework/media/audio_manager.h"
#include "framework/motion/transition.h"
#include "game/base/cache.h"
#include "game/frame/director.h"

#include <map>

namespace {
constexpr double fadeTime = 2;

struct Playing {
    std::shared_ptr<AudioPlayer> channels[3];
    std::string music;                       // the track that is wanted
    std::map<std::string, double> positions; // where the others were left
    Handle fade;
} playing;

std::string soundUri(const std::string& file) {
    return "res://audio/sound/" + file;
}
const Agent& agent() {
    return GDirector().getRtAgent("audio");
}

void startMusic(double volume) {
    audioManager().setMusic("res://audio/music/" + playing.music, 0);
    audioManager().setMusicSeek(playing.positions[playing.music]);
    playing.fade =
        transition::change(agent(), fadeTime, 0, volume, [](double v) { audioManager().setMusicVOL(v); });
}
} // namespace

namespace GameAudio {
void applySwitches() {
    const Value option = cache::getData("option");
    audioManager().setSoundOn(option["sound"].isNothing() || option["sound"].truth());
    audioManager().setMusicOn(option["music"].isNothing() || option["music"].truth());
}

void playOneSound(const std::string& file, double volume) {
    audioManager().playSound(soundUri(file), volume);
}

void play(Channel channel, const std::string& file, double volume, bool loop) {
    stop(channel);
    if (!audioManager().isSoundOn()) return;
    auto& player = playing.channels[static_cast<int>(channel)];
    player = audio().createPlayer(soundUri(file));
    player->setVolume(volume / 100);
    player->start(loop);
}

void stop(Channel channel) {
    playing.channels[static_cast<int>(channel)] = nullptr;
}

void playBgMusic(const std::string& file, double volume) {
    const std::string before = std::exchange(playing.music, file);
    if (before == file) return;
    playing.fade.cancel();
    if (before.empty()) return startMusic(volume);
    playing.fade = transition::change(
        agent(), fadeTime, volume, 0, [](double v) { audioManager().setMusicVOL(v); },
        [before, volume] {
            playing.positions[before] = audioManager().getMusicTell();
            startMusic(volume);
        });
}

void end() {
    playing = {};
}
} // namespace GameAudio

double OnceSound::play(const std::string& file) {
    stop();
    player_ = audio().createPlayer(soundUri(file));
    player_->start();
    over_ = agent()->after(player_->length(), [this] { evPlayOver(); });
    return player_->length();
}

void OnceSound::stop() {
    over_.cancel();
    player_ = nullptr;
}
