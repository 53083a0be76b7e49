// TrueType fonts at any size, drawn from one shared atlas.
#pragma once

#include "engine/view/color.h"
#include "engine/view/font.h"
#include "engine/view/presentations.h"

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

class Animation;

// Shows how texts are laid out: a green box around the place of each letter, a red line along each baseline.
inline bool DEBUG_FONT = false;

namespace ttffont {
// The faces that a text is set in: each character is taken from the first one that has it.
struct Style {
    std::vector<std::string> faces; // absolute URIs
    // From one baseline to the next, as a share of the size. A line with Chinese takes the second one.
    double lineHeight = 1.3;
    double chineseLineHeight = 1.45;
};

// Named styles, such as "title" and "text", which the program sets up once from its assets.
void setStyle(const std::string& name, Style style);

struct FontArgs {
    std::string style = {}; // a named style
    std::string uri = {};   // or a single face, for what the style lacks or in its place
    double pixelHeight = 0; // size of the em square in design pixels
    double outline = 0;     // width of the whole stroke behind the letters: half of it shows
    Color outlineColor = Color::hex(0x060C18);
};

// Pictures within texts, set by "|{key}"; sizes in design pixels.
struct ImageCharacter {
    TexturePtr texture;
    double width = 0, height = 0;
    std::optional<TexturePart> srcRect; // none: the whole texture
};

// A size of a style. Fonts are cheap: glyphs are shared by all of them, and drawn at the size that they have
// on the screen, so texts are sharp on every phone.
class Font : public TextFont {
  public:
    // Missing faces and a missing size are logged; the font then draws nothing, or at a size of 22.
    explicit Font(FontArgs args);

    const FontArgs& args() const { return args_; }

    // Design pixels. The ascender and the descender (negative) enclose the capitals evenly, so a text that is
    // centred looks centred.
    struct Metrics {
        double lineHeight = 0, ascender = 0, descender = 0;
    };
    const Metrics& getLineHeight() const { return metrics_; }

    std::unique_ptr<TextRenderer> generateRenderer(const std::string& text,
                                                   const TextLayout& layout) override;

    void insertImageCharacter(const std::string& key, ImageCharacter data) { images_[key] = std::move(data); }
    // Frames of a sheet by their full names: {{"chip", "icon_chip.png"}}. A missing frame is logged.
    void insertImageCharacterWithAni(const Animation& sets,
                                     const std::vector<std::pair<std::string, std::string>>& data);

    // For the layout.
    const std::vector<int>& faces() const { return faces_; }
    const Style& style() const { return style_; }
    const ImageCharacter* image(const std::string& key) const;

  private:
    FontArgs args_;
    Style style_;
    std::vector<int> faces_; // of the atlas
    Metrics metrics_;
    std::unordered_map<std::string, ImageCharacter> images_;
};

// One font for the same arguments, kept for the program's life.
std::shared_ptr<Font> cached(const FontArgs& args);
} // namespace ttffont
