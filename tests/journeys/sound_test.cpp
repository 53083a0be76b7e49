#include "framework/media/audio_manager.h"
#include "game/frame/audio.h"
#include "journey.h"

TEST_CASE("each player's switches hold from the login on") {
    Journey player;
    player.arrive();
    CHECK(audioManager().isMusicOn());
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
    CHECK(audioManager().getMusicTell() == doctest::Approx(left + 2.5).epsilon(0.05));
    // Back before the other one has begun: it has never stopped.
    GameAudio::playBgMusic(other);
    player.wait(1);
    GameAudio::playBgMusic("music_lobby.ogg", 65);
    player.wait(3);
    CHECK(audioManager().getMusicTell() == doctest::Approx(left + 6.5).epsilon(0.05));

    int over = 0;
    OnceSound voice;
    const auto heard = [&] { ++over; };
    const double length = voice.playMusicOnce("sound_guide_basic_01.ogg", heard);
    player.wait(length / 2);
    voice.playMusicOnce("sound_guide_basic_01.ogg", heard);
    CHECK(over == 1); // the first was stopped
    player.wait(length * 0.75);
    CHECK(over == 1);
    player.wait(length / 2);
    CHECK(over == 2);
}
