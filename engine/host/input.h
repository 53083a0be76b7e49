// What fingers and keys say.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

union SDL_Event;

struct TouchInput {
    // `cancel`: the system took the finger away, as when the game goes to the background.
    enum class Kind : uint8_t { down, move, up, cancel };
    int index = 1; // of the touch point, from 1; a finger gets the lowest that is free
    Kind kind = Kind::down;
    double x = 0, y = 0; // pixels of the view
    double time = 0;     // seconds on the app's clock
};

struct KeyInput {
    bool down = false;
    // A character ("A", "1", " ") or a word ("left", "control"); "back" is the phone's back key, Escape on a
    // desktop.
    std::string key;
};

// Tells fingers apart by the system's own ids. The mouse is one more finger.
class Fingers {
  public:
    struct Frame {
        double width = 0, height = 0; // of the view, in pixels
        double pixelsPerPoint = 1;    // the mouse counts in points of the desktop
    };

    // The touch that the event tells, without its time. Index 0: none.
    TouchInput read(const SDL_Event& event, const Frame& frame);
    // Ends all touches that are on.
    std::vector<TouchInput> cancel();

  private:
    struct Finger {
        int64_t id = 0;
        bool down = false;
        double x = 0, y = 0;
    };

    TouchInput put(int64_t id, TouchInput::Kind kind, double x, double y);

    std::vector<Finger> fingers_; // by index
};

// Repeats of a held key are none.
KeyInput readKey(const SDL_Event& event);
