/*
 * Runs the whole program in a small window and checks it from the outside: touches go in as SDL
 * events, and what comes back is seen in the sound samples, the loaded files, the settings and the
 * end of the loop. Each case builds its own program on its own data folder and then moves it on by
 * host steps, or by a run, where time has to pass.
 */
#include "app/program/program.h"
#include "engine/host/native.h"
#include "engine/io/files.h"
#include "engine/view/animation.h"
#include "engine/view/hooks.h"
#include "framework/gameui/gameui.h"
#include "game/base/config.h"
#include "tests/support/folder.h"
#include "tests/support/phone.h"

#include <SDL2/SDL.h>
#include <doctest/doctest.h>

namespace {
struct Fixture {
    // Declared before the program, so it is made first and goes last.
    OwnFolder folder;
    Program program{
        {.width = 693, .height = 320, .data = folder.path, .sound = AudioOutput::clock}}; // half a wide phone

    // A finger on the glass, at a place in pixels.
    void touch(Uint32 type, Point at) {
        SDL_Event event{};
        event.type = type;
        // SDL gives finger places as fractions of the window: the point {5, 5} becomes about 0.007
        // and 0.016.
        event.tfinger.x = static_cast<float>(at.x / 693), event.tfinger.y = static_cast<float>(at.y / 320);
        SDL_PushEvent(&event);
        program.host.step(1.0 / 60);
    }
    void tap(gameui::UIBase& widget) {
        const Point at = widget.getNode()->localToScreen({0, 0});
        touch(SDL_FINGERDOWN, at);
        touch(SDL_FINGERUP, at);
    }
};
} // namespace

TEST_CASE_FIXTURE(Fixture, "a tap on the glass presses the button of a dialog, whose sound is heard") {
    gameui::setBaseUri("res://ani/");
    auto dialog = gameui::newCCSLayer(program.app.root(), "res://ani/data/general/pop_singleFrame.layd");
    int pressed = 0;
    gameui::Selector* const event = dialog.selectors.find("btn_singleFrame_confirm_evTapped");
    REQUIRE(event);
    event->add([&](const gameui::Press&) {
        ++pressed;
        program.audioManager.playSound("res://audio/sound/sound_button.ogg");
    });
    int loudest = 0;
    program.audio.hear = [&](const std::vector<int16_t>& samples) {
        for (const int16_t sample : samples) loudest = std::max(loudest, std::abs(static_cast<int>(sample)));
    };
    program.host.step(1.0 / 60);
    // The corner lies outside the button, so this tap must neither press nor sound. It shows that
    // what is heard later comes from the button.
    touch(SDL_FINGERDOWN, {5, 5});
    touch(SDL_FINGERUP, {5, 5});
    CHECK(pressed == 0);
    CHECK(loudest <= 1);

    tap(dialog.symbols["btn_singleFrame_confirm"]);
    // Half a second lets the sound that the press has started reach the listener.
    program.app.run(0.5);
    CHECK(pressed == 1);
    CHECK(loudest > 300);
    dialog.remove();
}

TEST_CASE_FIXTURE(Fixture, "newer files are seen at once, the second time, too") {
    const std::string sheet = "ani/asset/general/spi/frames_01.plist",
                      layout = "ani/data/general/pop_singleFrame.layd";
    std::string frames;
    REQUIRE(files::read("res://" + sheet, frames));
    const auto known = [&](const std::string& frame) {
        return loadPlistSheet("res://" + sheet)->framemap.contains(frame);
    };
    CHECK(known("fx_glow.png"));
    auto screen = gameui::loadFromCache("res://" + layout);
    for (const std::string newer : {"fx_glim.png", "fx_glum.png"}) {
        std::string changed = frames, same;
        // Each round starts from the original text. The names are equally long, so replacing
        // newer.size() letters takes out exactly fx_glow.png.
        changed.replace(changed.find("fx_glow.png"), newer.size(), newer);
        files::makeFolderOf("data://cache/" + sheet);
        files::makeFolderOf("data://cache/" + layout);
        REQUIRE(files::write("data://cache/" + sheet, changed) == "");
        REQUIRE((files::read("res://" + layout, same) && files::write("data://cache/" + layout, same) == ""));
        viewHooks().filesChanged();
        CHECK(known(newer));
        CHECK_FALSE(known("fx_glow.png"));
        // The layout's text is the same as before, yet it has to be loaded anew: the one from the
        // round before is compared with the one just stored.
        CHECK(std::exchange(screen, gameui::loadFromCache("res://" + layout)) != screen);
    }
}

TEST_CASE("a phone's build knows its channel, and speaks its player's language") {
    const Phone phone;
    native::hooks().osName = "Android";
    for (const auto& [locale, ours] : {std::pair("zh-TW", "zh-CN"), std::pair("de-DE", "en-US")}) {
        // Set before the fixture, whose constructor builds the program; the checks follow without
        // a step.
        native::hooks().locale = locale;
        config().CHANNAL = "GUEST";
        const Fixture machine;
        CHECK(config().LOCALE == ours);
        CHECK(config().CHANNAL == machine.program.bridge.channel);
    }
}

TEST_CASE_FIXTURE(Fixture, "quitting ends the loop") {
    program.app.root()->after(0.1, native::quit);
    // Comes back only once the loop has ended, here by the timed quit.
    program.host.run();
    CHECK(program.app.time() >= 0.1);
}
