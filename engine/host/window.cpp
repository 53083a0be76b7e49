#include "engine/host/window.h"

#include "engine/host/native.h"

#include <GLES2/gl2.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <string_view>

Window::Window(const std::string& title, int width, int height) {
    // The mouse is read as a finger of its own, never as an echo of a finger.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    // Android's way back is a key of the game's; else it ends the program, whatever dialog is open.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        error_ = std::string("no display: ") + SDL_GetError();
        return;
    }
    const char* driver = SDL_GetCurrentVideoDriver();
    offscreen_ = driver && std::string_view(driver) == "offscreen";
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    // Else some phones get 5 or 6, and an evening sky gets stripes.
    for (const SDL_GLattr color : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(color, 8);
    const bool isPhone = native::osName() != "win32";
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (isPhone ? SDL_WINDOW_FULLSCREEN : 0);
    window_ =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (window_) context_ = SDL_GL_CreateContext(window_);
    if (!context_) {
        error_ = std::string("no graphics: ") + SDL_GetError();
        return;
    }
    SDL_GL_SetSwapInterval(1);
}

Window::~Window() {
    if (context_) SDL_GL_DeleteContext(context_);
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Window::Extent Window::extent() const {
    Extent extent{1, 1, 1};
    if (!window_) return extent;
    int points = 0;
    SDL_GetWindowSize(window_, &points, nullptr);
    SDL_GL_GetDrawableSize(window_, &extent.width, &extent.height);
    extent.pixelsPerPoint = static_cast<double>(extent.width) / std::max(points, 1);
    return extent;
}

double Window::refreshRate() const {
    SDL_DisplayMode mode{};
    const bool isKnown = window_ && SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window_), &mode) == 0;
    return isKnown && mode.refresh_rate > 0 ? std::max(mode.refresh_rate, 60) : 60;
}

void Window::swap() {
    // Offscreen nothing waits for the drawing, which would pile up.
    if (offscreen_) glFinish();
    if (context_) SDL_GL_SwapWindow(window_);
}
