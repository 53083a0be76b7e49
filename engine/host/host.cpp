/*
 * Drives the app frame by frame: step drains SDL's queue, runs one app frame and draws it, and run
 * repeats step on the wall clock until quit is called. Events are offered to the dialogs and text
 * fields first; what they leave goes out through evTouch, evKey and evWheel. Touches get their app
 * time from next_ and behind_, which step therefore sets before it polls.
 */
#include "engine/host/host.h"

#include "engine/core/app.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cassert>
#include <chrono>
#include <cmath>
#include <utility>

namespace {
Host* current = nullptr;

constexpr double wheelStep = 60; // design pixels
} // namespace

Host& host() {
    assert(current && "the host is made before anything asks for it");
    return *current;
}

Size fitContent(Size view) {
    constexpr Size design{960, 640};
    // A view of 1136 x 640 is wider than 3:2 and gets 1136 x 640; one of 800 x 600 is narrower and
    // gets 960 x 720.
    if (view.width / view.height < design.width / design.height)
        return {design.width, std::ceil(design.width * view.height / view.width)};
    return {std::ceil(design.height * view.width / view.height), design.height};
}

// Hosts nest: the newest is current and its destructor puts the former one back, so they must end
// in reverse order.
Host::Host(App& app, const Options& options)
    : window_(options.title, options.width, options.height), textEntry(app, display), confirms(display),
      app_(app), previous_(std::exchange(current, this)) {
    refreshViewport();
}

Host::~Host() {
    current = previous_;
}

void Host::refreshViewport() {
    const Window::Extent extent = window_.extent();
    frame_ = {static_cast<double>(extent.width), static_cast<double>(extent.height), extent.pixelsPerPoint};
    textEntry.pixelsPerPoint = frame_.pixelsPerPoint;
    const Size view = display.getViewSize();
    Size content = fitContent({frame_.width, frame_.height});
    // With a least width of 1200, a view of 1136 x 640 gets a content of 1200 x 677.
    if (content.width < leastWidth_)
        content = {leastWidth_, std::ceil(leastWidth_ * frame_.height / frame_.width)};
    if (view.width != frame_.width || view.height != frame_.height)
        display.setViewSize(extent.width, extent.height);
    const Size old = display.getContentSize();
    if (old.width != content.width || old.height != content.height)
        display.setContentSize(content.width, content.height);
}

void Host::setLeastWidth(double width) {
    leastWidth_ = width;
    refreshViewport();
}

void Host::step(double delta) {
    next_ = app_.time() + delta;
    behind_ = delta;
    SDL_Event event;
    while (SDL_PollEvent(&event)) take(event);
    app_.frame(delta);
    if (!active_) return;
    isNew_ = display.render(std::exchange(isShown_, true));
    if (isNew_) window_.swap();
}

void Host::run() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    if (!error().empty()) return;
    live_ = true;
    auto last = Clock::now();
    while (!quit_) {
        const auto now = Clock::now();
        // The exchange makes the last step and its delay count towards this delta. Speed applies
        // after the cap: a stall of 90 seconds at speed 2 passes as 120.
        step(speed * std::min(Seconds(now - std::exchange(last, now)).count(), longestStall));
        // Where the display doesn't hold the loop back, as offscreen, in the background or on a still page, nobody
        // needs more than this. One with three buffers does so only once they are full.
        const double spent = Seconds(Clock::now() - now).count();
        // At 60 Hz a new picture that took 2 ms is followed by a delay of 14 ms; one that took 5
        // ms gets none.
        const double least = !active_ ? 1.0 / 20 : isNew_ ? 1.0 / window_.refreshRate() : 1.0 / 60;
        if (!active_ || !isNew_ || spent < 1.0 / 250)
            SDL_Delay(static_cast<Uint32>(std::max(least - spent, 0.0) * 1000));
    }
    live_ = false;
}

double Host::ageOf(const SDL_Event& event) const {
    if (!live_) return 0;
    // SDL stamps events in milliseconds. The clamp keeps a touch between the last frame's time and
    // the coming one's, however long it has waited in the queue.
    return std::clamp((SDL_GetTicks() - event.common.timestamp) / 1000.0, 0.0, behind_);
}

void Host::touch(TouchInput input, double age) {
    input.time = next_ - age;
    if (!confirms.touch(input) && !textEntry.touch(input)) evTouch(input);
}

void Host::setActive(bool active) {
    // Minimizing and going to the background may both be told; only a real change pauses or
    // resumes the app.
    if (std::exchange(active_, active) == active) return;
    if (active) {
        isShown_ = false;
        refreshViewport();
        app_.evResume();
    } else {
        // Touches end before evPause, so that listeners don't wait for fingers whose lifting is
        // dropped later.
        for (const TouchInput& input : fingers_.cancel()) touch(input, 0);
        app_.evPause();
    }
}

void Host::take(const SDL_Event& event) {
    if (confirms.key(event) || textEntry.key(event)) return;
    switch (event.type) {
    case SDL_QUIT:
        return quit();
    case SDL_APP_WILLENTERBACKGROUND:
        return setActive(false);
    case SDL_APP_DIDENTERFOREGROUND:
        return setActive(true);
    case SDL_RENDER_DEVICE_RESET:
        return isShown_ = false, display.contextLost();
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) setActive(false);
        if (event.window.event == SDL_WINDOWEVENT_RESTORED) setActive(true);
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) refreshViewport();
        isShown_ = false; // it may have been covered
        return;
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        const double turns = event.wheel.preciseX - event.wheel.preciseY;
        return evWheel({x * frame_.pixelsPerPoint, y * frame_.pixelsPerPoint}, turns * wheelStep);
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        if (const KeyInput key = readKey(event); !key.key.empty()) evKey(key);
        return;
    default:
        if (const TouchInput input = fingers_.read(event, frame_); input.index > 0)
            touch(input, ageOf(event));
    }
}
