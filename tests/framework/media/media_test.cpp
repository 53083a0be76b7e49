/*
 * Plays sounds, loads files and sums up memory against a running app, then checks what came of it.
 * Fixture puts the pieces together: a log whose lines are kept, and an audio service whose samples
 * are listened to. A test changes something, lets time pass with app.run, app.frame or a helper
 * that does so, and then looks at the sound, the log lines or what the callbacks noted.
 */
#include "engine/core/app.h"
#include "engine/sound/audio.h"
#include "engine/view/presentations.h"
#include "framework/log/log_manager.h"
#include "framework/media/audio_manager.h"
#include "framework/media/loading.h"
#include "framework/media/memory.h"
#include "framework/media/osevent.h"
#include "tests/support/screen.h"

#include <doctest/doctest.h>

#include <fstream>

namespace {
const std::string music = "res://assets/audio/music/music_lobby.ogg";
const std::string button = "res://assets/audio/sound/sound_button.ogg";
const std::string win = "res://assets/audio/sound/sound_win.ogg";

struct Lines : Appender {
    std::vector<std::string> all;
    void append(const std::string& line) override { all.push_back(line); }
    int count(const std::string& part) const {
        return static_cast<int>(std::count_if(
            all.begin(), all.end(), [&](const std::string& line) { return line.find(part) != line.npos; }));
    }
};

struct Fixture : Screen {
    LogManager log;
    std::shared_ptr<Lines> lines = std::make_shared<Lines>();
    AudioService service{app, {files::read, nullptr}, AudioService::Output::clock};
    bool heard = false;

    Fixture() {
        log.addAppender(lines, "test", false);
        // The first root becomes the working directory, so the test has to start where assets/
        // lies; the data root stays as it was.
        files::setRoots({std::filesystem::current_path().string() + "/", files::roots().data});
        service.hear = [this](const std::vector<int16_t>& samples) {
            // Samples up to 30, about a thousandth of full scale, pass for silence. One louder
            // sample is enough, and heard then stays true until listen resets it.
            for (const int16_t sample : samples) heard = heard || std::abs(sample) > 30;
        };
    }
    // Tells whether there was sound in the given time. The call itself moves the app on, by 0.35 s
    // at the default, and music that plays moves on with it.
    bool listen(double seconds = 0.3) {
        app.run(0.05); // until the last change has settled
        heard = false;
        app.run(seconds);
        return heard;
    }
};
} // namespace

TEST_CASE_FIXTURE(Fixture, "music obeys its switch and the background, and goes on where it stood") {
    AudioManager manager(app);
    manager.setMusic(music, 50);
    app.run(2);
    manager.setMusic(music, 100); // the same: nothing happens
    // Approx allows 0.05 * (1 + 2), about 0.15 s, so a restart by the second setMusic, which would
    // put the place back to 0, fails here.
    CHECK(manager.getMusicTell() == doctest::Approx(2).epsilon(0.05));
    CHECK(listen());
    CHECK(lines->count("Play music:") == 1);

    struct {
        const char* how;
        std::function<void()> off, on;
    } const cases[] = {
        {"switch", [&] { manager.setMusicOn(false); }, [&] { manager.setMusicOn(true); }},
        {"background", [&] { app.evPause(); }, [&] { app.evResume(); }},
        {"switched off in the background", [&] { app.evPause(), manager.setMusicOn(false), app.evResume(); },
         [&] { manager.setMusicOn(true); }},
    };
    for (const auto& one : cases) {
        INFO(one.how);
        // At first about 2.35 s: 2 from run and 0.35 from listen. The silent listen below takes
        // another 0.35 s, which is more than Approx allows, so music that ran on unheard would be
        // noticed.
        const double place = manager.getMusicTell();
        one.off();
        CHECK_FALSE(listen());
        one.on();
        CHECK(manager.getMusicTell() == doctest::Approx(place).epsilon(0.05));
        CHECK(listen());
    }
    // Even the piece that is playing starts over with setOnceMusic, whereas setMusic left it
    // alone.
    manager.setOnceMusic(music);
    CHECK(manager.getMusicTell() < 0.1);
    manager.setMusic("");
    CHECK_FALSE(listen());
}

TEST_CASE_FIXTURE(Fixture,
                  "what can't be heard yet is remembered if it is music, and dropped if it is an effect") {
    AudioManager manager(app);
    manager.setMusicOn(false);
    manager.setMusic(music, 0);
    CHECK_FALSE(listen());
    app.evPause();
    manager.setMusicOn(true);
    manager.playSound(button);
    CHECK_FALSE(listen());
    app.evResume();
    CHECK_FALSE(listen()); // as soft as it was asked for
    manager.setMusicVOL(100);
    CHECK(listen(1));
    CHECK(manager.getMusicTell() > 1);

    manager.setMusicOn(false);
    CHECK_FALSE(listen());
    // The music is off, so what is heard next can only be the effect: the music switch doesn't
    // touch it.
    manager.playSound(button);
    CHECK(listen());
    manager.setSoundOn(false);
    manager.playSound(button);
    // Three calls to playSound, one line: the first came in the background, the last with the
    // sound switched off.
    CHECK(lines->count("Play sound:") == 1);
}

TEST_CASE_FIXTURE(Fixture, "a muted run stays mute") {
    AudioManager manager(app, true);
    manager.setMusicOn(true);
    manager.setSoundOn(true);
    manager.setMusic(music);
    manager.playSound(button);
    CHECK_FALSE(manager.isMusicOn());
    CHECK_FALSE(manager.isSoundOn());
    CHECK_FALSE(listen());
}

TEST_CASE_FIXTURE(Fixture, "a list is loaded over frames, and the next one takes its place") {
    Loading loading(app);
    const std::string missing = "res://assets/none.png";
    std::vector<std::string> told;
    // Starts a list and gives back how many of its files addLoad counted. The caller has to empty
    // told between two calls, or the "done" of the last list fails the check after the first
    // frame.
    const auto load = [&](const std::vector<std::string>& list) {
        const int count = loading.addLoad(list);
        loading.checkLoaded([&] { told.push_back("done"); },
                            [&](const MediaResource& one) { told.push_back(one.uri()); });
        app.frame(1.0 / 60);
        CHECK(std::count(told.begin(), told.end(), "done") == 0);
        app.run(1);
        return count;
    };
    CHECK(load({"assets/audio/sound/sound_button.ogg", win, missing, "res://a.PNG"}) == 3);
    CHECK(std::exchange(told, {}) == std::vector<std::string>{button, win, missing, "done"});
    CHECK(lines->count("could not be loaded: " + missing) == 1);
    CHECK(lines->count("Unknown extension: .PNG") == 1);

    // win is still loaded from the list before, so only music counts. button isn't on this list
    // and is unloaded.
    CHECK(load({win, music}) == 1);
    CHECK(std::exchange(told, {}) == std::vector<std::string>{music, "done"});
    CHECK_FALSE(service.sounds.get(button)->isLoaded());
    CHECK(load({win}) == 0);
    CHECK(std::exchange(told, {}) == std::vector<std::string>{"done"});
    loading.unCache();
    CHECK(loading.addLoad({win}) == 1);
}

TEST_CASE_FIXTURE(Fixture,
                  "pictures are decoded beside the program, and come with the same frame on every machine") {
    std::vector<std::string> uris;
    for (int i = 0; i < 12; ++i) {
        uris.push_back("data://" + std::to_string(i) + ".png");
        writePicture(files::path(uris.back()), 400, 300,
                     std::vector<uint8_t>(400 * 300 * 4, static_cast<uint8_t>(i)));
    }
    CHECK(files::write("data://5.png", "no picture") == "");
    Loading loading(app);
    CHECK(loading.addLoad(uris) == 12);
    std::vector<int> frames;
    int frame = 0;
    loading.checkLoaded(nullptr, [&](const MediaResource&) { frames.push_back(frame); });
    for (; frame < 20; ++frame) app.frame(1.0 / 60);
    // Counted from 0: ten are told within frame 5 and two within frame 10, the broken one among
    // them, however long the decoding took.
    CHECK(frames == std::vector<int>{5, 5, 5, 5, 5, 5, 5, 5, 5, 5, 10, 10});
    CHECK(display.textures.get(uris[0])->getSize().width == 400);
    CHECK(lines->count("could not be loaded: data://5.png") == 1);
}

TEST_CASE_FIXTURE(Fixture, "what the screen before showed goes while the next one is seen, unless that shows it, too") {
    Loading loading(app);
    const TexturePtr old = display.textures.get(draw("old.png", {"rg"}));
    const TexturePtr shown = display.textures.get(draw("shown.png", {"gr"}));
    const NodePtr before = newImage(stage, old->uri()), both = newImage(stage, shown->uri());
    frame();
    loading.addLoad({});
    loading.checkLoaded(nullptr);
    app.run(0.1);
    before->remove();
    frame();
    CHECK(old->isLoaded()); // the way back may be a short one
    app.run(6);
    CHECK_FALSE(old->isLoaded());
    CHECK(shown->isLoaded());
}

TEST_CASE_FIXTURE(Fixture, "a loading screen that goes away in the middle hears no more") {
    Loading loading(app);
    loading.addLoad({button, win});
    int told = 0;
    // Declared first because the callback cancels through it. Without the cancel told would reach
    // 3: two files and the end.
    Handle handle;
    handle = loading.checkLoaded([&] { ++told; }, [&](const MediaResource&) { ++told, handle.cancel(); });
    app.run(1);
    CHECK(told == 1);
}

TEST_CASE_FIXTURE(Fixture, "loaded memory is summed by kind, told and reported") {
    Memory memory(app);
    int told = 0;
    memory.on(memory.evRes, [&](const Memory::Sums&, double, const Memory::Sums&) { ++told; });
    const SoundPtr one = service.sounds.get(button), two = service.sounds.get(win);
    one->load(), two->load();
    CHECK(memory.total() == static_cast<double>(one->bytes() + two->bytes()));
    CHECK(memory.counts().at("audio") == 2);
    two->unload();
    CHECK(memory.bytes().at("audio") == static_cast<double>(one->bytes()));
    CHECK(told == 3);
    app.run(26);
    CHECK(lines->count("Memory:") == 3);
    CHECK(lines->count("total") == 3);
    CHECK(Memory(app).total() == memory.total()); // whoever asks late hears of all

    newImage(stage, draw("one.png", {"rg"}));
    frame();
    loseContext(); // and every picture is loaded once more
    frame();
    // The running sum has seen the picture load twice, the new one counts what is there now; they
    // would differ if a reload were added on top.
    CHECK(Memory(app).total() == memory.total());
}

TEST_CASE("a relayed event ends with its agent") {
    App app;
    const Agent agent = app.root()->createAgent(), other = app.root()->createAgent();
    int told = 0;
    osEvent::relay(agent, app.evPause)->add([&] { told += 1; });
    osEvent::relay(other, app.evPause)->add([&] { told += 10; });
    app.evPause();
    agent->remove();
    app.evPause();
    // 11 from the first pause, 10 from the second; a relay that outlived its agent would make it
    // 22.
    CHECK(told == 21);
}
