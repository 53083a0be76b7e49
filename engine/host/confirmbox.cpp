/*
 * Shows the first of the waiting questions as a panel with buttons over a darkened view, and takes
 * touches and keys while there is one. lay() works out the places anew for each drawing and each
 * touch test, so what is seen and what is hit agree without stored state. Touches, Return and
 * Escape all end in answer(), which takes the question off the queue and reports the button's
 * number. The rounded boxes are all cut from one disc texture, which draw() fills when it isn't
 * loaded.
 */
#include "engine/host/confirmbox.h"

#include "engine/view/display.h"
#include "engine/view/ttffont.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>

namespace {
constexpr double width = 560, padding = 32, gap = 24, buttonHeight = 76;
constexpr int disc = 64; // pixels of the picture that round corners are cut from

std::unique_ptr<TextRenderer> laid(const char* style, double size, const std::string& text, double maxWidth) {
    TextLayout layout;
    layout.marks = false;
    layout.maxWidth = maxWidth;
    layout.horiAlignmentType = 1;
    return ttffont::cached({.style = style, .pixelHeight = size})->generateRenderer(text, layout);
}

void drawCentred(Canvas& canvas, TextRenderer& text, Point centre, const Color& color) {
    const Size size = text.getSize();
    canvas.push();
    canvas.setColor(color);
    canvas.translate(centre.x - size.width / 2, centre.y - size.height / 2);
    text.draw(canvas);
    canvas.pop();
}

Box grown(const Box& box, double by) {
    return {box.left - by, box.top - by, box.right + by, box.bottom + by};
}
} // namespace

ConfirmBoxes::ConfirmBoxes(Display& display)
    : display_(display), disc_(std::make_shared<Texture>(disc, disc)) {
    drawing_ = display.evRender.add([this](Canvas& canvas) { draw(canvas); });
    losing_ = display.evContextLost.add([this] { disc_->contextLost(); });
}

ConfirmBoxes::~ConfirmBoxes() {
    // Both handlers hold this object, so they have to end before it does.
    drawing_.cancel();
    losing_.cancel();
}

ConfirmBoxes::Layout ConfirmBoxes::lay(const native::Question& question) const {
    Layout layout;
    const double inner = width - 2 * padding;
    layout.title = laid("title", 34, question.title, inner);
    layout.message = laid("text", 24, question.message, inner);
    const double height = 2 * padding + layout.title->getSize().height + layout.message->getSize().height +
                          2 * gap + buttonHeight;
    const Size content = display_.getContentSize();
    const double left = (content.width - width) / 2, top = (content.height - height) / 2;
    layout.panel = {left, top, left + width, top + height};

    // With two buttons each is (496 - 24) / 2 = 236 wide; a single one takes all 496.
    const double count = static_cast<double>(question.buttons.size()),
                 each = (inner - gap * (count - 1)) / count;
    const double bottom = layout.panel.bottom - padding;
    // The last one leads back, and stands on the left as everywhere in the game.
    double right = layout.panel.right - padding;
    // Goes from right to left: button 0 ends at the right padding, and the second of two stands
    // 260 further left.
    for (const std::string& text : question.buttons) {
        layout.labels.push_back(laid("title", 28, text, 0));
        layout.buttons.push_back({right - each, bottom - buttonHeight, right, bottom});
        right -= each + gap;
    }
    return layout;
}

// The button's number, counted from 0 at the right, or -1 beside them all. Needs a waiting
// question, as it lays out the first.
int ConfirmBoxes::buttonAt(Point screen) const {
    const Point at = display_.screenToContent(screen);
    const Layout layout = lay(questions_.front());
    const auto hit = std::find_if(layout.buttons.begin(), layout.buttons.end(), [at](const Box& box) {
        return at.x >= box.left && at.x <= box.right && at.y >= box.top && at.y <= box.bottom;
    });
    return hit == layout.buttons.end() ? -1 : static_cast<int>(hit - layout.buttons.begin());
}

void ConfirmBoxes::answer(int button) {
    pressed_ = -1;
    // Taken off the queue before it is answered, so that its function may change the queue, and
    // kept here so that the function lives while it runs.
    const native::Question question = std::move(questions_.front());
    questions_.pop_front();
    question.answered(button);
}

bool ConfirmBoxes::touch(const TouchInput& input) {
    using Kind = TouchInput::Kind;
    if (input.kind == Kind::down) {
        if (questions_.empty()) return false;
        // 0 in finger_ means that none is held. The touch of a second finger is swallowed but
        // presses nothing.
        if (finger_ == 0) {
            finger_ = input.index;
            pressed_ = buttonAt({input.x, input.y});
        }
        return true;
    }
    if (input.index != finger_) return false;
    if (input.kind == Kind::move) return true;
    finger_ = 0;
    const int button = std::exchange(pressed_, -1);
    // Counts only when the finger leaves over the button it came down on; moves in between don't
    // matter. If a key has answered meanwhile, answer() has set pressed_ to -1, and this release
    // can't hit the next question.
    if (input.kind == Kind::up && button >= 0 && !questions_.empty() &&
        buttonAt({input.x, input.y}) == button)
        answer(button);
    return true;
}

bool ConfirmBoxes::key(const SDL_Event& event) {
    if (questions_.empty()) return false;
    // Repeats of a held key don't answer, or one long press of Return would go through the
    // questions behind as well.
    if (event.type == SDL_KEYDOWN && !event.key.repeat) {
        const SDL_Keycode key = event.key.keysym.sym;
        if (key == SDLK_RETURN || key == SDLK_KP_ENTER)
            answer(0);
        else if (key == SDLK_ESCAPE || key == SDLK_AC_BACK)
            answer(static_cast<int>(questions_.front().buttons.size()) - 1);
        return true;
    }
    return event.type == SDL_TEXTINPUT || event.type == SDL_TEXTEDITING;
}

// Corners are quarters of the disc, and the rest is stretched from its middle.
void ConfirmBoxes::fill(Canvas& canvas, const Box& box, double radius, const Color& color) const {
    const double x[] = {box.left, box.left + radius, box.right - radius, box.right};
    const double y[] = {box.top, box.top + radius, box.bottom - radius, box.bottom};
    // The disc's middle strip has no width, so stretching it repeats the centre line. A button of
    // 236 by 76 with radius 20 gets corners of 20 by 20 and a middle of 196 by 36.
    constexpr double from[] = {0, disc / 2, disc / 2, disc};
    canvas.push();
    canvas.setColor(color);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            canvas.textureRect(disc_, {x[column], y[row], x[column + 1], y[row + 1]},
                               {from[column], from[row], from[column + 1], from[row + 1]});
    canvas.pop();
}

void ConfirmBoxes::draw(Canvas& canvas) {
    if (questions_.empty()) return;
    if (!disc_->isLoaded()) {
        std::vector<uint8_t> pixels;
        for (int y = 0; y < disc; ++y)
            for (int x = 0; x < disc; ++x) {
                const double far = std::hypot(x + 0.5 - disc / 2.0, y + 0.5 - disc / 2.0);
                // Full up to 31 pixels from the centre and gone at 32, which smooths the rim: 31.5
                // gives half, 127.
                pixels.insert(pixels.end(), 2,
                              static_cast<uint8_t>(255 * std::clamp(disc / 2.0 - far, 0.0, 1.0)));
            }
        disc_->update(0, 0, disc, disc, pixels.data());
    }
    const Color ink = Color::hex(0x060C18), ivory = Color::hex(0xFFF8E6);
    const native::Question& question = questions_.front();
    const Layout layout = lay(question);
    const Box& panel = layout.panel;
    const double middle = (panel.left + panel.right) / 2;

    canvas.push();
    canvas.setColor({0.01, 0.03, 0.06, 0.72});
    canvas.fillRect(display_.viewBox());
    canvas.pop();
    fill(canvas, grown(panel, 5.5), 32, ink);
    fill(canvas, grown(panel, 3), 30, Color::hex(0xE8BC72));
    fill(canvas, panel, 27, Color::hex(0x15495F));
    const double title = layout.title->getSize().height, message = layout.message->getSize().height;
    drawCentred(canvas, *layout.title, {middle, panel.top + padding + title / 2}, ivory);
    drawCentred(canvas, *layout.message, {middle, panel.top + padding + title + gap + message / 2},
                Color::hex(0xD5EAED));

    for (size_t i = 0; i < layout.buttons.size(); ++i) {
        const bool isFirst = i == 0, isPressed = static_cast<int>(i) == pressed_;
        Box face = layout.buttons[i];
        fill(canvas, grown(face, 2.5), 22, ink);
        fill(canvas, face, 20, Color::hex(isFirst ? 0xA9521A : 0x0A4A60));
        // The darker box drawn before shows below the face, 6 high and only 2 when pressed. The
        // label sits in the face's middle, so a press lowers it by 2.
        face.bottom -= isPressed ? 2 : 6;
        fill(canvas, face, 20, Color::hex(isFirst ? 0xF9B13E : 0x1E7186));
        drawCentred(canvas, *layout.labels[i], {(face.left + face.right) / 2, (face.top + face.bottom) / 2},
                    isFirst ? Color::hex(0x3A1904) : ivory);
    }
}
