/*
 * Draws one kind of presentation at a time and checks single pixels, many of them just inside or
 * outside a border, where an error of one pixel shows. The tests change a node through its setters
 * and call frame() before they look, because at() reads the last frame. Filtering is switched off
 * where neighbouring colours would mix.
 */
#include "engine/view/presentations.h"

#include "engine/view/canvas.h"
#include "tests/support/screen.h"

#include <doctest/doctest.h>

namespace {
constexpr int red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF, white = 0xFFFFFF, black = 0;
}

TEST_CASE("the anchor says which point of a picture lies on the node") {
    Screen screen;
    const std::string uri = screen.draw("dot.png", std::vector<std::string>(20, std::string(30, 'r')));
    struct Case {
        double ax, ay;
        int left, top;
    };
    // The top left corner is 50 - 30 * (ax + 0.5), 50 - 20 * (ay + 0.5): an anchor of 0, 0 gives
    // 35, 40 and one of 0.5, 0.5 gives 20, 30.
    for (const Case& c : {Case{0, 0, 35, 40}, {-0.5, -0.5, 50, 50}, {0.5, 0.5, 20, 30}, {0.5, 0, 20, 40}}) {
        CAPTURE(c.ax);
        screen.stage->clear();
        const auto image = newImage(screen.stage, uri);
        image->setPosition(50, 50);
        image->setAnchor(c.ax, c.ay);
        screen.frame();
        CHECK(screen.at(c.left, c.top) == red);
        CHECK(screen.at(c.left + 29, c.top + 19) == red);
        CHECK(screen.at(c.left - 1, c.top) == black);
        CHECK(screen.at(c.left, c.top - 1) == black);
        CHECK(screen.at(c.left + 30, c.top + 19) == black);
    }
}

TEST_CASE("a frame keeps its corners and stretches the rest") {
    Screen screen;
    const std::string uri =
        screen.draw("frame.png", {"rrggrr", "rrggrr", "ggbbgg", "ggbbgg", "rrggrr", "rrggrr"});
    // At 60 by 40 around 50, 50 it covers 20 to 79 by 30 to 69. The corners stay 2 pixels wide, so
    // red ends at 21, 31.
    const auto frame = newScale9Sprite(screen.stage, uri, 6, 6, 60, 40);
    frame->setSampler({.linear = false});
    frame->setPosition(50, 50);
    screen.frame();
    CHECK(screen.at(20, 30) == red);
    CHECK(screen.at(21, 31) == red);
    CHECK(screen.at(22, 31) == green);
    CHECK(screen.at(21, 32) == green);
    CHECK(screen.at(22, 32) == blue);
    CHECK(screen.at(77, 67) == blue);
    CHECK(screen.at(79, 69) == red);
    CHECK(screen.at(80, 69) == black);

    // Too narrow for its corners: they share the width, nothing turns inside out.
    frame->setSize(2, 40);
    screen.frame();
    CHECK(screen.at(49, 30) == red);
    CHECK(screen.at(50, 30) == red);
    CHECK(screen.at(48, 50) == black);
    CHECK(screen.at(51, 50) == black);

    // Made at double size, it keeps corners of one design pixel.
    screen.stage->clear();
    // The middle runs from 2 to 4 in the picture, and the last argument halves the corners of 2
    // pixels to 1.
    screen.stage
        ->create<Scale9Sprite>(screen.display.textures.get(uri), std::nullopt, 20, 20, Box{2, 2, 4, 4}, 2)
        ->setPosition(50, 50);
    screen.frame();
    CHECK(screen.at(40, 40) == red);
    CHECK(screen.at(45, 40) == green);
    CHECK(screen.at(45, 45) == blue);
}

TEST_CASE("a bar reveals its picture from the left") {
    Screen screen;
    const std::string uri = screen.draw("bar.png", {"rrrrrgggggbbbbbwwwww"});
    const auto bar = newProgressBarWithTexture(screen.stage, uri, {}, 0, 10, 20, 1, -0.5, -0.5);
    bar->setSampler({.linear = false});
    bar->setPosition(50, 50);
    struct Case {
        double value;
        int filled;
    };
    // Values from 0 to 10 spread over 20 pixels, so 5 fills 10. A value outside is drawn like the
    // nearer end.
    for (const Case& c : {Case{5, 10}, {-1, 0}, {0, 0}, {10, 20}, {99, 20}}) {
        CAPTURE(c.value);
        bar->setValue(c.value);
        screen.frame();
        for (int x = 0; x < 20; ++x) {
            const int picture = x < 5 ? red : x < 10 ? green : x < 15 ? blue : white;
            CHECK(screen.at(50 + x, 50) == (x < c.filled ? picture : black));
        }
    }
    // A length of zero is refused with a warning. The value is still 99: it is kept as it was set,
    // and only the drawing is limited.
    bar->setLength(0);
    CHECK(screen.warnings == std::vector<std::string>{"length of ProgressBar CANNOT be zero!"});
    CHECK(bar->getValue() == 99);
}

TEST_CASE("a wheel fills clockwise from 12 o'clock") {
    Screen screen;
    const auto wheel = newWheelProgress(screen.stage, screen.draw("disc.png", {"rr", "rr"}), 2);
    wheel->setPosition(50, 50);
    wheel->setScale(20);
    // Points of the eight octants, clockwise.
    constexpr int points[8][2] = {{55, 35}, {65, 45}, {65, 55}, {55, 65},
                                  {45, 65}, {35, 55}, {35, 45}, {45, 35}};
    // The values -1/8 and 9/8 lie beyond the ends and must look like an empty and a full wheel.
    for (int filled = -1; filled <= 9; ++filled) {
        CAPTURE(filled);
        wheel->setValue(filled / 8.0);
        screen.frame();
        for (int i = 0; i < 8; ++i)
            CHECK(screen.at(points[i][0], points[i][1]) == (i < filled ? red : black));
    }
}

TEST_CASE("a scroll goes round") {
    Screen screen;
    const auto scroll = newCycledScroll(screen.stage, screen.draw("strip.png", {"rgbw"}), 8, 1);
    scroll->setSampler({.linear = false, .repeatX = true});
    scroll->setAnchor(-0.5, -0.5);
    // The strip is 4 wide, so 5 and -3 are the same place as 1: the window begins with green and
    // comes round to red at pixel 3.
    for (const double left : {1.0, 5.0, -3.0}) {
        scroll->setTextureCoord(left, 0);
        screen.frame();
        CHECK(screen.at(0, 0) == green);
        CHECK(screen.at(3, 0) == red);
        CHECK(screen.at(4, 0) == green);
    }
}

TEST_CASE("each node hands its own values to a shader") {
    Screen screen;
    const auto technique = std::make_shared<Technique>("uniform vec4 u_pick; uniform mat4 u_move;"
                                                       "void main() { gl_FragColor = u_move * u_pick; }");
    const auto texture = screen.display.textures.get(screen.draw("any.png", {"w"}));
    for (int i = 0; i < 3; ++i) {
        const auto image = screen.stage->create<Image>(texture);
        image->setSize(Size{10, 10});
        image->setPosition(20 + i * 20, 50);
        image->setTechnique(technique);
        image->setParameter("u_pick", std::array<float, 4>{0, 0, 0, 0});
        image->setParameter("u_pick",
                            std::array<float, 4>{i == 0 ? 1.f : 0, i == 1 ? 1.f : 0, i == 2 ? 1.f : 0, 1});
        // Row by row: the first row sends green to red.
        image->setParameter("u_move", std::array<float, 16>{0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    }
    screen.frame();
    // The matrix swaps red and green: the first node picks red and shows green, the second the
    // reverse, and blue stays. They share one technique, so no node's values may leak into the
    // next.
    CHECK(screen.at(20, 50) == green);
    CHECK(screen.at(40, 50) == red);
    CHECK(screen.at(60, 50) == blue);

    const auto broken = std::make_shared<Technique>("void main() { this is no program }");
    screen.stage->children()[0]->setTechnique(broken);
    // Drawn twice, a shader that doesn't compile warns once, and only its own node stays empty.
    screen.frame();
    screen.frame();
    CHECK(screen.at(20, 50) == black);
    CHECK(screen.at(40, 50) == red);
    CHECK(screen.warnings.size() == 1);
}
