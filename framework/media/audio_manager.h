// One track of music and all sound effects, under the player's two switches.
#pragma once

#include "engine/core/removable.h"
#include "engine/sound/audio.h"

#include <memory>
#include <string>
#include <vector>

// The program has one, made after the app and the audio service. It falls silent while the game is in the
// background. Volumes are percent.
class AudioManager : public Removable {
  public:
    // With `mute` both switches stay off for the whole run.
    explicit AudioManager(App& app, bool mute = false);
    ~AudioManager() override;

    // Loops. The track that plays goes on as it is, and so does its volume. An empty URI ends it. While music
    // can't be heard the track is remembered, and begins when it can.
    void setMusic(const std::string& uri, double volume = 100);
    // Once, always from its beginning.
    void setOnceMusic(const std::string& uri);
    void setMusicVOL(double volume);
    double getMusicTell() const; // seconds
    void setMusicSeek(double seconds = 0);
    void pause();
    void resume();

    void setMusicOn(bool on);
    bool isMusicOn() const { return musicOn_; }
    void setSoundOn(bool on) { soundOn_ = on && !mute_; }
    bool isSoundOn() const { return soundOn_; }
    // Switched on, and the game is in front: what begins at another time is dropped.
    bool isSoundHeard() const { return soundOn_ && active_; }

    void playSound(const std::string& uri, double volume = 100);
    // A sound that somebody follows, and keeps: it stands still while the game is in the background.
    std::shared_ptr<AudioPlayer> createPlayer(const std::string& uri);
    // Decodes it ahead of its use.
    void prepareSound(const std::string& uri) { pool_->prepare(uri); }
    // Lets go of all that was prepared.
    std::shared_ptr<SoundPool> resetSoundPool();
    const std::shared_ptr<SoundPool>& getSoundPool() const { return pool_; }

  private:
    void setActive(bool active);
    // Ends the track that plays; begins the current one if it may be heard.
    bool change(bool loop);
    void goOn();

    std::shared_ptr<SoundPool> pool_;
    std::shared_ptr<AudioPlayer> player_; // none while nothing was begun
    std::vector<std::weak_ptr<AudioPlayer>> followed_;
    std::string music_;
    double volume_ = 100; // of the music, also while it can't be heard
    const bool mute_;
    bool musicOn_, soundOn_, active_ = true;
    AudioManager* previous_;
};

// The audio manager that runs. There is none before main or the test has made it.
AudioManager& audioManager();
