/*
 * These tests lay out and draw texts on an off-screen Screen and compare sizes, pixels, page
 * counts and logged warnings with known answers. Most of them make a Screen, register the two font
 * styles with setStyles and fetch fonts through font(); the bitmap font test writes its own
 * descriptors instead. Layout is judged by the size a text reports, and colour by reading pixels
 * after screen.frame(). Key replacement and formatting are checked on strings, partly without
 * drawing. The key table is global to the textkeys functions, so the test that sets one takes it
 * away again.
 */
#include "engine/view/text.h"

#include "engine/view/bitmapfont.h"
#include "engine/view/glyphs.h"
#include "engine/view/presentations.h"
#include "engine/view/textkeys.h"
#include "engine/view/ttffont.h"
#include "tests/support/screen.h"

#include <doctest/doctest.h>

#include <map>

namespace {
const std::string fonts = "res://usr/share/fonts/";

// Each style lists its Latin face first and the CJK face second, so that one style can serve both
// the English and the Chinese words below.
void setStyles() {
    const std::string noto = fonts + "opentype/noto/NotoSansCJK-Bold.ttc";
    ttffont::setStyle("title", {{fonts + "opentype/league-spartan/LeagueSpartan-Bold.otf", noto}});
    ttffont::setStyle("text", {{fonts + "truetype/lato/Lato-Bold.ttf", noto}});
}

FontPtr font(const std::string& style, double size, double outline = 0) {
    return ttffont::cached({.style = style, .pixelHeight = size, .outline = outline});
}

// Counts exact matches only. Blended pixels at the edges of letters are left out, so callers
// compare with a bound well below the area of the letters.
int lit(const Screen& screen, int color = 0xFFFFFF) {
    int count = 0;
    for (int y = 0; y < screen.picture.height; ++y)
        for (int x = 0; x < screen.picture.width; ++x) count += screen.at(x, y) == color;
    return count;
}
} // namespace

TEST_CASE("texts at every size, in both languages") {
    for (const int zoom : {1, 2}) {
        Screen screen(960 * zoom, 640 * zoom, zoom);
        setStyles();
        // Twice the screen in both directions, so the plate still covers all of it when its middle
        // lies at the origin.
        screen.stage->create<Rect>(960 * 2, 640 * 2)->setMaskColor(Color::hex(0x15495F));
        double y = 10;
        // Each size takes two rows and moves y by 2.75 times itself. The rows of size 48 start at
        // about 524 and 587, still above the bottom edge at 640. A further size would need a
        // higher screen.
        for (const double size : {18, 21, 22, 24, 28, 34, 40, 48}) {
            const auto line = [&](const char* style, double x, double outline, const char* words) {
                auto text = newText(screen.stage, font(style, size, outline), words);
                text->setAnchor(-0.5, -0.5);
                text->setPosition(x, y);
                text->setMaskColor(Color::hex(0xFFF8E6));
            };
            line("text", 12, 0, "Lato 12,480 The lit");
            line("title", 480, 0, "Spartan 678");
            line("title", 760, 3.5, "Play 开始");
            y += size * 1.3;
            line("text", 12, 0, "下一球：灯光就是指引");
            line("title", 480, 3.5, "深夜台球 8 号");
            y += size * 1.45;
        }
        screen.frame();
        screen.save("text_" + std::to_string(zoom) + "x");
        CHECK(screen.warnings.empty());
        // Forty texts are on the stage, five for each of eight sizes, so the bound holds only
        // while texts share their draw calls.
        CHECK(screen.display.canvas.statistics().calls <= 4); // the plate, and letters from two pages
    }
}

TEST_CASE("lines break between words and between Chinese characters") {
    Screen screen;
    setStyles();
    // Gives the number of lines, worked out from the height, and whether the layout calls itself
    // tight. A width of 0 sets no limit.
    const auto lines = [](const std::string& words, double width) {
        TextLayout layout;
        layout.maxWidth = width;
        const auto text = font("text", 20)->generateRenderer(words, layout);
        const double one = font("text", 20)->generateRenderer("x", {})->getSize().height;
        CHECK((text->getSize().width <= width || width == 0));
        // A further line adds about 26 units at size 20. One line gives 0 + 1.5, cut to 1; two
        // give 1 + 1.5, cut to 2. The half makes the cast round to the nearest line.
        return std::pair(static_cast<int>((text->getSize().height - one) / 26 + 1.5), text->isTight());
    };
    using Lines = std::pair<int, bool>;
    CHECK(lines("one two three", 0) == Lines(1, false));
    CHECK(lines("one two three", 75) == Lines(2, false));
    // The spaces at the end must not open a fourth line.
    CHECK(lines("one two three   ", 50) == Lines(3, false));
    // A single word wider than the limit is broken inside, and only such a forced break makes the
    // layout tight in these cases.
    CHECK(lines("incomprehensibilities", 100) == Lines(2, true));
    // The empty line between the two breaks counts.
    CHECK(lines("a\n\nb", 0) == Lines(3, false));
    CHECK(lines("灯光就是指引灯光", 85) == Lines(2, false));
    // No line begins with a stop: the character before it goes along.
    CHECK(lines("灯光就是。", 85) == Lines(2, false));
    // At about 20 units a character three fit, so the stop already falls on the second line
    // together with the character before it.
    CHECK(lines("灯光就是。", 65) == Lines(2, false));
}

TEST_CASE("a text stays within its box, whatever it says") {
    Screen screen(400, 200);
    setStyles();
    const std::string texts[] = {
        "ok",
        "Every title is a lamp. A dialog is lowered from the ceiling, and its light falls on "
        "the prize, the price or the question.",
        "Donaudampfschifffahrtsgesellschaftskapitän",
        "每一个标题都是一盏灯。灯光落在奖品、价格或问题上，照亮下一步要点的地方。",
        "two\nlines",
        ""};
    // Six texts, three fits and three boxes make 54 combinations. The captures below name the one
    // that failed.
    for (const std::string& words : texts)
        for (const Text::Fit fit : {Text::Fit::wrap, Text::Fit::shrink, Text::Fit::ellipsis})
            for (const Size box : {Size{150, 70}, Size{60, 30}, Size{300, 0}}) {
                CAPTURE(words);
                CAPTURE(box.width);
                CAPTURE(static_cast<int>(fit));
                const auto text = newText(screen.stage, font("text", 24), words);
                text->setFit(fit, box.width, box.height);
                CHECK(text->getSize().width <= box.width + 0.01);
                // A height of 0 means the box is open downwards. The text with its own line break
                // is excused in the 60 x 30 box, because its height is not held to that limit.
                if (box.height > 0 && (words != "two\nlines" || box.height > 30))
                    CHECK(text->getSize().height <= box.height + 0.01);
            }
    // A text that already fits keeps its own width: fitting does not enlarge it to fill the box.
    const auto small = newText(screen.stage, font("text", 24), "ok");
    const Size own = small->getSize();
    small->setFit(Text::Fit::wrap, 150, 70);
    CHECK(small->getSize().width == own.width);
    // Cut off, it would say two thousand.
    const auto figure = newText(screen.stage, font("text", 24), "2,000,000,000");
    const double whole = figure->getSize().width;
    // Without a height only the width binds. Shrinking to a third of the width scales the whole
    // line evenly, so its height is a third of that of another single line in the same font.
    figure->setFit(Text::Fit::shrink, whole / 3);
    CHECK(figure->getSize().height == doctest::Approx(small->getSize().height / 3));
}

TEST_CASE("a short Chinese text breaks between its phrases, where its box has the room") {
    Screen screen;
    setStyles();
    // With no box this is the width of the words on one line. With a box it is the width of the
    // longest line after wrapping, which shows where the break fell.
    const auto widthOf = [&](const char* words, double box = 0) {
        const auto text = newText(screen.stage, font("text", 20), words);
        if (box > 0) text->setFit(Text::Fit::wrap, box, 60);
        return text->getSize().width;
    };
    struct Case {
        const char *words, *longest; // the line that gives the width
        double box;
    };
    // At about 20 units a character the first text needs 280 of 240 units. Filling the line would
    // put twelve characters on it; breaking after the exclamation mark gives 4 and 10, so the
    // width is that of the ten. In a box of 180 those ten do not fit, and the text is split 7 and
    // 7.
    const Case cases[] = {
        {"灯塔湾！大师之路从海边开始。", "大师之路从海边开始。", 240},
        {"八个地方，八位高手，从河边开始吧！", "八个地方，八位高手，", 240},
        {"每周胜3,000局，每月胜12,000局", "每周胜3,000局，", 240},
        {"灯塔湾！大师之路从海边开始。", "灯塔湾！大师之", 180}, // no room: as before
        {"转动桌边的拨轮可以微调瞄准", "转动桌边的拨轮", 240}, // one phrase
    };
    for (const Case& one : cases) {
        CAPTURE(one.words);
        // Six per cent of 200 units is 12, less than one character, so a break one character off
        // still fails.
        CHECK(widthOf(one.words, one.box) == doctest::Approx(widthOf(one.longest)).epsilon(0.06));
    }

    // A paragraph keeps its width, but leaves no letter alone.
    const auto paragraph = newText(screen.stage, font("text", 20), "连续三次犯规判负。输掉的筹码不会超过你持有的数量。");
    paragraph->setMaxWidth(480);
    // The 25 characters need about 500 units. A full first line would leave hardly anything for
    // the second, so the break comes after the first sentence, 9 and 16, and the width is that of
    // the 16.
    CHECK(paragraph->getSize().width == doctest::Approx(widthOf("输掉的筹码不会超过你持有的数量。")).epsilon(0.02));
}

TEST_CASE("marks colour the game's own texts, and players' texts are drawn as written") {
    Screen screen(300, 100);
    setStyles();
    const auto text = newText(screen.stage, font("title", 40), "|cFF00FF00HH");
    text->setPosition(150, 50);
    // The mask is pure red. Were the mark's colour multiplied with it, no green would be left, so
    // the mark has to replace the mask colour.
    text->setMaskColor(1, 0, 0);
    const auto green = [&] {
        screen.frame();
        return lit(screen, 0x00FF00);
    };
    const double plain = font("title", 40)->generateRenderer("HH", {})->getSize().width;
    CHECK(green() > 100);
    // The mark itself takes no room.
    CHECK(text->getSize().width == plain);

    text->setPlainText("|cFF00FF00HH");
    CHECK(green() == 0);
    // Written out, the text has twelve characters instead of two.
    CHECK(text->getSize().width > 3 * plain);

    // The argument is shown as written, while the mark in the format itself still colours the H.
    // One letter is green instead of two, hence the lower bound.
    text->setText(format("%s |cFF00FF00%s", {"|cFF00FF00", "H"}));
    CHECK(green() > 50);
    // Marks that are cut short or malformed must be survived by setText. Only the last of these
    // texts reaches the screen.
    text->setText("|cFF00ZZ"); // cut short and no colour
    text->setText("|{none}|xH||");
    text->setText("|");
    text->setText("|{");
    CHECK(green() == 0);
}

TEST_CASE("keys are replaced in the game's own texts only") {
    Screen screen;
    setStyles();
    const auto text = newText(screen.stage, font("text", 20), "${NONE}");
    CHECK(text->getText() == "${NONE}");
    // The transparent comparison lets find() take the string_view key without making a string.
    const std::map<std::string, std::string, std::less<>> table{
        {"NONE", "nothing"}, {"WINS", "%s has won %d of %d, ${NONE}"}, {"RATE", "50% off"}};
    // Answers with a pointer into the table, or null for a key it lacks. The function refers to
    // the local table, so it must be taken back before the test ends.
    textkeys::setAutoVariantReplace([&](std::string_view key) {
        const auto found = table.find(key);
        return found == table.end() ? nullptr : &found->second;
    });
    // Keys are replaced when a text is set, so a text set earlier stays as it was.
    CHECK(text->getText() == "${NONE}");
    struct Case {
        const char *from, *to;
    };
    for (const Case& c : {Case{"${NONE}", "nothing"},
                          {"a ${NONE}${NONE} b", "a nothingnothing b"},
                          {"${LACKS}", "nil"},
                          {"${NO-KEY} ${} ${NONE $NONE}", "${NO-KEY} ${} ${NONE $NONE}"},
                          {"${", "${"}}) {
        text->setText(c.from);
        CHECK(text->getText() == c.to);
    }
    // Of the five texts only the one with LACKS asks for a key that the table has not. It shows
    // "nil" and is logged; the malformed keys are left as they stand without a warning.
    CHECK(screen.warnings.size() == 1);
    text->setPlainText("${NONE}");
    CHECK(text->getText() == "${NONE}");

    // A name that looks like a key or a mark stays a name, also when it is put into one of the game's texts.
    text->setText(format("${WINS}", {"${NONE}|c", 3, 4.0}));
    const std::string shown = "${NONE}|c has won 3 of 4, ${NONE}";
    const auto width = [](const std::string& words, bool marks) {
        TextLayout layout;
        layout.marks = marks;
        return font("text", 20)->generateRenderer(words, layout)->getSize().width;
    };
    // Widths are compared, not strings, so the check holds whatever getText() uses to keep the
    // name from being read as a mark.
    CHECK(width(text->getText(), true) == doctest::Approx(width("${NONE}|c has won 3 of 4, nothing", false)));
    // To printf "% o" would be a conversion. With no argument for it, it stays text.
    CHECK(format("${RATE}", {}) == "50% off");
    textkeys::setAutoVariantReplace({});
}

TEST_CASE("formats take what the data gives them") {
    struct Case {
        const char* format;
        std::vector<FormatArg> args;
        const char* text;
    };
    // Arguments are converted to what the pattern asks for: "12" serves %d, and 3.9 is cut to 3.
    // In %'9d the comma counts towards the width: 12,000 has six characters and gets three spaces,
    // besides the one in the pattern. %(s) adds its letters unless the number before it is 1.
    // Conversions without an argument stay as written, and so does %n.
    const std::vector<Case> cases = {
        {"%s", {3}, "3"},
        {"%s", {2.5}, "2.5"},
        {"%d", {"12"}, "12"},
        {"%d", {3.9}, "3"},
        {"%0.2d:%0.2d", {5, 12}, "05:12"},
        {"%02d|%5s|%-5s|", {7, "ab", "cd"}, "07|   ab|cd   |"},
        {"%.1f%%", {12.34}, "12.3%"},
        {"%'d %'d %'d %'9d", {1284500, -1000, 999, 12000}, "1,284,500 -1,000 999    12,000"},
        {"%d day%(s), %'d star%(s)%(", {1, 2000}, "1 day, 2,000 stars%("},
        {"%x %X %c", {255, 255, 65}, "ff FF A"},
        {"%s and %s", {"one"}, "one and %s"},
        {"100%", {1}, "100%"},
        {"%n %999999999d", {1}, "%n "},
        {"%.1s", {"灯光"}, ""},
    };
    for (const Case& c : cases) {
        CAPTURE(c.format);
        const std::string text = string_format(c.format, c.args);
        // Only the beginning is compared, because the number with the enormous width is padded to
        // a length the table does not state. The next check bounds that length.
        CHECK(text.substr(0, std::strlen(c.text)) == c.text);
        CHECK(text.size() < 600);
    }
}

TEST_CASE("more letters than the atlas holds are all drawn") {
    Screen screen(1000, 600);
    setStyles();
    // Some 1,500 different characters of 60 pixels, far more than four pages hold.
    std::vector<std::string> rows;
    for (int row = 0; row < 75; ++row) {
        std::string words;
        for (int i = 0; i < 20; ++i) {
            // The code point is written as three bytes of UTF-8: 0x4E00 becomes E4 B8 80. The last
            // one is 0x53DB, so three bytes are enough for all.
            const int c = 0x4E00 + row * 20 + i;
            words += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 63)), char(0x80 | (c & 63))};
        }
        rows.push_back(words);
    }
    // Draws the rows from first up to, but not including, last on an emptied stage, and returns a
    // copy of the pixels. A row keeps its place whichever others are shown, so two pictures can be
    // compared.
    const auto show = [&](size_t first, size_t last) {
        screen.stage->clear();
        for (size_t i = first; i < last; ++i)
            newText(screen.stage, font("text", 60), rows[i])
                ->setPosition(500, 30 + static_cast<double>(i % 75) * 8);
        screen.frame();
        return screen.picture.pixels;
    };
    const auto fresh = show(10, 11);
    const auto crowded = show(0, 75);
    CHECK(screen.display.glyphs->pages() == GlyphAtlas::maxPages);
    // The atlas is at its limit, so letters must give way to others within a frame. Drawing the
    // same again, and then the single row from the start, shows that no letter is left with
    // another's pixels.
    CHECK(show(0, 75) == crowded);
    CHECK(show(10, 11) == fresh);
}

TEST_CASE("bitmap fonts read both forms of their descriptor") {
    Screen screen;
    // The descriptors name the page without a folder, so it must be found beside them.
    screen.draw("page.png", {"rrggg", "rrggg"});
    // Line ends are mixed on purpose of the check, and the last character has a width that is no
    // number, an enormous negative height and a page that does not exist. Reading it must cause no
    // warning.
    files::write("data://text.fnt",
                 "info face=\"x\"\r\n"
                 "common lineHeight=10 base=8 pages=1\r\n"
                 "page id=0 file=\"page.png\"\n"
                 "chars count=2\n"
                 "char id=49 x=0 y=0 width=2 height=2 xoffset=1 yoffset=3 xadvance=4 page=0\n"
                 "char id=50 x=2 y=0 width=3 height=2 xoffset=0 yoffset=0 xadvance=5 page=0\n"
                 "char id=51 x=2 y=0 width=nan height=-1e99 xadvance=5 page=77\n");
    files::write("data://xml.fnt",
                 "<?xml version=\"1.0\"?><font><common lineHeight=\"10\" base=\"8\" pages=\"1\"/>"
                 "<pages><page id=\"0\" file=\"page.png\"/></pages><chars>"
                 "<char id=\"49\" x=\"0\" y=\"0\" width=\"2\" height=\"2\" xoffset=\"1\" yoffset=\"3\" "
                 "xadvance=\"4\" page=\"0\"/><char id=\"50\" x=\"2\" y=\"0\" width=\"3\" height=\"2\" "
                 "xoffset=\"0\" yoffset=\"0\" xadvance=\"5\" page=\"0\"/></chars></font>");
    for (const char* uri : {"data://text.fnt", "data://xml.fnt"}) {
        CAPTURE(uri);
        screen.stage->clear();
        const auto text = newText(screen.stage, Font::newWithUri(uri), "12\n2");
        // Without smoothing each pixel keeps the exact colour of the page, which the comparisons
        // below rely on.
        text->setSampler({.linear = false});
        text->setAnchor(-0.5, -0.5);
        // The first line advances 4 + 5 = 9, the second 5. Two lines of 10 make the height of 20.
        CHECK(text->getSize().width == 9);
        CHECK(text->getSize().height == 20);
        screen.frame();
        // The 1 is moved by its offsets to (1, 3), so the pixel left of it stays empty. The 2
        // begins after the advance of 4, and the second line at y = 10.
        CHECK(screen.at(1, 3) == 0xFF0000);
        CHECK(screen.at(0, 3) == 0);
        CHECK(screen.at(4, 0) == 0x00FF00);
        CHECK(screen.at(0, 10) == 0x00FF00);
        CHECK(screen.warnings.empty());
    }
    const auto text = newText(screen.stage, Font::newWithUri("data://none.fnt"), "1");
    screen.frame();
    CHECK(text->getSize().width == 0);
    // The loop ended without warnings, so both come from the font that is not there.
    CHECK(screen.warnings.size() == 2);
}
