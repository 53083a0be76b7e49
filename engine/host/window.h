// The window and its graphics context.
#pragma once

#include <string>

struct SDL_Window;

// Full screen on phones. The context is current from its making until its end.
class Window {
  public:
    Window(const std::string& title, int width, int height);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Empty when the window is open.
    const std::string& error() const { return error_; }

    struct Extent {
        int width = 0, height = 0; // pixels
        double pixelsPerPoint = 1; // of the desktop, which may count in larger units
    };
    Extent extent() const;
    // Pictures that the display shows in a second: 60 when it doesn't say.
    double refreshRate() const;
    // Shows what was drawn.
    void swap();

  private:
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    std::string error_;
    bool offscreen_ = false;
};
