// Fonts drawn from pictures: AngelCode descriptors (.fnt) with their pages, for figures and titles.
#pragma once

#include "engine/view/font.h"
#include "engine/view/texture.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

// A descriptor as it was read; lengths in pixels of the pages.
struct BitmapFontData {
    struct Char {
        int page = 0; // from 0
        double x = 0, y = 0, width = 0, height = 0, xoffset = 0, yoffset = 0, xadvance = 0;
    };
    std::vector<std::string> pages; // URIs
    std::unordered_map<char32_t, Char> chars;
    double lineHeight = 0, base = 0;
    bool isXml = false;

    // In the text form or the XML form; page names are joined to the folder. What is broken is left out.
    static BitmapFontData read(const std::string& bytes, const std::string& folder);
};

// Characters that a font lacks are left out silently.
inline bool IGNORE_FONT_CHAR_WARNING = false;

class Font : public TextFont {
  public:
    // Read once for each URI. A file that is missing is logged, and the font draws nothing.
    static std::shared_ptr<Font> newWithUri(const std::string& uri);
    static std::shared_ptr<Font> newWithXml(const std::string& uri) { return newWithUri(uri); }

    // `scale`: pixels of the pages for one design pixel.
    Font(std::shared_ptr<const BitmapFontData> data, double scale);

    // One line for each line feed, left to right: only the line height of the layout counts. A character that
    // the font lacks is logged and left out.
    std::unique_ptr<TextRenderer> generateRenderer(const std::string& text,
                                                   const TextLayout& layout) override;

    double lineHeight() const { return data_->lineHeight / scale_; }

  private:
    std::shared_ptr<const BitmapFontData> data_;
    double scale_;
    std::vector<TexturePtr> pages_;
};
