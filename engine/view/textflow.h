// The layout of texts in TrueType fonts: from characters to lines.
#pragma once

#include "engine/view/ttffont.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// A letter or a picture of a text, in design pixels.
struct TextItem {
    char32_t character = 0; // 0: a picture
    int face = -1;
    uint16_t glyph = 0;
    const ttffont::ImageCharacter* image = nullptr;
    std::optional<Color> color; // none: the text's own
    double advance = 0;
    double x = 0, y = 0; // of the pen on the baseline; of a picture's top left corner
};

struct TextFlow {
    std::vector<TextItem> items;
    Size size;
    bool tight = false; // a word was broken or the text cut
    bool split = false; // a line of Chinese ends amid a phrase
};

TextFlow flowText(const ttffont::Font& font, const std::string& text, const TextLayout& layout);
