/*
 * Plays generated sounds through the AudioService and checks what comes out. Fixture serves files
 * from a map and has the sound made on the app's clock, so app.run() produces exact stretches of
 * samples, which the hear callback catches. Card uses the real OpenAL output instead, and waits in
 * real time. Two OpenAL functions are replaced here, so that isCardThere can take the card away
 * and give it back; the last case turns to the decoder alone and its reasons for refusing a file.
 */
#include "engine/core/app.h"
#include "engine/sound/audio.h"
#include "engine/sound/decoder.h"
#include "engine/sound/device.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <fstream>
#include <map>
#include <numbers>
#include <sstream>
#include <thread>

namespace {
// The lowest byte first, as WAV wants it: 44100 is 0xAC44, so little(44100, 4) gives 44 AC 00 00.
std::string little(uint32_t value, int size) {
    std::string bytes;
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> (8 * i));
    return bytes;
}

// A file of these samples.
std::string wave(const std::string& data, uint32_t rate = AudioService::rate) {
    const auto size = static_cast<uint32_t>(data.size());
    return "RIFF" + little(size + 36, 4) + "WAVEfmt " + little(16, 4) + little(1, 2) + little(1, 2) +
           little(rate, 4) + little(rate * 2, 4) + little(2, 2) + little(16, 2) + "data" + little(size, 4) +
           data;
}

// Of those that `at` tells for each second, from -1 to 1.
template <class F> std::string wave(double seconds, F at) {
    constexpr int rate = AudioService::rate;
    std::string data;
    // The loudest is 30000, the number that listen() divides by. The cast to unsigned keeps the
    // low two bytes of a negative sample as they are.
    for (int i = 0, count = static_cast<int>(seconds * rate); i < count; ++i)
        data += little(static_cast<uint32_t>(static_cast<int>(at(1.0 * i / rate) * 30000)), 2);
    return wave(data);
}

// A tone that gets louder from silence to the full: what is heard tells where in the file it comes from.
std::string ramp(double seconds) {
    // At second t the peak is t / seconds, so one second into a ramp of two the tone has half of
    // its full loudness.
    return wave(seconds, [&](double t) { return std::sin(2 * std::numbers::pi * 1000 * t) * t / seconds; });
}

std::string load(const std::string& path) {
    std::ostringstream bytes;
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    return bytes.str();
}

// The order of members matters: the service uses app and the callbacks use files and warnings, so
// these are built before it and destroyed after it.
struct Fixture {
    std::map<std::string, std::string> files{
        {"ramp", ramp(2)}, {"short", ramp(0.5)}, {"broken", "OggS and no more"}};
    std::vector<std::string> warnings;
    App app;
    AudioService service{app,
                         {[this](const std::string& uri, std::string& bytes) {
                              const auto file = files.find(uri);
                              if (file != files.end()) bytes = file->second;
                              return file != files.end();
                          },
                          [this](const std::string& line) { warnings.push_back(line); }},
                         AudioService::Output::clock};

    // The loudest sample, from 0 to 1, of the tenth of a second that comes when the last change has settled.
    double listen() {
        // The first half is thrown away and the second measured. The clock moves on by 0.1 in all,
        // which the tests count in: after run(0.9) and one listen() a player is at 1.0.
        app.run(0.05);
        int peak = 0;
        service.hear = [&](const std::vector<int16_t>& samples) {
            for (const int16_t sample : samples) peak = std::max(peak, std::abs(static_cast<int>(sample)));
        };
        app.run(0.05);
        // The callback holds a reference to peak, so it must be gone before this returns.
        service.hear = nullptr;
        return peak > 1 ? peak / 30000.0 : 0; // silence is dithered
    }
};

// Doctest adds 1 to the larger value before it takes the 6 percent, so about(0.25) allows some
// 0.075 either way, while for raw samples in the thousands it is close to a plain 6 percent.
doctest::Approx about(double value) {
    return doctest::Approx(value).epsilon(0.06);
}

// While false, the functions below let no device be opened and report an open one as disconnected.
std::atomic<bool> isCardThere = true;

// A card on the machine's time, which a call can take. Its music lasts longer than the slowest machine takes for a test.
struct Card {
    App app;
    AudioService service{app,
                         {[](const std::string& uri, std::string& bytes) {
                              constexpr uint32_t rate = 8000;
                              // Every name but "effect" gives 20 minutes of silence: 8000 samples
                              // of 2 bytes for 1200 seconds. Such music is followed by its place,
                              // not by ear.
                              bytes = uri == "effect" ? ramp(2) : wave(std::string(rate * 2 * 1200, 0), rate);
                              return true;
                          },
                          nullptr}};

    // Gives the card back even if a REQUIRE has left the test early, or the next test would start
    // without one.
    ~Card() { isCardThere = true; }
    bool isSilent() const { return service.sounds.device()->isSilent(); }
    bool waitsFor(const std::function<bool()>& what) {
        for (int i = 0; i < 12000 && !what(); ++i) { // two minutes, or what a busy machine makes of them
            // The card plays in real time, so the app's time is moved by the same 10 milliseconds.
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            app.frame(0.01);
        }
        return what();
    }
};
} // namespace

// In place of the library's: there is no card to pull.
extern "C" void alcGetIntegerv(ALCdevice* device, ALCenum what, ALCsizei size, ALCint* to) {
    // RTLD_NEXT finds the definition that comes after this one, which is the library's. Looking it
    // up by the plain name could find this function again.
    static const auto real = reinterpret_cast<LPALCGETINTEGERV>(dlsym(RTLD_NEXT, "alcGetIntegerv"));
    real(device, what, size, to);
    // The library answers first, so all other questions keep their true answers.
    if (what == ALC_CONNECTED && !isCardThere) *to = 0;
}
extern "C" ALCdevice* alcOpenDevice(const ALCchar* name) {
    static const auto real = reinterpret_cast<LPALCOPENDEVICE>(dlsym(RTLD_NEXT, "alcOpenDevice"));
    return isCardThere ? real(name) : nullptr;
}

TEST_CASE_FIXTURE(Fixture, "a player starts, pauses, seeks, fades and ends on the app's clock") {
    const auto player = service.createPlayer("ramp");
    CHECK(player->length() == about(2));
    CHECK(listen() == 0);

    player->start();
    app.run(0.9);
    // Heard between 0.95 and 1.0 seconds. Dividing by the ramp's 0.5 gives what its end would
    // measure, the scale for the checks below.
    const double full = listen() / 0.5; // half of the file
    CHECK(full > 0.5);
    CHECK(player->tell() == about(1.0));

    player->pause();
    // The clock goes on for three seconds, but the player's place must not.
    app.run(3);
    CHECK(listen() == 0);
    player->resume();
    CHECK(player->tell() == about(1.0));

    player->seek(1.5);
    CHECK(player->tell() == about(1.5));
    // From 1.5 this listens up to 1.6, where the ramp is at 1.6 / 2 = 0.8. The next one ends at
    // 1.7, so at 0.85, halved by the volume.
    CHECK(listen() == about(0.8 * full));
    player->setVolume(0.5);
    CHECK(listen() == about(0.85 * full / 2));

    // 1.7 and 0.5 are more than the two seconds of the file, so it ends, and its place goes back
    // to 0.
    app.run(0.5);
    CHECK(player->state() == AudioPlayer::State::stopped);
    CHECK(player->tell() == 0);
    CHECK(listen() == 0);
}

TEST_CASE_FIXTURE(Fixture, "a loop goes on over its end, also after the program was held up") {
    const auto player = service.createPlayer("short");
    player->start(true);
    // Two and a half rounds of half a second, which leaves the place at 0.25.
    app.run(1.25);
    CHECK(player->tell() == about(0.25));
    // One frame that is sixty rounds long.
    app.frame(30);
    CHECK(player->state() == AudioPlayer::State::playing);
    CHECK(listen() > 0.1);
    player->stop();
    CHECK(listen() == 0);
}

TEST_CASE_FIXTURE(Fixture, "two streams are heard together, each at its own place") {
    const auto one = service.createPlayer("ramp"), two = service.createPlayer("ramp");
    one->start();
    app.run(1);
    two->start();
    app.run(0.5);
    CHECK(one->tell() == about(1.5));
    // Both play the same file, yet starting or moving one leaves the other's place alone.
    CHECK(two->tell() == about(0.5));
}

TEST_CASE_FIXTURE(Fixture, "the pool plays what is prepared, more of it than it has voices") {
    std::vector<std::string> told;
    service.sounds.evLoaded.add(
        [&](const Sound& sound) { told.push_back("+" + sound.uri() + std::to_string(sound.bytes())); });
    service.sounds.evUnloaded.add(
        [&](const Sound& sound) { told.push_back("-" + sound.uri() + std::to_string(sound.bytes())); });
    auto pool = service.createPool();
    // Not prepared yet, so it stays silent, and it is not made up for later.
    pool->play("short");
    CHECK(listen() == 0);
    pool->prepare("short");
    pool->prepare("short");
    // Ten more than there are voices, a millisecond apart, so that they overlap.
    for (size_t i = 0; i < SoundPool::voices + 10; ++i) {
        pool->play("short", 0.01);
        app.frame(0.001);
    }
    CHECK(listen() > 0);

    // Unloading what is heard lets it ring out.
    service.sounds.get("short")->unload();
    CHECK(listen() > 0);
    app.run(1);
    CHECK(listen() == 0);
    // Prepared twice but loaded once. Half a second of 44100 samples with 2 bytes each makes 44100
    // bytes.
    CHECK(told == std::vector<std::string>{"+short44100", "-short44100"});
}

TEST_CASE_FIXTURE(Fixture,
                  "a sound that is played many times in a frame gets louder, but not so many times") {
    auto pool = service.createPool();
    pool->prepare("short");
    const auto heard = [&](int times, double volume) {
        for (int i = 0; i < times; ++i) pool->play("short", volume);
        // Listening ends at 0.45 of the half second, near the loud end of the ramp. The full
        // second after it lets everything ring out before the next measurement.
        app.run(0.35);
        const double peak = listen();
        app.run(1);
        return peak;
    };
    const double one = heard(1, 0.1), all = heard(22, 0.1);
    // 22 at once must be clearly louder than one, yet stay far below 22 times as loud.
    CHECK(all > 1.3 * one);
    CHECK(all < 9.5 * one);
}

// All that makes a click lies in its first five milliseconds.
TEST_CASE_FIXTURE(Fixture, "a sound is there from its first sample, also the late ones of a frame") {
    files["click"] = wave(0.005, [](double) { return 1.0; });
    auto pool = service.createPool();
    pool->prepare("click");
    std::vector<int> heard;
    service.hear = [&](const std::vector<int16_t>& samples) {
        // The two channels alternate, so every second sample follows one of them.
        for (size_t i = 0; i < samples.size(); i += 2) heard.push_back(samples[i]);
    };
    // All are asked for in one frame but do not start together. A click lasts 5 ms: the second
    // joins between 2.5 and 3.7, so at 5.2 the first is over and one is left.
    for (int i = 0; i < 4; ++i) pool->play("click", 0.2);
    app.run(0.1);
    const auto begins = std::find_if(heard.begin(), heard.end(), [](int sample) { return sample > 1; });
    // The latest place asked for is 9.7 * 44.1, about sample 427, so at() stays within what was
    // heard.
    REQUIRE(heard.end() - begins > 700);
    const auto at = [&](double milliseconds) { return begins[static_cast<int>(milliseconds * 44.1)]; };
    const double one = at(0.5);
    CHECK(one > 0.1 * 30000);
    CHECK(at(2.5) == about(one));
    CHECK(at(3.7) == about(2 * one)); // the second has joined
    CHECK(at(5.2) == about(one));
    CHECK(at(9.7) == about(2 * one)); // the third and the fourth
}

TEST_CASE_FIXTURE(Fixture, "missing and broken files are silent, and told once") {
    auto pool = service.createPool();
    // The second round would bring a second warning if the failure were not remembered.
    for (int i = 0; i < 2; ++i) {
        pool->prepare("broken");
        pool->play("broken");
    }
    const auto player = service.createPlayer("nowhere");
    player->start(true);
    // Without a file, starting and seeking must do no harm, and even a loop ends at once.
    player->seek(3);
    CHECK(player->length() == 0);
    CHECK(player->state() == AudioPlayer::State::stopped);
    CHECK(listen() == 0);
    CHECK(warnings == std::vector<std::string>{"no sound from broken: no Ogg Vorbis",
                                               "no sound from nowhere: no such file"});
}

TEST_CASE_FIXTURE(Card, "a sound card, or none, gets effects that are decoded beside the program") {
    const auto player = service.createPlayer("music");
    player->start();
    const auto pool = service.createPool();
    pool->prepare("effect");
    pool->play("effect");
    const SoundPtr effect = service.sounds.get("effect");
    while (effect->isComing()) std::this_thread::yield();
    // The sound stops being on its way without a frame, as it is decoded on another thread.
    // Whether it is loaded is asked after a frame.
    app.frame(1.0 / 60);
    CHECK(effect->isLoaded());
    CHECK(player->state() == AudioPlayer::State::playing);
}

TEST_CASE_FIXTURE(Card, "music goes on after a call has taken the card, and effects are heard again") {
    const auto music = service.createPlayer("music");
    const auto pool = service.createPool();
    pool->prepare("effect");
    music->start(true);
    REQUIRE(waitsFor([&] { return music->tell() > 0.1; }));

    isCardThere = false;
    // A frame without time: the loss of the card can be noticed before the place is noted.
    app.frame(0);
    const double before = music->tell();
    const auto late = service.createPlayer("begun during the call");
    late->start();
    pool->play("effect");
    app.run(0.5);
    CHECK(isSilent());
    CHECK(music->state() == AudioPlayer::State::playing);
    // Without a card the music follows the app's clock, so half a second of frames moves it by
    // just that.
    CHECK(music->tell() - before == about(0.5));

    isCardThere = true;
    REQUIRE(waitsFor([this] { return !isSilent(); }));
    pool->play("effect");
    // Two seconds are 176400 bytes, so more than 100000 shows that the samples are back.
    CHECK(service.sounds.get("effect")->bytes() > 100000); // whole again
    for (const auto& player : {music, late}) {
        const double at = player->tell();
        // Nearer to 0 it would have started over. The wait that follows shows that the place moves
        // with the card again.
        CHECK(at > 0.4);
        CHECK(waitsFor([&] { return player->tell() > at + 0.1; }));
    }
}

TEST_CASE("a game that begins during a call is heard when the call is over") {
    // Must come before the Card, whose service is built with it. Its destructor sets this back.
    isCardThere = false;
    Card card;
    const auto music = card.service.createPlayer("music");
    const auto pool = card.service.createPool();
    music->start(true);
    pool->prepare("effect");
    pool->play("effect");
    card.app.run(0.5);
    CHECK(card.isSilent());
    CHECK(music->tell() == about(0.5));

    isCardThere = true;
    card.app.evResume();
    REQUIRE(card.waitsFor([&] { return !card.isSilent(); }));
    const double at = music->tell();
    CHECK(at > 0.4);
    CHECK(card.waitsFor([&] { return music->tell() > at + 0.1; }));
    pool->play("effect");
    CHECK(card.service.sounds.get("effect")->bytes() > 100000);
}

TEST_CASE("files that the game can't play are refused with a reason") {
    const std::string wav = ramp(0.01);
    const auto with = [&](size_t at, uint32_t value, int size) {
        // Works on a copy of the good file and overwrites as many bytes as it writes, so all else
        // stays in place.
        return std::string(wav).replace(at, static_cast<size_t>(size), little(value, size));
    };
    // The header alone has no samples, and 30 bytes end within the description of the format. The
    // changed fields are the format at 20, the channels at 22 and the rate at 24. Music cut off
    // after 100000 bytes still opens.
    struct {
        std::string bytes, error;
    } const cases[] = {
        {wav, ""},
        {"", "no Ogg Vorbis"},
        {"RIFF", "no Ogg Vorbis"},
        {wav.substr(0, 44), "no samples"},
        {wav.substr(0, 30), "a WAV file of another kind than plain 8 or 16 bits"},
        {with(20, 3, 2), "a WAV file of another kind than plain 8 or 16 bits"},
        {with(22, 6, 2), "6 channels"},
        {with(24, 100, 4), "a sampling rate of 100"},
        {load("assets/audio/music/music_lobby.ogg").substr(0, 100000), ""},
    };
    for (const auto& one : cases) {
        std::string error;
        // There is a decoder exactly when no error is expected, and the reason must match word for
        // word.
        CHECK((Decoder::open(one.bytes, error) != nullptr) == one.error.empty());
        CHECK(error == one.error);
    }
}
