// The dialogs of native::confirm. They need none of the game's files but its fonts: one may have to say that
// the rest is broken.
#pragma once

#include "engine/core/handle.h"
#include "engine/host/input.h"
#include "engine/host/native.h"
#include "engine/view/geometry.h"
#include "engine/view/texture.h"

#include <deque>
#include <memory>
#include <vector>

union SDL_Event;
class Canvas;
class Display;
class TextRenderer;
struct Color;

// The host has them. The first question is shown, the others wait.
class ConfirmBoxes {
  public:
    explicit ConfirmBoxes(Display& display);
    ~ConfirmBoxes();
    ConfirmBoxes(const ConfirmBoxes&) = delete;
    ConfirmBoxes& operator=(const ConfirmBoxes&) = delete;

    void show(native::Question question) { questions_.push_back(std::move(question)); }

    // True when it was for the dialog, which takes all that begins while it is there.
    bool touch(const TouchInput& input);
    bool key(const SDL_Event& event);

  private:
    struct Layout {
        std::unique_ptr<TextRenderer> title, message;
        std::vector<std::unique_ptr<TextRenderer>> labels;
        Box panel;
        std::vector<Box> buttons;
    };

    Layout lay(const native::Question& question) const;
    int buttonAt(Point screen) const; // -1: none
    void answer(int button);
    void draw(Canvas& canvas);
    void fill(Canvas& canvas, const Box& box, double radius, const Color& color) const;

    Display& display_;
    std::deque<native::Question> questions_;
    TexturePtr disc_; // for round corners
    int finger_ = 0;  // that went down on the dialog; 0: none
    int pressed_ = -1;
    Handle drawing_, losing_;
};
