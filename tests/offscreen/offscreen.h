// A graphics context without a window, for tests and measurements that draw.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// Current from its making until its end.
class Offscreen {
  public:
    Offscreen(int width, int height);
    ~Offscreen();
    Offscreen(const Offscreen&) = delete;
    Offscreen& operator=(const Offscreen&) = delete;

  private:
    void *display_, *context_, *surface_;
};

// A PNG, or a JPEG when the path says so. Four bytes a pixel, rows from the top. Folders are made.
void writePicture(const std::string& path, int width, int height, std::span<const uint8_t> pixels);
