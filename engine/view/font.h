// What a text needs of a font.
#pragma once

#include "engine/view/geometry.h"

#include <memory>
#include <string>

class Canvas;

// How a text is laid out; lengths in design pixels.
struct TextLayout {
    double lineHeight = 0; // 0: the font's own
    double maxWidth = 0;   // lines wrap here; 0: only at line feeds
    int maxLines = 0;      // when there is more, the last one ends in an ellipsis; 0: as many as there are
    double share = 1;      // at which it will be drawn, so that its letters are made at that size
    bool phrases = false;  // Chinese, which may break anywhere, breaks after a comma or a stop where it can
    // 0 left or top, 1 centre, 2 right or bottom: lines within the widest line, small things within a line.
    int horiAlignmentType = 0;
    int verticalAlignmentType = 0;
    // Marks are read: "|cAARRGGBB" changes the colour, "|{key}" sets a picture, "||" is a bar. Without them a
    // text is drawn as it is written.
    bool marks = true;
};

// A text laid out once and drawn each frame, with its top left corner at the origin.
class TextRenderer {
  public:
    virtual ~TextRenderer() = default;
    virtual void draw(Canvas& canvas) = 0;
    virtual Size getSize() const = 0;
    // How far a text is moved so that its last figure looks centred; most fonts have none.
    virtual double getFirstMove() const { return 0; }
    // A word was broken or the text cut, for want of room.
    virtual bool isTight() const { return false; }
    // A line of Chinese ends amid a phrase.
    virtual bool isSplit() const { return false; }
};

class TextFont {
  public:
    virtual ~TextFont() = default;
    virtual std::unique_ptr<TextRenderer> generateRenderer(const std::string& text,
                                                           const TextLayout& layout) = 0;
};
using FontPtr = std::shared_ptr<TextFont>;
