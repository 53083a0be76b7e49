// TrueType fonts at any size, drawn from one shared atlas.
#pragma once

#include "engine/view/color.h"
#include "engine/view/font.h"
#include "engine/view/presentations.h"

#include <memory>
#include <string>
#include <vector>

class Animation;

namespace ttffont {
// The faces that a text is set in: each character is taken from the first one that has it.
struct Style {
    std::vector<std::string> faces; // URIs
    // Line height as a share of the size. A line with Chinese takes the second one.
    double lineHeight = 1.3;
    double chineseLineHeight = 1.45;
};

// Named styles ("title", "text"), which the program sets up once from its assets.
void setStyle(const std::string& name, Style style);

struct FontArgs {
    std::string style;      // a named style
    std::string uri;        // or a single face
    double pixelHeight = 0; // size of the em square in design pixels
    double outline = 0;     // width of the whole stroke behind the letters: half of it shows
    Color outlineColor = Color::hex(0x060C18);
};

// A size of a style. Fonts are cheap: glyphs are shared by all of them. They are drawn at the size that they
// have on the screen, so they are sharp on every phone.
class Font : public TextFont, public std::enable_shared_from_this<Font> {
  public:
    // Without a face or a size it is logged, and the font draws in the default style at 22.
    explicit Font(FontArgs args);
    ~Font() override;

    const FontArgs& args() const { return args_; }

    // In design pixels; the descender is negative.
    struct Metrics {
        double lineHeight, ascender, descender;
    };
    Metrics getLineHeight() const;

    std::unique_ptr<TextRenderer> generateRenderer(const std::string& text,
                                                   const TextLayout& layout) override;
    std::shared_ptr<TextFont> scaled(double share) override;

    // Pictures within texts, set by "|{key}".
    struct ImageCharacter {
        TexturePtr texture;
        double width = 0, height = 0; // in design pixels
        std::optional<TexturePart> srcRect;
    };
    void insertImageCharacter(const std::string& key, ImageCharacter data);
    // Frames of a sheet by their full names: {{"chip", "icon_chip.png"}}. A missing frame is logged.
    void insertImageCharacterWithAni(const Animation& sets,
                                     const std::vector<std::pair<std::string, std::string>>& data);

  private:
    friend class Layouter;

    FontArgs args_;
    std::shared_ptr<std::unordered_map<std::string, ImageCharacter>> images_;
};

// One font object for the same arguments, kept for the program's life.
std::shared_ptr<Font> cached(const FontArgs& args);
} // namespace ttffont
