/*
 * A sprite is built from five tiny frames that can be told apart by their grey, then turned into
 * different directions. Two pixels of the finished picture show which frame was drawn and whether
 * it was mirrored, since only five of the eight directions have a frame.
 */
#include "game/general/effects.h"

#include "tests/support/screen.h"

#include <doctest/doctest.h>

TEST_CASE("what looks into eight directions looks where it goes, to the right as in a mirror") {
    Screen screen;
    const auto sheet = std::make_shared<Sheet>();
    const auto actions = std::make_shared<std::vector<SheetAction>>();
    std::vector<uint8_t> pixels;
    // Each is white, and then a grey of its own.
    for (int i = 0; const char* name : {"down", "leftdown", "left", "leftup", "up"}) {
        const auto grey = static_cast<uint8_t>(50 * i);
        // Two bytes for a pixel, brightness and alpha; the greys run from 0 to 200, so they fit
        // into a byte.
        pixels.insert(pixels.end(), {255, 255, grey, 255});
        sheet->frames.push_back({name, {2.0 * i, 0, 2, 1}, {-1, -0.5, 1, 0.5}, {2, 1}});
        // i goes up only here, after the grey and the frame's place in the texture have used it.
        actions->push_back({"look_" + std::string(name), {i++}});
    }
    sheet->texture = std::make_shared<Texture>(10, 1);
    sheet->texture->update(0, 0, 10, 1, pixels.data());
    const auto sprite = newSpriteWith(screen.stage, screen.app.root(),
                                      Animation(sheet, actions).WithDirections(eightDirections), "look");
    sprite->setPosition(50, 50);
    // A frame of 2 by 1 becomes 40 by 20 around (50, 50), so 40 and 60 are the middles of its two
    // pixels.
    sprite->setScale(20);
    // With linear sampling white and grey would run into each other, and the exact colours below
    // would not hold.
    screen.stage->setSampler({.linear = false});

    const struct {
        double x, y;
        int drawn;
        bool isMirrored;
    } cases[] = {{0, 1, 0, false},   {-1, 1, 1, false}, {-1, 0, 2, false}, {-1, -1, 3, false},
                 {0, -1, 4, false},  {1, 1, 1, true},   {1, 0, 2, true},   {1, -1, 3, true},
                 {0.3, 1, 0, false}, {5, 1, 2, true}};
    for (const auto& one : cases) {
        CAPTURE(one.x);
        CAPTURE(one.y);
        sprite->setDirection(one.x, one.y);
        screen.frame();
        const int white = screen.at(one.isMirrored ? 60 : 40, 50),
                  grey = screen.at(one.isMirrored ? 40 : 60, 50);
        CHECK(white == 0xFFFFFF);
        // The factor puts the grey into all three colours: frame 2 gives 100, or 0x646464.
        CHECK(grey == 50 * one.drawn * 0x010101);
    }
}
