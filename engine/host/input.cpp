/*
 * Turns SDL events into the game's touches and keys. Fingers::read brings finger and mouse
 * positions to pixels of the view and hands them to put, which keeps a slot for each touch point
 * and takes the index from the slot's place. After cancel has freed the slots, later moves and
 * lifts of those fingers find none and come out with index 0. readKey keeps no state.
 */
#include "engine/host/input.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <map>

namespace {
constexpr int64_t mouse = -1;

// What the game calls keys that write no character.
const std::map<SDL_Keycode, std::string> words = {
    {SDLK_ESCAPE, "back"},          {SDLK_AC_BACK, "back"},  {SDLK_LEFT, "left"},
    {SDLK_RIGHT, "right"},          {SDLK_UP, "up"},         {SDLK_DOWN, "down"},
    {SDLK_LSHIFT, "shift"},         {SDLK_RSHIFT, "shift"},  {SDLK_LCTRL, "control"},
    {SDLK_RCTRL, "control"},        {SDLK_RETURN, "enter"},  {SDLK_KP_ENTER, "enter"},
    {SDLK_BACKSPACE, "back space"}, {SDLK_DELETE, "delete"}, {SDLK_TAB, "tab"},
};

std::string nameOf(SDL_Keycode key) {
    if (const auto word = words.find(key); word != words.end()) return word->second;
    // Function keys have the numbers that desktops gave them: F3 is "114".
    if (key >= SDLK_F1 && key <= SDLK_F12) return std::to_string(112 + key - SDLK_F1);
    // A key that SDL has no name for gives an empty string, which Host::take drops just as it
    // drops a repeat.
    return SDL_GetKeyName(key);
}
} // namespace

TouchInput Fingers::read(const SDL_Event& event, const Frame& frame) {
    using Kind = TouchInput::Kind;
    const double scale = frame.pixelsPerPoint;
    switch (event.type) {
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        const Kind kind = event.type == SDL_FINGERDOWN ? Kind::down
                          : event.type == SDL_FINGERUP ? Kind::up
                                                       : Kind::move;
        // SDL gives finger positions as parts of the window from 0 to 1: x = 0.5 in a frame 1136
        // wide is 568.
        return put(event.tfinger.fingerId, kind, event.tfinger.x * frame.width,
                   event.tfinger.y * frame.height);
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        // SDL can tell a touch a second time as a mouse event; without this check one finger would
        // take two slots.
        if (event.button.button != SDL_BUTTON_LEFT || event.button.which == SDL_TOUCH_MOUSEID) break;
        return put(mouse, event.type == SDL_MOUSEBUTTONDOWN ? Kind::down : Kind::up, event.button.x * scale,
                   event.button.y * scale);
    case SDL_MOUSEMOTION:
        if (event.motion.which == SDL_TOUCH_MOUSEID) break;
        return put(mouse, Kind::move, event.motion.x * scale, event.motion.y * scale);
    }
    return {.index = 0};
}

TouchInput Fingers::put(int64_t id, TouchInput::Kind kind, double x, double y) {
    const auto known = [&](const Finger& finger) { return finger.down && finger.id == id; };
    auto finger = std::find_if(fingers_.begin(), fingers_.end(), known);
    if (finger == fingers_.end()) {
        // A mouse that only passes, or a finger that was cancelled.
        if (kind != TouchInput::Kind::down) return {.index = 0};
        // Lifted slots are used again: with 1 and 2 down and 1 lifted, the next finger gets index
        // 1.
        finger = std::find_if(fingers_.begin(), fingers_.end(), [](const Finger& one) { return !one.down; });
        if (finger == fingers_.end()) finger = fingers_.insert(finger, Finger{});
    }
    *finger = {id, kind != TouchInput::Kind::up, x, y};
    return {static_cast<int>(finger - fingers_.begin()) + 1, kind, x, y, 0};
}

std::vector<TouchInput> Fingers::cancel() {
    std::vector<TouchInput> ended;
    for (size_t i = 0; i < fingers_.size(); ++i)
        if (std::exchange(fingers_[i].down, false))
            ended.push_back(
                {static_cast<int>(i) + 1, TouchInput::Kind::cancel, fingers_[i].x, fingers_[i].y, 0});
    return ended;
}

KeyInput readKey(const SDL_Event& event) {
    if ((event.type != SDL_KEYDOWN && event.type != SDL_KEYUP) || event.key.repeat) return {};
    return {event.type == SDL_KEYDOWN, nameOf(event.key.keysym.sym)};
}
