#include "engine/view/text.h"

#include "engine/view/presentations.h"
#include "engine/view/ttffont.h"
#include "tests/support/screen.h"

#include <doctest/doctest.h>

namespace {
const std::string fonts = "res://usr/share/fonts/";
const std::string spartan = fonts + "opentype/league-spartan/LeagueSpartan-Bold.otf";
const std::string lato = fonts + "truetype/lato/Lato-Bold.ttf";
const std::string noto = fonts + "opentype/noto/NotoSansCJK-Bold.ttc";

void setStyles() {
    ttffont::setStyle("title", {{spartan, noto}});
    ttffont::setStyle("text", {{lato, noto}});
}

FontPtr font(const std::string& style, double size, double outline = 0) {
    return ttffont::cached({.style = style, .pixelHeight = size, .outline = outline});
}
} // namespace

TEST_CASE("texts at every size, in both languages") {
    for (const int zoom : {1, 2}) {
        Screen screen(960 * zoom, 640 * zoom, zoom);
        setStyles();
        screen.stage->create<Rect>(960 * 2, 640 * 2)->setMaskColor(Color::hex(0x15495F));
        double y = 10;
        for (const double size : {18, 21, 22, 24, 28, 34, 40, 48}) {
            const auto line = [&](const char* style, double x, double outline, const char* words) {
                auto text = newText(screen.stage, font(style, size, outline), words);
                text->setAnchor(-0.5, -0.5);
                text->setPosition(x, y);
                text->setMaskColor(Color::hex(0xFFF8E6));
            };
            line("text", 12, 0, "Lato 12,480 The lit thing");
            line("title", 480, 0, "Spartan 67890");
            line("title", 760, 3.5, "Play 开始");
            y += size * 1.3;
            line("text", 12, 0, "下一球：灯光就是指引 Qq");
            line("title", 480, 3.5, "深夜台球 8 号球");
            y += size * 1.45;
        }
        screen.frame();
        screen.save("text_" + std::to_string(zoom) + "x");
        CHECK(screen.warnings.empty());
    }
}
