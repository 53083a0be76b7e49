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

TEST_CASE("no effect begins to sound while it can't be heard") {
    App app;
    LogManager log;
    AudioService service(app, {files::read, nullptr}, AudioService::Output::clock);
    AudioManager manager(app);
    files::setRoots({std::filesystem::current_path().string() + "/assets/", files::roots().data});
    bool heard = false;
    service.hear = [&](const std::vector<int16_t>& samples) {
        heard |= std::any_of(samples.begin(), samples.end(), [](int16_t one) { return std::abs(one) > 30; });
    };
    const auto hears = [&] {
        app.run(0.05); // until the last change has settled
        heard = false;
        app.run(0.5);
        return heard;
    };
    const auto play = [] { GameAudio::play(GameAudio::Channel::animation, "sound_win.ogg", 100, true); };
    play();
    CHECK(hears());
    app.evPause();
    play();
    CHECK_FALSE(hears());
    app.evResume();
    CHECK_FALSE(hears()); // nor later
    play();
    CHECK(hears());
    manager.setSoundOn(false);
    play();
    CHECK_FALSE(hears());
    GameAudio::end();
}
