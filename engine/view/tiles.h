// What the view shows, tile by tile, so that a frame can tell where it differs from the last one.
#pragma once

#include "engine/view/painter.h"

#include <array>
#include <cstdint>

// Quads are four vertices whose corners go round.
class Tiles {
  public:
    static constexpr size_t columns = 32, rows = 20, all = columns * rows;
    using Changed = std::array<std::array<bool, columns>, rows>;

    void begin(int width, int height);
    // Over all that is there. `look` is the number of what it is drawn with, see markOf.
    void draw(const Vertex* quad, uint64_t look);

    // Where it looks another way than `old`, and how many tiles that are.
    size_t compare(const Tiles& old, Changed& changed) const;
    // How much of the tiles that the quad touches has changed.
    double changedPart(const Vertex* quad, const Changed& changed) const;
    PixelBox boxOf(size_t column, size_t row) const;

  private:
    struct Span {
        size_t left, top, right, bottom; // the last ones included
    };
    Span spanOf(const Vertex* quad) const;

    // A number for all that was drawn there, in its order. That two views have the same by chance is no likelier than a
    // broken memory.
    std::array<std::array<uint64_t, columns>, rows> marks_;
    int width_ = 1, height_ = 1; // of a tile, in whole pixels
};

// A number for all that a look consists of, its parameters as they are now.
uint64_t markOf(const Look& look);
