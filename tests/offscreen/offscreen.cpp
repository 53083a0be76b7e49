/*
 * Sets up an OpenGL ES 2 context on a pbuffer through EGL, and writes pixels to picture files. The
 * constructor goes from display to config to surface and context, and makes them current on the
 * calling thread; the destructor lets go of them before destroying them.
 */
#include "tests/offscreen/offscreen.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

Offscreen::Offscreen(int width, int height) {
    // This is an extension, so its address is asked for at run time; without it the default
    // display has to do.
    const auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    display_ = getDisplay ? getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr)
                          : eglGetDisplay(EGL_DEFAULT_DISPLAY);
    eglInitialize(display_, nullptr, nullptr);
    // Comes before eglCreateContext, which makes a context for the API bound at that time.
    eglBindAPI(EGL_OPENGL_ES_API);
    // Pairs of name and value up to EGL_NONE; the colour sizes are minimums.
    const EGLint wanted[] = {EGL_SURFACE_TYPE,
                             EGL_PBUFFER_BIT,
                             EGL_RENDERABLE_TYPE,
                             EGL_OPENGL_ES2_BIT,
                             EGL_RED_SIZE,
                             8,
                             EGL_GREEN_SIZE,
                             8,
                             EGL_BLUE_SIZE,
                             8,
                             EGL_ALPHA_SIZE,
                             8,
                             EGL_NONE};
    EGLConfig config = nullptr;
    EGLint found = 0;
    eglChooseConfig(display_, wanted, &config, 1, &found);
    const EGLint size[] = {EGL_WIDTH, width, EGL_HEIGHT, height, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    surface_ = eglCreatePbufferSurface(display_, config, size);
    context_ = eglCreateContext(display_, config, EGL_NO_CONTEXT, version);
    if (!eglMakeCurrent(display_, surface_, surface_, context_)) {
        std::fprintf(stderr, "no graphics context: 0x%x\n", eglGetError());
        std::abort();
    }
}

Offscreen::~Offscreen() {
    // EGL puts off destroying a context while it is current.
    eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(display_, context_);
    eglDestroySurface(display_, surface_);
}

void writePicture(const std::string& path, int width, int height, std::span<const uint8_t> pixels) {
    // A bare file name has no parent, and so no folder to make.
    if (const auto folder = std::filesystem::path(path).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder);
    // JPEG takes a quality, here 95, and drops alpha; PNG takes the bytes from one row to the
    // next.
    if (path.ends_with(".jpg"))
        stbi_write_jpg(path.c_str(), width, height, 4, pixels.data(), 95);
    else
        stbi_write_png(path.c_str(), width, height, 4, pixels.data(), width * 4);
}
