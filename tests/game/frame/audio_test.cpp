/*
 * Ear runs the game's audio on an app clock and looks at the samples the service produces, so the
 * tests judge by what would be heard. They ask for a sound, change pause or the sound setting, and
 * let hears() run the app for a while.
 */
#include "game/frame/audio.h"

#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/sound/audio.h"
#include "framework/log/log_manager.h"
#include "framework/media/audio_manager.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

namespace {
// Listens to what the game plays.
struct Ear {
    App app;
    LogManager log;
    AudioService service{app, {files::read, nullptr}, AudioService::Output::clock};
    AudioManager manager{app};
    bool heard = false;

    Ear() {
        // The sounds come from assets/ under the current folder, so the tests have to be started
        // from the folder that holds it.
        files::setRoots({std::filesystem::current_path().string() + "/assets/", files::roots().data});
        service.hear = [this](const std::vector<int16_t>& samples) {
            heard |=
                std::any_of(samples.begin(), samples.end(), [](int16_t one) { return std::abs(one) > 30; });
        };
    }
    // Runs before the members are destroyed, so GameAudio ends while manager, service and app are
    // still there.
    ~Ear() { GameAudio::end(); }

    bool hears() {
        app.run(0.05); // until the last change has settled
        // The listener has also been at work while the change settled; that must not count.
        heard = false;
        app.run(0.5);
        return heard;
    }
};
} // namespace

TEST_CASE("no effect begins to sound while it can't be heard") {
    Ear ear;
    const auto play = [] { GameAudio::play(GameAudio::Channel::animation, "sound_win.ogg", 100, true); };
    play();
    CHECK(ear.hears());
    ear.app.evPause();
    play();
    CHECK_FALSE(ear.hears());
    ear.app.evResume();
    CHECK_FALSE(ear.hears()); // nor later
    play();
    CHECK(ear.hears());
    ear.manager.setSoundOn(false);
    play();
    CHECK_FALSE(ear.hears());
}

TEST_CASE("a voice ends its line before it begins another") {
    Ear ear;
    // The answer is true while an earlier line is still going on, and false when there is none or
    // the request is dropped.
    const auto say = [] { return GameAudio::playOneMusic("sound_win.ogg"); };
    CHECK_FALSE(say());
    CHECK(say());
    CHECK(ear.hears());
    ear.app.evPause();
    CHECK_FALSE(say()); // dropped
    CHECK_FALSE(ear.hears());
    ear.app.evResume();
    CHECK(say()); // the first one goes on
    // Long enough for the line to end, after which say() can begin a new one.
    ear.app.run(20);
    CHECK_FALSE(ear.hears());
    CHECK_FALSE(say());
    GameAudio::stopPlayMusic();
    CHECK_FALSE(ear.hears());
    ear.manager.setSoundOn(false);
    CHECK_FALSE(say());
    CHECK_FALSE(ear.hears());
}
