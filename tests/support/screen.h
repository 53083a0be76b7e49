// A display to draw on in tests, one design pixel for each of its pixels.
#pragma once

#include "engine/core/app.h"
#include "engine/io/files.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "tests/offscreen/offscreen.h"
#include "tests/support/folder.h"

#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

class Screen {
  public:
    explicit Screen(int width = 100, int height = 100, double zoom = 1)
        : offscreen_(std::make_unique<Offscreen>(width, height)) {
        display.setContentSize(width / zoom, height / zoom);
        display.setViewSize(width, height);
        stage = display.newStage2D();
        viewHooks().warn = [this](const std::string& line) { warnings.push_back(line); };
        // The package is the machine's own disk, and "data://" a folder that this screen alone writes.
        files::setRoots({"", folder_.path});
    }
    ~Screen() {
        viewHooks() = hooks_;
        files::setRoots(roots_);
    }

    void frame() {
        app.frame(1.0 / 60);
        display.render();
        picture = display.capture();
    }

    // As when the phone takes the graphics card away: a new context, and nothing on it.
    void loseContext() {
        offscreen_.reset();
        offscreen_ = std::make_unique<Offscreen>(picture.width, picture.height);
        display.contextLost();
    }

    // A picture file with one character for each pixel: r, g, b, w(hite), k(black), anything else clear.
    std::string draw(const std::string& name, const std::vector<std::string>& rows) const {
        std::vector<uint8_t> pixels;
        for (const std::string& row : rows)
            for (const char c : row) {
                const auto has = [c](const char* set) { return uint8_t(std::strchr(set, c) ? 255 : 0); };
                pixels.insert(pixels.end(), {has("rw"), has("gw"), has("bw"), has("rgbwk")});
            }
        writePicture(files::path("data://" + name), static_cast<int>(rows[0].size()),
                     static_cast<int>(rows.size()), pixels);
        return "data://" + name;
    }

    // 0xRRGGBB
    int at(int x, int y) const {
        const uint8_t* p = &picture.pixels[static_cast<size_t>((y * picture.width + x) * 4)];
        return p[0] << 16 | p[1] << 8 | p[2];
    }

    // To look at: written when QUORVEL_PICTURES names a folder.
    void save(const std::string& name) const {
        if (const char* folder = std::getenv("QUORVEL_PICTURES"))
            writePicture(std::string(folder) + "/" + name + ".png", picture.width, picture.height,
                         picture.pixels);
    }

  private:
    std::unique_ptr<Offscreen> offscreen_;
    ViewHooks hooks_ = viewHooks();
    files::Roots roots_ = files::roots();
    OwnFolder folder_;

  public:
    App app;
    Display display;
    StagePtr stage;
    Picture picture;
    std::vector<std::string> warnings;
};
