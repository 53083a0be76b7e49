// Texts on the screen.
#pragma once

#include "engine/view/font.h"
#include "engine/view/node.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// One text in one font. It is laid out when it changes, never while it is drawn.
class Text : public DisplayNode {
  public:
    explicit Text(FontPtr font, std::string_view text = {}, int horizontal = 0, int vertical = 0);

    // The game's own text: "${NAME}" becomes the entry of the string table, "|" begins a mark (see
    // TextLayout).
    void setText(std::string_view text);
    // What a player or the server wrote, drawn as written.
    void setPlainText(std::string_view text);
    // As it is shown, with its keys replaced.
    const std::string& getText() const { return text_; }

    void setFont(FontPtr font);
    void setLineHeight(double lineHeight); // 0: the font's own
    void setAlignment(int horizontal, int vertical);

    // Lines wrap at this width; 0: only at line feeds.
    void setMaxWidth(double width);
    double getMaxWidth() const { return layout_.maxWidth; }

    // Keeps the text within a box, whatever it says. `wrap` breaks lines, then shrinks; `shrink` keeps its
    // lines as they are and shrinks; neither goes below 60 % of the size: what is longer still ends in an
    // ellipsis. `ellipsis` never shrinks. A height of 0 has no end.
    enum class Fit { none, wrap, shrink, ellipsis };
    void setFit(Fit fit, double width, double height = 0);

    Size getSize() override;

  protected:
    void draw(Canvas& canvas) override;

  private:
    void rebuild();
    TextRenderer& renderer();
    std::unique_ptr<TextRenderer> fitted();

    FontPtr font_;
    std::string text_;
    TextLayout layout_;
    Fit fit_ = Fit::none;
    Size box_;
    std::unique_ptr<TextRenderer> renderer_;
};

std::shared_ptr<Text> newText(const NodePtr& node, FontPtr font, std::string_view text = {},
                              int horizontal = 0, int vertical = 0);

// Text keys: "${NAME}" with a name of letters, digits and underscores.
namespace textkeys {
// Answers a key's text, or nothing (null) when the table lacks it.
using Table = std::function<const std::string*(std::string_view key)>;

// From now on texts that are set have their keys replaced; until then they stay as written. Also known as
// setAutoVariantReplace.
void setTable(Table table);

// Each key by its entry, in one pass; a key without one is logged and shows as "nil".
std::string replace(std::string_view text);

// Makes a player's or the server's text safe within one of the game's own: it is drawn as written there.
std::string plain(std::string_view text);
} // namespace textkeys
