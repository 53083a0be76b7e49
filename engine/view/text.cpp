/*
 * Lays a text out when its size or its drawing first needs it, and fits it into its box. The
 * setters only drop the renderer; renderer() makes a new one and sets shrink_ along with it, and
 * the two belong together. What a renderer measures is not shrunk yet, so its sizes are multiplied
 * by shrink_ wherever they are compared with the box or given out.
 */
#include "engine/view/text.h"

#include "engine/view/canvas.h"
#include "engine/view/textkeys.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double smallest = 0.6;

// Without its last digits it would be another one.
bool isFigure(std::string_view text) {
    // "1,250%" is a figure, "5 km" is not. An empty text counts as one too.
    return text.find_first_not_of("0123456789,.%+-x×") == text.npos;
}
} // namespace

Text::Text(FontPtr font, std::string_view text, int horizontal, int vertical) : font_(std::move(font)) {
    layout_.horiAlignmentType = horizontal;
    layout_.verticalAlignmentType = vertical;
    setText(text);
}

void Text::setText(std::string_view text) {
    text_ = textkeys::replace(text);
    layout_.marks = true;
    renderer_ = nullptr;
}

void Text::setPlainText(std::string_view text) {
    text_ = text;
    layout_.marks = false;
    renderer_ = nullptr;
}

void Text::setFont(FontPtr font) {
    font_ = std::move(font);
    renderer_ = nullptr;
}

void Text::setLineHeight(double lineHeight) {
    layout_.lineHeight = lineHeight;
    renderer_ = nullptr;
}

void Text::setAlignment(int horizontal, int vertical) {
    layout_.horiAlignmentType = horizontal;
    layout_.verticalAlignmentType = vertical;
    renderer_ = nullptr;
}

void Text::setMaxWidth(double width) {
    layout_.maxWidth = width;
    renderer_ = nullptr;
}

void Text::setFit(Fit fit, double width, double height) {
    fit_ = fit;
    box_ = {width, height};
    renderer_ = nullptr;
}

std::unique_ptr<TextRenderer> Text::lay(double shrink, double maxWidth, int maxLines, bool phrases) const {
    TextLayout layout = layout_;
    // The text is laid out at its full size and shrunk by draw(), so its lines may be longer: at
    // 0.8 a box of 200 allows 250. A width of 0 stays 0, no limit.
    layout.maxWidth = maxWidth / shrink;
    layout.maxLines = maxLines;
    layout.share = shrink;
    layout.phrases = phrases;
    return font_->generateRenderer(text_, layout);
}

TextRenderer& Text::renderer() {
    if (renderer_) return *renderer_;
    shrink_ = 1;
    if (fit_ == Fit::wrap)
        fitWrapped();
    else if (fit_ == Fit::shrink)
        fitShrunk();
    else
        renderer_ = fit_ == Fit::ellipsis ? lay(1, box_.width, 1) : lay(1, layout_.maxWidth, 0);
    return *renderer_;
}

void Text::fitWrapped() {
    const auto fits = [this] {
        return box_.height <= 0 || renderer_->getSize().height * shrink_ <= box_.height;
    };
    // The first size that fits the height without a tight line wins, and only such a layout is
    // balanced.
    for (shrink_ = 1; shrink_ > smallest; shrink_ -= 0.05) {
        renderer_ = lay(shrink_, box_.width, 0);
        if (fits() && !renderer_->isTight()) return balance();
    }
    // At the smallest size a tight line is accepted; only the height still counts.
    shrink_ = smallest;
    renderer_ = lay(shrink_, box_.width, 0);
    if (fits()) return;
    const double one = lay(shrink_, 0, 1)->getSize().height;
    // Starts one line above the estimate and goes down. With a height of 100 and lines of 30 at
    // 0.6, it tries 6 lines (108), then 5 (90), which fit. When even one line is too high, that
    // one stays.
    for (int lines = std::max(1, static_cast<int>(box_.height / (one * shrink_)) + 1); lines >= 1; --lines) {
        renderer_ = lay(shrink_, box_.width, lines);
        if (fits()) return;
    }
}

void Text::fitShrunk() {
    renderer_ = lay(1, 0, 0);
    const Size size = renderer_->getSize();
    // A text of 300 x 40 in a box of 150 x 30 needs min(0.5, 0.75) = 0.5. A figure gets that;
    // other texts stop at 0.6 and are laid out again as a single line that may be cut.
    const double needed =
        std::min(size.width > box_.width ? box_.width / size.width : 1,
                 box_.height > 0 && size.height > box_.height ? box_.height / size.height : 1);
    shrink_ = isFigure(text_) ? needed : std::max(needed, smallest);
    if (needed < 1) renderer_ = needed < shrink_ ? lay(shrink_, box_.width, 1) : lay(shrink_, 0, 0);
}

// Lines of like length look calmer than a last one with a single word. Only a paragraph keeps its full width.
void Text::balance() {
    const double height = renderer_->getSize().height, lines = height / lay(shrink_, 0, 1)->getSize().height;
    // A single line has nothing to balance; a text that isn't centred counts as a paragraph from
    // about four lines on.
    if (lines < 1.5 || (layout_.horiAlignmentType != 1 && lines > 3.5)) return;
    double narrow = box_.width / 2, wide = box_.width;
    // Halves the range five times, looking for the narrowest width that needs no more height. For
    // a box of 320 it starts between 160 and 320 and ends within 5. `wide` is a width known to
    // fit, and renderer_ holds the narrowest layout that did.
    for (int i = 0; i < 5; ++i) {
        const double middle = (narrow + wide) / 2;
        auto tried = lay(shrink_, middle, 0);
        const bool same = tried->getSize().height <= height && !tried->isTight();
        (same ? wide : narrow) = middle;
        if (same) renderer_ = std::move(tried);
    }
    if (renderer_->isSplit()) keepPhrases(wide, height);
}

// Chinese may break anywhere, but reads better when a line ends with its phrase: wider lines allow it.
void Text::keepPhrases(double narrow, double height) {
    constexpr int steps = 12;
    // Goes from the balanced width to the full one in twelfths and takes the first layout without
    // a split phrase. From 200 to 320 these are steps of 10. When none will do, the balanced
    // layout stays.
    for (int i = 0; i <= steps; ++i) {
        auto tried = lay(shrink_, narrow + (box_.width - narrow) * i / steps, 0, true);
        if (tried->getSize().height > height || tried->isTight() || tried->isSplit()) continue;
        renderer_ = std::move(tried);
        return;
    }
}

Size Text::getSize() {
    const Size size = renderer().getSize();
    return {size.width * shrink_, size.height * shrink_};
}

void Text::draw(Canvas& canvas) {
    TextRenderer& text = renderer();
    const Point anchor = getAnchor();
    const Box box = Box::anchored(getSize(), anchor.x, anchor.y);
    // The factor is 0 for an anchor x of -0.5, 1 for 0 and 2 for 0.5. The move is in units before
    // shrinking, hence the shrink_ below.
    const double move = text.getFirstMove() * (2 * anchor.x + 1);
    const Transform outside = canvas.transform();
    canvas.apply({shrink_, 0, 0, shrink_, box.left - move * shrink_, box.top});
    text.draw(canvas);
    // The transform is put back, or whatever is drawn next on this canvas would be shrunk and
    // moved too.
    canvas.setTransform(outside);
}

std::shared_ptr<Text> newText(const NodePtr& node, FontPtr font, std::string_view text, int horizontal,
                              int vertical) {
    return node->create<Text>(std::move(font), text, horizontal, vertical);
}
