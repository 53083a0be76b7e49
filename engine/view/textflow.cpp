/*
 * Turns a text into letters and images with a place for each. Flow does it in three passes that
 * need their order: read() makes the items and resolves the marks, breakLines() groups them into
 * lines and gives each its x within its line, and place() aligns the lines and sets the heights. A
 * line is only a range of indexes into out_.items, so nothing before the end of a stored line may
 * be added or removed until the lines are done with.
 */
#include "engine/view/textflow.h"

#include "engine/core/utf8.h"
#include "engine/view/display.h"
#include "engine/view/glyphs.h"

#include <algorithm>
#include <string_view>

namespace {
constexpr char32_t ellipsis = U'\u2026';
constexpr double leastPhrase = 0.3; // of a line's width: a shorter one would leave it too empty

bool contains(std::u32string_view set, char32_t c) {
    return set.find(c) != set.npos;
}

// The ranges also take in kana, Hangul and full-width forms, which are broken in the same way.
bool isChinese(char32_t c) {
    return (c >= 0x2E80 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
           (c >= 0x20000 && c < 0x40000);
}

// Joiners, variants and skin tones only change the character before them.
bool isModifier(char32_t c) {
    return (c >= 0x200B && c <= 0x200F) || c == 0x2060 || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF ||
           (c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0000 && c < 0xE0200) || (c >= 0x300 && c < 0x370);
}

// The order counts: the bans on a stop at the start of a line and on an opening bracket at its end
// come before the rule that Chinese may break anywhere. So "好。" stays together, while "well-known"
// may break after its hyphen.
bool canBreak(const TextItem& before, const TextItem& after) {
    const char32_t a = before.character, b = after.character;
    if (b == ' ') return false; // spaces hang over the end of their line
    if (a == ' ') return true;
    if (contains(
            U"!),.:;?]}%"
            U"\u2019\u201D\u2026\u3001\u3002\u300B\u300D\u300F\u3011\uFF01\uFF09\uFF0C\uFF1A\uFF1B\uFF1F",
            b))
        return false;
    if (contains(U"([{\u2018\u201C\u300A\u300C\u300E\u3010\uFF08", a)) return false;
    return isChinese(a) || isChinese(b) || a == 0 || b == 0 || a == '-';
}

// Only the Chinese stops count; a plain "," or "." ends no phrase here.
bool endsPhrase(char32_t c) {
    return contains(U"\u3001\u3002\uFF01\uFF0C\uFF1A\uFF1B\uFF1F", c);
}

// Serves for one run: the result is moved out at the end, and the lines are not cleared. It keeps
// references to the font and the layout, which must outlive it.
class Flow {
  public:
    Flow(const ttffont::Font& font, const TextLayout& layout) : font_(font), layout_(layout) {}

    TextFlow run(const std::string& text) {
        std::u32string characters;
        for (size_t at = 0; at < text.size();) characters += nextUtf8(text, at);
        read(characters);
        breakLines();
        place();
        return std::move(out_);
    }

  private:
    struct Line {
        size_t first, last; // items, the last one excluded
        // `base` is the height that the line has by its text alone, `height` the same or that of a
        // taller image.
        double width = 0, height = 0, base = 0;
    };

    double size() const { return font_.args().pixelHeight; }

    // "||" is a bar, "|c" with eight hex digits sets the colour from there on, and "|{key}" is an
    // image. A bar before any other character vanishes together with it, and so does a bar at the
    // end.
    void read(const std::u32string& text) {
        std::optional<Color> color;
        for (size_t i = 0; i < text.size(); ++i) {
            if (text[i] != '|' || !layout_.marks) {
                addLetter(text[i], color);
                continue;
            }
            if (++i == text.size()) break;
            if (text[i] == '|') {
                addLetter('|', color);
            } else if (text[i] == 'c') {
                // A colour that is cut short or no colour ends in the text as it stands.
                if (const auto read = readColor(std::u32string_view(text).substr(i + 1, 8))) {
                    color = read;
                    // Skips the digits; the loop itself steps past the last one.
                    i += 8;
                }
            } else if (text[i] == '{') {
                const size_t end = text.find(U'}', i);
                // Without a closing brace, reading ends here and the rest is not shown.
                if (end == text.npos) break;
                addImage(std::string(text.begin() + static_cast<long>(i) + 1,
                                     text.begin() + static_cast<long>(end)),
                         color);
                i = end;
            }
        }
    }

    static std::optional<Color> readColor(std::u32string_view digits) {
        if (digits.size() < 8) return {};
        uint32_t value = 0;
        for (const char32_t c : digits) {
            const size_t digit =
                std::u32string_view(U"0123456789abcdef").find(c >= 'A' && c <= 'F' ? c + 32 : c);
            if (digit == std::u32string_view::npos) return {};
            value = value << 4 | static_cast<uint32_t>(digit);
        }
        // The first two digits are the alpha: ff0080ff is an opaque 0080ff.
        return Color::hex(value & 0xFFFFFF, (value >> 24) / 255.0);
    }

    void addLetter(char32_t character, const std::optional<Color>& color) {
        const bool joined = joins_;
        // Set before anything returns, because the joiner itself makes no item and the next letter
        // has to know of it.
        joins_ = character == 0x200D;
        TextItem item;
        item.character = character;
        item.color = color;
        if (character != '\n') {
            // A line feed is kept without a glyph, since breakLines() needs it; other control
            // characters are dropped.
            if (character < 32 || isModifier(character) || !findGlyph(item, joined)) return;
        }
        out_.items.push_back(item);
    }

    bool findGlyph(TextItem& item, bool joined) const {
        GlyphAtlas& atlas = *display().glyphs;
        // What no face has is shown as one box.
        for (const char32_t character : {item.character, U'\u25A1', U'?'}) {
            // In a joined sequence, a part that no face has is left out, where a letter by itself
            // would become a box.
            if (character != item.character && joined) return false;
            // The faces are asked in their order and the first that has the glyph wins; glyph 0
            // means that a face lacks it.
            for (const int face : font_.faces())
                if (const auto measure = atlas.measure(face, character); measure.glyph != 0) {
                    item.face = face;
                    item.glyph = measure.glyph;
                    item.advance = measure.advance * size();
                    return true;
                }
        }
        return false;
    }

    void addImage(const std::string& key, const std::optional<Color>& color) {
        const ttffont::ImageCharacter* image = font_.image(key);
        // An unknown key leaves no gap.
        if (!image) return;
        TextItem item;
        item.image = image;
        item.color = color;
        item.advance = image->width;
        out_.items.push_back(item);
    }

    // The extra space between item i and the one before it, so i must be at least 1. Letters of
    // different faces have none.
    double kerning(size_t i) const {
        const TextItem &a = out_.items[i - 1], &b = out_.items[i];
        if (a.face < 0 || a.face != b.face) return 0;
        return display().glyphs->kerning(a.face, a.glyph, b.glyph) * size();
    }

    // There is at least one line, even for an empty text, and place() relies on that. A line feed
    // belongs to no line: `next` steps over it, and one at the end of the text opens an empty last
    // line.
    void breakLines() {
        const std::vector<TextItem>& items = out_.items;
        size_t first = 0;
        while (true) {
            const bool isLast =
                layout_.maxLines > 0 && static_cast<int>(lines_.size()) + 1 == layout_.maxLines;
            const size_t end = lineEnd(first, isLast);
            const size_t next = end < items.size() && items[end].character == '\n' ? end + 1 : end;
            const bool ended = end == items.size();
            // On the last line allowed, an ellipsis is due only when something visible is left
            // over.
            if (isLast && !ended && !isBlank(next)) {
                addCutLine(first, end);
                break;
            }
            addLine(first, end);
            if (ended || isLast) break;
            first = next;
        }
    }

    bool isBlank(size_t from) const {
        return std::all_of(
            out_.items.begin() + static_cast<long>(from), out_.items.end(),
            [](const TextItem& item) { return item.character == ' ' || item.character == '\n'; });
    }

    // The item that the line no longer holds. A line that will be cut anyway is filled to its end.
    size_t lineEnd(size_t first, bool fill) {
        const std::vector<TextItem>& items = out_.items;
        double width = 0;
        // `chance` is the last place where the line may break, `phrase` the last one behind a
        // Chinese stop. With a width of 200 a phrase counts only when the line up to it is wider
        // than 60. While either equals `first`, none has been found.
        size_t chance = first, phrase = first;
        for (size_t i = first; i < items.size(); ++i) {
            if (items[i].character == '\n') return i;
            if (i > first) {
                width += kerning(i);
                if (canBreak(items[i - 1], items[i])) chance = i;
                if (chance == i && endsPhrase(items[i - 1].character) && width > leastPhrase * layout_.maxWidth)
                    phrase = i;
            }
            width += items[i].advance;
            // A space never overflows, as it hangs over the end; the tiny allowance absorbs
            // rounding, so that a line of exactly the full width still fits.
            if (layout_.maxWidth <= 0 || width <= layout_.maxWidth + 1e-6 || items[i].character == ' ')
                continue;
            if (fill) return i;
            // An earlier break behind a phrase is preferred when the layout asks for it or when it
            // saves a lonely last letter; otherwise the line is filled up to `chance`.
            if (phrase > first && (layout_.phrases || isLeftAlone(phrase, chance))) return phrase;
            if (chance > first) {
                const char32_t last = items[chance - 1].character, next = items[chance].character;
                // Notes that a line ends inside a Chinese phrase, that is, neither at a space nor
                // at a stop.
                out_.split |= (isChinese(last) || isChinese(next)) && last != ' ' && !endsPhrase(last);
                return chance;
            }
            out_.tight = true;
            // No break was allowed, so a word is cut in two. A line takes at least one item, even
            // one that is too wide, or breakLines() would never get on.
            return std::max(i, first + 1);
        }
        return items.size();
    }

    // Whether a paragraph's last line would hold a single Chinese letter and its stop, when all from the phrase on
    // could share it.
    bool isLeftAlone(size_t phrase, size_t next) const {
        double width = 0;
        size_t i = phrase;
        for (; i < out_.items.size() && out_.items[i].character != '\n'; ++i) width += out_.items[i].advance;
        // With a phrase at 10, a break at 18 and the paragraph's end at 20, two items would be
        // left over; if items 10 to 19 fit in one line, the break moves to 10.
        return i <= next + 2 && isChinese(out_.items[next].character) && width <= layout_.maxWidth;
    }

    // Sets each x from the line's own left edge; place() adds the alignment later, when the widest
    // line is known.
    void addLine(size_t first, size_t end) {
        Line line{first, end};
        bool chinese = false;
        double tallest = 0;
        for (size_t i = first; i < end; ++i) {
            TextItem& item = out_.items[i];
            if (i > first) line.width += kerning(i);
            item.x = line.width;
            line.width += item.advance;
            chinese = chinese || isChinese(item.character);
            if (item.image) tallest = std::max(tallest, item.image->height);
        }
        // Spaces at the end have no width: they would push a centred line aside.
        for (size_t i = end; i > first && out_.items[i - 1].character == ' '; --i)
            line.width -= out_.items[i - 1].advance;
        const ttffont::Style& style = font_.style();
        // A height set in the layout counts before the font's. Otherwise one Chinese letter is
        // enough to give the whole line the Chinese height.
        line.base = layout_.lineHeight > 0 ? layout_.lineHeight
                                           : size() * (chinese ? style.chineseLineHeight : style.lineHeight);
        line.height = std::max(line.base, tallest);
        lines_.push_back(line);
    }

    void addCutLine(size_t first, size_t end) {
        out_.tight = true;
        TextItem dots;
        dots.character = ellipsis;
        if (end > first) dots.color = out_.items[end - 1].color;
        findGlyph(dots, false);
        // The dots' room is taken first. With a width of 100, dots of 10 and letters of 20, four
        // letters stay (90), as a fifth would make 110. When nothing fits beside them, the dots
        // stand alone.
        double width = dots.advance;
        size_t keep = first;
        for (size_t i = first; i < end; ++i) {
            width += out_.items[i].advance + (i > first ? kerning(i) : 0);
            if (layout_.maxWidth > 0 && width > layout_.maxWidth) break;
            keep = i + 1;
        }
        while (keep > first && out_.items[keep - 1].character == ' ') --keep;
        // Throws away all that follows the cut, so no line can come after this one.
        out_.items.resize(keep);
        out_.items.push_back(dots);
        addLine(first, keep + 1);
    }

    // Things smaller than their line stand at its top, in its middle or at its foot.
    double lift(const Line& line, double height) const {
        // For an image of 20 in a line of 40 the three cases give 20, 10 and 0.
        return layout_.verticalAlignmentType == 0   ? line.height - height
               : layout_.verticalAlignmentType == 1 ? (line.height - height) / 2
                                                    : 0;
    }

    void place() {
        const auto& metrics = font_.getLineHeight();
        double widest = 0;
        for (const Line& line : lines_) widest = std::max(widest, line.width);
        // An image taller than the text pushes the first baseline down. With an ascender of 24, a
        // base of 30 and an image of 50, it lies at 24 + 50 - 30 = 44; each further line adds its
        // own height.
        double baseline = metrics.ascender + lines_.front().height - lines_.front().base;
        for (size_t n = 0; n < lines_.size(); ++n) {
            const Line& line = lines_[n];
            if (n > 0) baseline += line.height;
            // Lines are aligned within the widest one, not within the layout's maxWidth. If that
            // is 100, a line of 60 moves by 0, 20 or 40.
            const double shift = layout_.horiAlignmentType == 0   ? 0
                                 : layout_.horiAlignmentType == 1 ? (widest - line.width) / 2
                                                                  : widest - line.width;
            for (size_t i = line.first; i < line.last; ++i) {
                TextItem& item = out_.items[i];
                item.x += shift;
                // For an image y is its top edge, counted up from the foot of the line; for a
                // letter it is the baseline.
                item.y = item.image ? baseline - metrics.descender - item.image->height -
                                          lift(line, item.image->height)
                                    : baseline - lift(line, line.base);
            }
        }
        out_.size = {widest, baseline - metrics.descender};
        // The line feeds go last: removing them earlier would shift the indexes that the lines
        // hold.
        std::erase_if(out_.items, [](const TextItem& item) { return item.character == '\n'; });
    }

    const ttffont::Font& font_;
    const TextLayout& layout_;
    TextFlow out_;
    std::vector<Line> lines_;
    // Whether the character read last was a joiner (U+200D).
    bool joins_ = false;
};
} // namespace

TextFlow flowText(const ttffont::Font& font, const std::string& text, const TextLayout& layout) {
    return Flow(font, layout).run(text);
}
