// A display to draw on in tests, one design pixel for each of its pixels.
#pragma once

#include "engine/core/app.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "tests/support/offscreen.h"

#include <cstdlib>
#include <map>
#include <string>

class Screen {
  public:
    explicit Screen(int width = 100, int height = 100, double zoom = 1) : offscreen_(width, height) {
        display.setContentSize(width / zoom, height / zoom);
        display.setViewSize(width, height);
        stage = display.newStage2D();
        viewHooks().warn = [this](const std::string& line) { warnings.push_back(line); };
        viewHooks().read = [this](const std::string& uri, std::string& bytes) {
            const auto found = files.find(uri);
            if (found == files.end()) return read_(uri, bytes);
            bytes = found->second;
            return true;
        };
    }
    ~Screen() { viewHooks() = hooks_; }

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
            writePng(std::string(folder) + "/" + name + ".png", picture.width, picture.height, picture.pixels);
    }

  private:
    Offscreen offscreen_;
    ViewHooks hooks_ = viewHooks();
    decltype(ViewHooks::read) read_ = hooks_.read;

  public:
    App app;
    Display display;
    StagePtr stage;
    Picture picture;
    std::map<std::string, std::string> files; // by URI, before those of the disk
    std::vector<std::string> warnings;
};
