/*
 * Plays effects, voices and music, with the state of nearly all of it in the one `playing`.
 * playBgMusic notes what is wanted; fadeTo moves the level, and startMusic makes the wanted track
 * the heard one once the old has faded out. OnceSound keeps a player of its own, while
 * SoundGeneral plays through the shared general channel.
 */
#include "game/frame/audio.h"

#include "engine/sound/player.h"
#include "framework/log/log_manager.h"
#include "framework/media/audio_manager.h"
#include "framework/motion/transition.h"
#include "game/base/cache.h"
#include "game/frame/data.h"
#include "game/frame/director.h"

#include <cmath>
#include <map>

namespace {
constexpr double fadeTime = 2;

struct Playing {
    std::shared_ptr<AudioPlayer> channels[3], voice;
    std::string wanted, heard;               // music
    double volume = 0, level = 0;            // wanted, and now
    std::map<std::string, double> positions; // where tracks were left, in seconds
    Handle fade;
} playing;

const Agent& agent() {
    return GDirector().getRtAgent("audio");
}

std::shared_ptr<AudioPlayer> createPlayer(const std::string& file) {
    return audioManager().createPlayer("res://audio/sound/" + file);
}

void fadeTo(double volume, std::function<void()> done = nullptr) {
    // Starts from the level reached so far, so a fade that is cut doesn't jump: broken off at 40
    // on its way to 100, the next one begins at 40.
    playing.fade.cancel();
    playing.fade = transition::change(
        agent(), fadeTime, playing.level, volume,
        [](double level) {
            playing.level = level;
            audioManager().setMusicVOL(level);
        },
        std::move(done));
}

void startMusic() {
    // Reads what is wanted now, not when the fade began, so the last track asked for meanwhile is
    // the one that starts.
    playing.heard = playing.wanted;
    playing.level = 0;
    audioManager().setMusic("res://audio/music/" + playing.heard, 0);
    // A track that was never left has no entry yet; [] makes one of 0, its beginning.
    audioManager().setMusicSeek(playing.positions[playing.heard]);
    fadeTo(playing.volume);
}
} // namespace

namespace GameAudio {
void end() {
    playing.fade.cancel();
    playing = {};
}

void applySwitches() {
    const Value option = cache::getData("option");
    // A switch that was never kept reads as nothing and counts as on.
    audioManager().setSoundOn(option["sound"].isNothing() || option["sound"].truth());
    audioManager().setMusicOn(option["music"].isNothing() || option["music"].truth());
}

void playOneSound(const std::string& file, double volume) {
    audioManager().playSound("res://audio/sound/" + file, volume);
}

void play(Channel channel, const std::string& file, double volume, bool loop) {
    // Comes before the test for sound, so the old effect ends even if the new one isn't heard.
    stop(channel);
    if (!audioManager().isSoundHeard()) return;
    auto& player = playing.channels[static_cast<int>(channel)];
    print(Category::AUDIO, Level::DEBUG, "Play on:", file, " at ", volume, loop ? ", on and on" : "");
    player = createPlayer(file);
    player->setVolume(volume / 100);
    player->start(loop);
}

void stop(Channel channel) {
    playing.channels[static_cast<int>(channel)] = nullptr;
}

bool playOneMusic(const std::string& file, double volume) {
    if (!audioManager().isSoundHeard()) return false;
    if (playing.voice && playing.voice->state() != AudioPlayer::State::stopped) {
        print(Category::AUDIO, Level::DEBUG, "您说话太快了，歇歇吧~~~~~~");
        return true;
    }
    print(Category::AUDIO, Level::DEBUG, "Play One Music:", file, " at ", volume);
    playing.voice = createPlayer(file);
    playing.voice->setVolume(volume / 100);
    playing.voice->start();
    return false;
}

void stopPlayMusic() {
    playing.voice = nullptr;
}

// A track that plays already goes on, and fades to its new volume.
void playBgMusic(const std::string& file, double volume) {
    // Both are stored before any return, since startMusic reads them later. isLouder means any
    // change, also to a quieter volume.
    const bool isOther = std::exchange(playing.wanted, file) != file;
    const bool isLouder = std::exchange(playing.volume, volume) != volume;
    if (playing.heard.empty()) return startMusic();
    if (playing.heard == file) { // perhaps back before another one had begun
        // With A fading out for B, asking for A again replaces that fade, and the music rises from
        // where it is.
        if (isOther || isLouder) fadeTo(volume);
    } else if (isOther) {
        fadeTo(0, [] {
            // Must come before startMusic, which overwrites heard.
            playing.positions[playing.heard] = audioManager().getMusicTell();
            startMusic();
        });
    }
}
} // namespace GameAudio

double OnceSound::playMusicOnce(const std::string& file, std::function<void()> over) {
    stopOnceMusic();
    player_ = createPlayer(file);
    if (audioManager().isSoundHeard()) {
        print(Category::AUDIO, Level::DEBUG, "Play once:", file, " at 100");
        player_->start();
    }
    waiting_ = std::move(over);
    // waiting_ is emptied before the call, so an `over` that starts or stops a line isn't called
    // twice.
    if (waiting_) end_ = agent()->after(player_->length(), [this] { std::exchange(waiting_, nullptr)(); });
    return player_->length();
}

void OnceSound::stopOnceMusic() {
    end_.cancel();
    player_ = nullptr;
    if (const auto over = std::exchange(waiting_, nullptr)) over();
}

SoundGeneral::SoundGeneral(const std::string& name) {
    const Value& row = programData("audio.sound_general_manual")[name];
    file_ = row[1].text();
    loops_ = row[2].truth();
}

void SoundGeneral::play() {
    if (file_.empty() || (loops_ && isPlaying_)) return;
    GameAudio::play(GameAudio::Channel::general, file_, 100, loops_);
    isPlaying_ = true;
}

void SoundGeneral::stop() {
    if (std::exchange(isPlaying_, false)) GameAudio::stop(GameAudio::Channel::general);
}

std::function<void(double, double)> SoundGeneral::playBySpeed(const Agent& rtAgent, double threshold) {
    // Shared by the frame handler and the returned function, so neither depends on this object's
    // life.
    const auto way = std::make_shared<double>(0);
    rtAgent->onFrame([way, threshold, file = file_](double, double) {
        // With a threshold of 30, steps from 10 to 25 and from 25 to 5 add 15 and 20; the 35 give
        // one sound, and the 5 left over are dropped.
        if (*way < threshold) return;
        *way = 0;
        if (!file.empty()) GameAudio::playOneSound(file);
    });
    return [way](double from, double to) { *way += std::abs(to - from); };
}
