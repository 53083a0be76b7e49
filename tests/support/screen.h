// A display to draw on in tests, one design pixel for each of its pixels.
#pragma once

#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "tests/support/offscreen.h"

#include <cstdlib>
#include <filesystem>
#include <string>
#include <unistd.h>
#include <vector>

class Screen {
  public:
    explicit Screen(int width = 100, int height = 100, double zoom = 1) : offscreen_(width, height) {
        display.setContentSize(width / zoom, height / zoom);
        display.setViewSize(width, height);
        stage = display.newStage2D();
        viewHooks().warn = [this](const std::string& line) { warnings.push_back(line); };
        // The package is the machine's own disk, and "data://" a folder that this screen alone writes.
        files::setRoots({"", folder_});
    }
    ~Screen() {
        viewHooks() = hooks_;
        files::setRoots(roots_);
        std::filesystem::remove_all(folder_);
    }

    void frame() {
        app.frame(1.0 / 60);
        display.render();
        picture = display.capture();
    }

    // 0xRRGGBB
    int at(int x, int y) const {
        const uint8_t* p = &picture.pixels[static_cast<size_t>((y * picture.width + x) * 4)];
        return p[0] << 16 | p[1] << 8 | p[2];
    }

    // To look at: written when QUORVEL_PICTURES names a folder.
    void save(const std::string& name) const {
        if (const char* folder = std::getenv("QUORVEL_PICTURES"))
            writePng(std::string(folder) + "/" + name + ".png", picture.width, picture.height,
                     picture.pixels);
    }

  private:
    Offscreen offscreen_;
    ViewHooks hooks_ = viewHooks();
    files::Roots roots_ = files::roots();
    std::string folder_ = std::filesystem::temp_directory_path() / ("quorvel-" + std::to_string(getpid()));

  public:
    App app;
    Display display;
    StagePtr stage;
    Picture picture;
    std::vector<std::string> warnings;
};
