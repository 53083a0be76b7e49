// The game's place on the machine: its window, its fingers and keys, and the loop that steps the app.
#pragma once

#include "engine/core/event.h"
#include "engine/host/confirmbox.h"
#include "engine/host/input.h"
#include "engine/host/textview.h"
#include "engine/host/window.h"
#include "engine/view/display.h"

#include <string>

class App;

// The program has one, made after the app. A test makes its own with SDL_VIDEODRIVER=offscreen, pushes events
// and calls `step`: no display is needed, and no time passes but the test's.
class Host {
  public:
    struct Options {
        std::string title = "Quorvel";
        // Of the phone's screen that the window stands for; a real phone has its own.
        int width = 1136, height = 640;
    };

    explicit Host(App& app, const Options& options);
    ~Host();
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;

    // Why there is no window; empty when there is one.
    const std::string& error() const { return window_.error(); }

    // Raw, before any widget has seen them, between two frames. Those for a text field or a dialog of
    // native::confirm don't come here.
    Event<const TouchInput&> evTouch;
    Event<const KeyInput&> evKey;
    // The wheel of a mouse: where, in pixels of the view, and how far, in design pixels towards the end.
    Event<Point, double> evWheel;

    // So many seconds pass at most in one frame, however long the program was put away: the wall clock tells the rest.
    static constexpr double longestStall = 60;

    // What has come in, one frame of the app, one picture.
    void step(double delta);
    // How fast the game's time goes while it runs. Only for whoever looks into it.
    double speed = 1;
    // Steps by the display until somebody quits.
    void run();
    void quit() { quit_ = true; }
    bool hasQuit() const { return quit_; }

    // Asks the system for the view's size again; some phones turn the screen without telling. The content takes
    // its shape, and gets smaller rather than narrower than the least width.
    void refreshViewport();
    void setLeastWidth(double width); // in design pixels

  private:
    Window window_;

  public:
    Display display;
    // Fields that the player types into.
    TextEntry textEntry;
    ConfirmBoxes confirms;

  private:
    void take(const SDL_Event& event);
    void setActive(bool active);
    void touch(TouchInput input, double age);
    double ageOf(const SDL_Event& event) const;

    App& app_;
    Fingers fingers_;
    Fingers::Frame frame_;
    double leastWidth_ = 0;
    double next_ = 0;      // app time of the frame that is about to come
    double behind_ = 0;    // seconds between the last frame and that one
    bool live_ = false;    // events carry the machine's time
    bool active_ = true;   // false in the background
    bool isShown_ = false; // the last picture; the system may have lost it
    bool isNew_ = true;    // the last frame had something else to show
    bool quit_ = false;
    Host* previous_;
};

// The host that runs. There is none before main or the test has made it.
Host& host();

// The design of 960 x 640, made wider or higher until it has the view's shape: whole design pixels.
Size fitContent(Size view);
