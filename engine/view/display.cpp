/*
 * Brings stages, textures, glyphs and the canvas together into frames, and reads frames back as
 * pictures. The sizes of view and content meet in fit, which works out the transform that render
 * gives to the canvas. Stages are drawn in list order, so later ones lie on top. Reading back goes
 * through OpenGL and needs its context to be current.
 */
#include "engine/view/display.h"

#include "engine/view/glyphs.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cassert>
#include <utility>

namespace {
Display* current = nullptr;
}

Display& display() {
    assert(current);
    return *current;
}

// The newest display becomes the current one and remembers the one before, which its destructor
// puts back. Displays must therefore end in the reverse order of their making.
Display::Display() : glyphs(std::make_unique<GlyphAtlas>()), previous_(std::exchange(current, this)) {}

Display::~Display() {
    current = previous_;
}

void Display::setViewSize(int width, int height) {
    view_ = {static_cast<double>(std::max(width, 1)), static_cast<double>(std::max(height, 1))};
    fit();
}

// Both lengths must be above zero, as fit divides by them.
void Display::setContentSize(double width, double height) {
    content_ = {width, height};
    fit();
}

void Display::fit() {
    const double across = view_.width / content_.width, down = view_.height / content_.height;
    const double larger = std::max(across, down);
    // Content made for this view is rounded up to whole design pixels. What it has too much hangs over the edge:
    // made smaller, it left a line of the view open.
    const bool fills =
        content_.width * larger < view_.width + larger && content_.height * larger < view_.height + larger;
    // Content of 501 by 300 in a view of 1001 by 600 takes scale 2 and hangs over by one pixel.
    // Content of 400 by 300 in 1000 by 500 would hang over too far, so it takes the smaller scale
    // and leaves margins.
    const double scale = fills ? larger : std::min(across, down);
    // Whole pixels, so that what is aligned in the design is sharp in the view.
    pixels_ = {scale,
               0,
               0,
               scale,
               std::trunc((view_.width - content_.width * scale) / 2),
               std::trunc((view_.height - content_.height * scale) / 2)};
    evResized();
}

Box Display::viewBox() const {
    const Point from = screenToContent({0, 0}), to = screenToContent({view_.width, view_.height});
    return {from.x, from.y, to.x, to.y};
}

StagePtr Display::newStage2D() {
    stages_.push_back(std::make_shared<Stage2D>());
    return stages_.back();
}

std::shared_ptr<BgColorStage> Display::newBgColorStage() {
    auto stage = std::make_shared<BgColorStage>();
    addStage(stage);
    return stage;
}

void Display::addStage(const StagePtr& stage) {
    if (std::find(stages_.begin(), stages_.end(), stage) == stages_.end()) stages_.push_back(stage);
}

void Display::removeStage(const StagePtr& stage) {
    std::erase(stages_, stage);
}

void Display::raiseStage(const StagePtr& stage) {
    removeStage(stage);
    addStage(stage);
}

// Stages marked as removed leave the list only when it is asked for, which render does in each
// frame.
const std::vector<StagePtr>& Display::getStages() {
    std::erase_if(stages_, [](const StagePtr& stage) { return stage->isRemoved(); });
    return stages_;
}

bool Display::render(bool onlyNew) {
    textures.follow();
    glyphs->beginFrame();
    canvas.begin(static_cast<int>(view_.width), static_cast<int>(view_.height), pixels_);
    // Goes through a copy, so a stage may add or remove stages while it draws.
    for (const StagePtr& stage : std::vector(getStages())) stage->render(canvas);
    evRender(canvas);
    // The frame of a photograph was not shown, so the next one is drawn even if nothing is new.
    const bool wasSeen = !std::exchange(isUnseen_, false);
    return canvas.end(onlyNew && wasSeen);
}

Picture Display::photograph() {
    render();
    isUnseen_ = true;
    return capture();
}

Picture Display::capture() const {
    const int width = static_cast<int>(view_.width), height = static_cast<int>(view_.height);
    const size_t row = static_cast<size_t>(width) * 4;
    Picture picture{width, height, Picture::Pixels(row * static_cast<size_t>(height))};
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    Picture::Pixels kept(row);
    uint8_t *top = picture.pixels.data(), *bottom = top + picture.pixels.size(); // it comes upside down
    // Swaps rows from both ends inwards; of five rows the middle one stays where it is.
    for (; bottom - top >= static_cast<ptrdiff_t>(2 * row); top += row) {
        bottom -= row;
        std::copy_n(top, row, kept.data());
        std::copy_n(bottom, row, top);
        std::copy_n(kept.data(), row, bottom);
    }
    uint8_t* const pixels = picture.pixels.data();
    // Blending leaves varying alpha in the framebuffer, so the picture is made opaque.
    for (size_t i = 3; i < picture.pixels.size(); i += 4) pixels[i] = 255;
    return picture;
}

// Listeners are told last, when the display's own parts have already been notified.
void Display::contextLost() {
    textures.contextLost();
    canvas.contextLost();
    glyphs->contextLost();
    evContextLost();
}
