/*
 * Checks what the player hears, in three ways. The first tests read the switch and the position of
 * the music while a Journey goes from screen to screen. The next measure loudness: Ear runs the
 * program without a lobby, collects the samples of half a second and turns them into decibels,
 * which are compared with each other. The last one reads the names of played sounds from the log.
 * Time passes only as a test lets it run, so each sound needs a wait long enough for its fades.
 */
#include "framework/media/audio_manager.h"
#include "game/frame/audio.h"
#include "game/frame/by_key.h"
#include "game/frame/dialog.h"
#include "game/frame/director.h"
#include "game/match/table/pool_sounds.h"
#include "tests/journeys/journey.h"

TEST_CASE("each player's switches hold from the login on") {
    Journey player;
    player.arrive();
    CHECK(audioManager().isMusicOn());
    // Saved after the login and read again after the restart. Until somebody logs in, the switch
    // must not take effect.
    cache::saveValueWithKey("option", "music", false);
    player.start();
    CHECK(audioManager().isMusicOn()); // nobody knows yet who comes
    player.enter();
    REQUIRE(player.awaits("btn_mainui_cue"));
    CHECK(!audioManager().isMusicOn());
}

TEST_CASE("music goes on where it was left, and stops with the game") {
    Journey player;
    player.wait(6);
    const double left = audioManager().getMusicTell();
    CHECK(left > 5);
    const std::string other = "../sound/sound_guide_basic_01.ogg";
    GameAudio::playBgMusic(other);
    player.wait(5); // faded out, and in again
    CHECK(audioManager().getMusicTell() < 4);
    GameAudio::playBgMusic("music_lobby.ogg", 65);
    player.wait(2.5);
    // The tolerance is relative: with left near 6 it comes to about half a second.
    CHECK(audioManager().getMusicTell() == doctest::Approx(left + 2.5).epsilon(0.05));
    // Back before the other one has begun: it has never stopped.
    GameAudio::playBgMusic(other);
    player.wait(1);
    GameAudio::playBgMusic("music_lobby.ogg", 65);
    player.wait(3);
    // 2.5, 1 and 3 seconds have passed since left was noted, 6.5 in all. They all count, because
    // the lobby's music was never interrupted.
    CHECK(audioManager().getMusicTell() == doctest::Approx(left + 6.5).epsilon(0.05));

    int over = 0;
    OnceSound voice;
    const auto heard = [&] { ++over; };
    const double length = voice.playMusicOnce("sound_guide_basic_01.ogg", heard);
    player.wait(length / 2);
    // Starting again halfway stops the first run and calls its callback at once, before any time
    // has passed.
    voice.playMusicOnce("sound_guide_basic_01.ogg", heard);
    CHECK(over == 1); // the first was stopped
    // The first run would have ended by itself within this time, so a callback that came twice
    // would show here. The second run ends only in the wait after it.
    player.wait(length * 0.75);
    CHECK(over == 1);
    player.wait(length / 2);
    CHECK(over == 2);
}

TEST_CASE("who comes back from a room with its own music hears the lobby's again") {
    Journey player;
    player.arrive();
    player.wait(10);
    const double left = audioManager().getMusicTell();
    leaveFor("masterReady");
    player.wait(5);
    // A position lower than before shows that the room plays music of its own; without that the
    // test would prove nothing.
    REQUIRE(audioManager().getMusicTell() < left);
    leaveFor("main");
    player.wait(5);
    // Five seconds after a start from zero the position would still be below left, so the music
    // was taken up where it stopped.
    CHECK(audioManager().getMusicTell() > left);
}

namespace {
// The order of the bases matters: OwnFolder is constructed first, and Program's arguments already
// use its path.
struct Ear : OwnFolder, Program {
    Ear() : Program({.data = path, .sound = AudioOutput::clock}) {}
    // Of the next half second, in decibels.
    double loudness(const std::function<void()>& play) {
        double power = 0;
        // Set before play() so that the beginning of the sound counts. The function refers to a
        // local variable and is therefore taken out again before returning.
        audio.hear = [&](const std::vector<int16_t>& samples) {
            for (const int16_t sample : samples) power += 1.0 * sample * sample;
        };
        play();
        app.run(0.5);
        audio.hear = nullptr;
        // The sum is not divided by the number of samples, so the values serve only for comparing
        // stretches of equal length. Twice the power is 3 more, and silence gives minus infinity.
        return 10 * std::log10(power);
    }
};
} // namespace

TEST_CASE_FIXTURE(Ear, "music steps back where a screen wants less of it, and comes forward again") {
    GameDirector director{ModuleList()};
    const auto listen = [&](double volume) {
        GameAudio::playBgMusic("music_lobby.ogg", volume);
        // The new volume is faded in, so the measuring waits until it has settled.
        app.run(3);
        // Each measurement starts at the same place in the music, so that only the volume can make
        // a difference.
        return loudness([this] { audioManager.setMusicSeek(30); });
    };
    const double loud = listen(65);
    // 20 times the logarithm of 40/65 is about -4.2.
    CHECK(listen(40) == doctest::Approx(loud - 4.2).epsilon(0.01));
    CHECK(listen(65) == doctest::Approx(loud).epsilon(0.01));
    GameAudio::end();
}

// Each class of strokes and pots has a file of its own: where one gives way to the next, nothing may get softer.
TEST_CASE_FIXTURE(Ear, "the harder a stroke, and the faster a potted ball, the louder it is") {
    const auto strike = [&](double power) {
        // Power runs up to 99, which gives HIT_MAX itself.
        return loudness([&] { pool_sounds::strike(static_cast<int>(power * pool::T_PHYSICS.HIT_MAX / 99)); });
    };
    const auto pot = [&](double speed) {
        pool::Contact contact{};
        contact.kind = pool::Contact::pocket;
        contact.speed = static_cast<int>(speed * pool::ONE / 480);
        return loudness([&] { pool_sounds::contact(contact); });
    };
    constexpr double unheard = 2; // what the next file may begin softer, as it sounds harder
    const auto check = [&](const auto& sound, std::initializer_list<double> rising) {
        double before = 0;
        for (const double one : rising) {
            CAPTURE(one);
            const double heard = sound(one);
            // Compared with the loudest so far, not with the one before, so small losses cannot
            // add up: after 50 and 48.5, a 47.5 fails, as it is not above 48. The first must be
            // above -2, which silence is not.
            CHECK(heard > before - unheard);
            before = std::max(before, heard);
        }
    };
    check(strike, {3, 15, 29, 32, 45, 59, 62, 80, 99});
    check(pot, {120, 290, 320, 600, 990, 1050, 2000});
}

TEST_CASE("a dialog that opens is heard once, whatever its switches are set to, and clicks as the back key "
          "closes it") {
    // Listens to the log and keeps what follows the folder's name, whose 12 characters are cut
    // off: a line ending in audio/sound/sound_button.ogg leaves sound_button.ogg.
    struct Heard : Appender {
        std::vector<std::string> sounds;
        void append(const std::string& line) override {
            if (const size_t at = line.find("audio/sound/"); at != line.npos)
                sounds.push_back(line.substr(at + 12));
        }
    };
    Journey player;
    player.arrive();
    player.wait(8); // until the balls have rolled to their places
    const auto heard = std::make_shared<Heard>();
    player.program->log.setLogLevel(Level::DEBUG);
    player.program->log.getLogger(Category::DRAVIKPLUGIN).addAppender("heard", heard);
    // Does the deed and returns the sounds of the next 1.5 seconds in their order, without their
    // ending and with a space after each. The expected texts therefore end in a space, and a sound
    // played twice or in the wrong order fails too.
    const auto during = [&](const std::function<void()>& deed) {
        heard->sounds.clear();
        deed();
        player.wait(1.5);
        std::string all;
        for (const std::string& sound : heard->sounds) all += sound.substr(0, sound.find(".ogg")) + " ";
        return all;
    };
    for (const char* dialog : {"Dialog_option", "Dialog_shop", "Dialog_backPack", "Dialog_mail"}) {
        CAPTURE(dialog);
        CHECK(during([&] { openDialog(dialog, {1}); }) == "sound_ui_show_up_off ");
        CHECK(during([] { dialogManager().goBack(); }) == "sound_button sound_ui_show_up_off ");
    }
}
