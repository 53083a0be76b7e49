// Texts on the screen.
#pragma once

#include "engine/view/font.h"
#include "engine/view/node.h"

#include <memory>
#include <string>
#include <string_view>

// One text in one font. It is laid out when it changes, never while it is drawn.
class Text : public DisplayNode {
  public:
    explicit Text(FontPtr font, std::string_view text = {}, int horizontal = 0, int vertical = 0);

    // The game's own text: "${NAME}" stands for an entry of the string table (engine/view/textkeys.h), "|"
    // begins a mark (see TextLayout).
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

    // Keeps the text within a box, whatever it says. `wrap` breaks lines, and shrinks when that isn't enough;
    // `shrink` keeps the lines as they are and shrinks; what is still too long at 60 % of the size ends in an
    // ellipsis, but for a figure, which is always seen whole. `ellipsis` never shrinks. A height of 0 has no end.
    enum class Fit { none, wrap, shrink, ellipsis };
    void setFit(Fit fit, double width, double height = 0);

    Size getSize() override;

  protected:
    void draw(Canvas& canvas) override;

  private:
    // Lays the text out when it has changed.
    TextRenderer& renderer();
    std::unique_ptr<TextRenderer> lay(double shrink, double maxWidth, int maxLines,
                                      bool phrases = false) const;
    void fitWrapped();
    void fitShrunk();
    void balance();
    void keepPhrases(double narrow, double height);

    FontPtr font_;
    std::string text_;
    TextLayout layout_;
    Fit fit_ = Fit::none;
    Size box_;
    double shrink_ = 1;
    std::unique_ptr<TextRenderer> renderer_; // none: to be laid out
};

std::shared_ptr<Text> newText(const NodePtr& node, FontPtr font, std::string_view text = {},
                              int horizontal = 0, int vertical = 0);
