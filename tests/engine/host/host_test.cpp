/*
 * Puts events into SDL's queue and checks what Host tells its listeners once it has stepped.
 * Fixture owns the app and the host and writes touches, keys, pauses and resumes down as short
 * texts in told. A test queues its events, calls step, and compares the texts, whose order counts.
 * Other cases check the shape of the content, the window's flags, a drawn picture and the way out
 * of run.
 */
#include "engine/core/app.h"
#include "engine/host/host.h"
#include "engine/host/recordinghost.h"
#include "tests/support/phone.h"

#include <SDL2/SDL.h>
#include <doctest/doctest.h>

#include <algorithm>
#include <string>
#include <vector>

namespace {
struct Fixture {
    // The host refers to the app, so the app must stand before it: members are made in this order
    // and destroyed in the reverse one.
    App app;
    Host host{app, {.width = 568, .height = 320}};
    std::vector<std::string> told;

    Fixture() {
        REQUIRE(host.error() == "");
        host.evTouch.add([this](const TouchInput& touch) {
            // The names are picked by the number of touch.kind, so their order has to follow that
            // of the enum.
            const char* kinds[] = {"down", "move", "up", "cancel"};
            told.push_back(std::to_string(touch.index) + " " + kinds[static_cast<int>(touch.kind)] + " " +
                           std::to_string(static_cast<int>(touch.x)) + "," +
                           std::to_string(static_cast<int>(touch.y)));
        });
        host.evKey.add(
            [this](const KeyInput& key) { told.push_back((key.down ? "down " : "up ") + key.key); });
        app.evPause.add([this] { told.push_back("pause"); });
        app.evResume.add([this] { told.push_back("resume"); });
    }

    // SDL gives the place of a finger as a fraction of the window from 0 to 1, while the mouse
    // below comes in pixels.
    void finger(Uint32 type, SDL_FingerID id, float x, float y) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x, event.tfinger.y = y;
        SDL_PushEvent(&event);
    }
    void mouse(Uint32 type, int x, int y, Uint8 button = SDL_BUTTON_LEFT) {
        SDL_Event event{};
        event.type = type;
        // An SDL_Event is a union, and its motion and button parts keep x and y in different
        // places, so the type decides which to fill.
        if (type == SDL_MOUSEMOTION)
            event.motion.x = x, event.motion.y = y;
        else
            event.button.button = button, event.button.x = x, event.button.y = y;
        SDL_PushEvent(&event);
    }
    void key(Uint32 type, SDL_Keycode code, Uint8 repeat = 0) {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = code;
        event.key.repeat = repeat;
        SDL_PushEvent(&event);
    }
    void system(Uint32 type) {
        SDL_Event event{};
        event.type = type;
        SDL_PushEvent(&event);
    }
    // Runs one frame, which handles the queued events, and empties told, so that the next step
    // reports just its own.
    std::vector<std::string> step() {
        host.step(1.0 / 60);
        return std::exchange(told, {});
    }
};
using Told = std::vector<std::string>;
} // namespace

TEST_CASE("the content takes the shape of the view, and leaves no line of it open") {
    struct {
        Size view, content;
    } const cases[] = {
        {{2048, 1536}, {960, 720}},  {{1920, 1080}, {1138, 640}}, {{2436, 1125}, {1386, 640}},
        {{1280, 800}, {1024, 640}},  {{960, 640}, {960, 640}},    {{1136, 640}, {1136, 640}},
        {{2400, 1080}, {1423, 640}}, {{3040, 1440}, {1352, 640}}, {{1668, 2224}, {960, 1280}},
    };
    Display view;
    for (const auto& one : cases) {
        CAPTURE(one.view.width);
        // The content is at least 960 by 640 and grows in one direction, rounded up. For 2400 by
        // 1080 the height stays 640 and the width is 640 * 2400 / 1080 = 1422.2, so 1423. For 2048
        // by 1536 that width would be 853, so 960 is kept and the height becomes 720.
        const Size content = fitContent(one.view);
        CHECK(content.width == one.content.width);
        CHECK(content.height == one.content.height);
        view.setContentSize(content.width, content.height);
        view.setViewSize(static_cast<int>(one.view.width), static_cast<int>(one.view.height));
        const Box seen = view.viewBox();
        constexpr double rounding = 1e-6;
        CHECK(std::min(seen.left, seen.top) >= -rounding);
        CHECK(seen.right <= content.width + rounding);
        CHECK(seen.bottom <= content.height + rounding);
    }
}

TEST_CASE("a phone's window takes the whole screen") {
    const Phone phone;
    for (const std::string system : {"Android", "iOS", "win32"}) {
        // The name has to be set before the host is made, as the window gets its flags then.
        native::hooks().osName = system;
        App app;
        const RecordingHost bridge(app);
        const Host host(app, {.width = 568, .height = 320});
        const Uint32 flags = SDL_GetWindowFlags(SDL_GL_GetCurrentWindow());
        // SDL's desktop fullscreen flag contains this bit too, so either kind of fullscreen
        // passes.
        CHECK((flags & SDL_WINDOW_FULLSCREEN) == (system == "win32" ? 0 : SDL_WINDOW_FULLSCREEN));
    }
}

TEST_CASE_FIXTURE(Fixture, "fingers and the mouse are touches in pixels of the view") {
    finger(SDL_FINGERDOWN, 77, 0.5f, 0.5f);
    finger(SDL_FINGERDOWN, 78, 0.25f, 0.5f);
    finger(SDL_FINGERUP, 77, 0.5f, 0.25f);
    mouse(SDL_MOUSEMOTION, 3, 4);
    mouse(SDL_MOUSEBUTTONDOWN, 100, 50, SDL_BUTTON_RIGHT);
    mouse(SDL_MOUSEBUTTONDOWN, 100, 50);
    mouse(SDL_MOUSEMOTION, 101, 52);
    finger(SDL_FINGERMOTION, 78, 0.75f, 0.5f);
    mouse(SDL_MOUSEBUTTONUP, 101, 52);
    // Finger 77 at 0.5, 0.5 of 568 by 320 lands on 284,160 and gets index 1. Its lifting frees the
    // index, which the mouse then takes, while finger 78 keeps 2. Moving the mouse without a
    // pressed button and pressing the right one tell nothing.
    CHECK(step() == Told{"1 down 284,160", "2 down 142,160", "1 up 284,80", "1 down 100,50", "1 move 101,52",
                         "2 move 426,160", "1 up 101,52"});
}

TEST_CASE_FIXTURE(Fixture, "keys have names, and a held one is told once") {
    key(SDL_KEYDOWN, SDLK_s);
    key(SDL_KEYDOWN, SDLK_s, 1);
    key(SDL_KEYUP, SDLK_s);
    key(SDL_KEYDOWN, SDLK_AC_BACK);
    key(SDL_KEYDOWN, SDLK_F3);
    // The repeated press is dropped, and F3 is told by a number instead of a name.
    CHECK(step() == Told{"down S", "up S", "down back", "down 114"});
}

TEST_CASE_FIXTURE(Fixture, "the background takes the finger away and pauses the app once") {
    finger(SDL_FINGERDOWN, 5, 0, 0);
    step();
    system(SDL_APP_WILLENTERBACKGROUND);
    system(SDL_APP_WILLENTERBACKGROUND);
    finger(SDL_FINGERUP, 5, 0, 0);
    // The second notice changes nothing, and the finger that lifts later is silent because its
    // touch has already been cancelled.
    CHECK(step() == Told{"1 cancel 0,0", "pause"});
    system(SDL_APP_DIDENTERFOREGROUND);
    CHECK(step() == Told{"resume"});
}

TEST_CASE_FIXTURE(Fixture, "a frame is drawn and the program quits when it is asked to") {
    host.display.newBgColorStage()->setMaskColor({0, 0.5, 1, 1});
    step();
    const Picture picture = host.display.capture();
    REQUIRE(picture.width == 568);
    // Byte 1 is the green of the first pixel: 0.5 of 255 is about 128, with a little room for
    // rounding.
    CHECK(static_cast<int>(picture.pixels[1]) == doctest::Approx(128).epsilon(0.02));
    // The request is queued before run is called, since run goes on until the program quits.
    system(SDL_QUIT);
    host.run();
    CHECK(host.hasQuit());
}
