// Fonts drawn from pictures: AngelCode descriptors (.fnt) with their pages, for figures and titles.
#pragma once

#include "engine/view/font.h"

#include <memory>
#include <string>

struct BitmapFontData;

class Font : public TextFont {
  public:
    // Reads the descriptor, in its text or its XML form, once for each URI. A file that is missing or broken
    // is logged, and the font draws nothing.
    static std::shared_ptr<Font> newWithUri(const std::string& uri);

    explicit Font(std::shared_ptr<const BitmapFontData> data) : data_(std::move(data)) {}

    // Lines break at line feeds only; the first text line height is the file's.
    std::unique_ptr<TextRenderer> generateRenderer(const std::string& text,
                                                   const TextLayout& layout) override;

  private:
    std::shared_ptr<const BitmapFontData> data_;
};
