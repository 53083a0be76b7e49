/*
 * Keeps a running hash for each tile of a grid over the view, so that two frames can be compared
 * without reading pixels. begin() sets the tile size and clears the hashes, then draw() folds a
 * quad, together with the number that markOf() made of its look, into the tiles under its bounding
 * box. After that compare() fills a table of the tiles that differ, and changedPart() reads this
 * table for a single quad.
 */
#include "engine/view/tiles.h"

#include <algorithm>
#include <cstring>

namespace {
uint64_t mixed(uint64_t into, uint64_t value) {
    into = (into ^ value) * 0x9E3779B97F4A7C15;
    return into ^ into >> 32;
}

uint64_t addressOf(const void* object) {
    return reinterpret_cast<uintptr_t>(object);
}

// Holds a reference, so the temporary that markOf() hands to std::visit still changes the caller's
// mark.
struct Mixer {
    uint64_t& mark;

    void operator()(float v) const {
        uint32_t bits = 0;
        // The bits count, not the value: 0.0 and -0.0 give different marks.
        std::memcpy(&bits, &v, sizeof bits);
        mark = mixed(mark, bits);
    }
    template <size_t count> void operator()(const std::array<float, count>& all) const {
        for (const float v : all) (*this)(v);
    }
    template <class T> void operator()(const std::vector<T>& all) const {
        for (const T& one : all) (*this)(one);
    }
    void operator()(const TexturePtr& texture) const { mark = mixed(mark, addressOf(texture.get())); }
};
} // namespace

uint64_t markOf(const Look& look) {
    uint64_t mark = mixed(addressOf(look.texture), addressOf(look.technique));
    const auto& [linear, mipmap, repeatX, repeatY] = look.sampler;
    for (const int one : {static_cast<int>(look.blend.src), static_cast<int>(look.blend.dst), int(linear),
                          int(mipmap), int(repeatX), int(repeatY)})
        mark = mixed(mark, static_cast<uint64_t>(one));
    if (look.parameters)
        for (const auto& [name, value] : *look.parameters) std::visit(Mixer{mark}, value);
    return mark;
}

void Tiles::begin(int width, int height) {
    // Rounds up, so that the grid covers the whole view: 1080 pixels in 32 columns give (1080 +
    // 31) / 32 = 34, and 32 * 34 = 1088.
    const auto part = [](int length, size_t count) {
        return (length + static_cast<int>(count) - 1) / static_cast<int>(count);
    };
    width_ = part(width, columns), height_ = part(height, rows);
    for (auto& row : marks_) row.fill(0);
}

Tiles::Span Tiles::spanOf(const Vertex* quad) const {
    // Clamped before the cast, as a negative float has no size_t. What lies outside counts for the
    // border tiles. With tiles of 34 pixels, x = 100 gives 2.
    const auto tile = [](float at, int size, size_t count) {
        return static_cast<size_t>(
            std::clamp(at / static_cast<float>(size), 0.0f, static_cast<float>(count - 1)));
    };
    const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
    const auto [top, bottom] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
    return {tile(left, width_, columns), tile(top, height_, rows), tile(right, width_, columns),
            tile(bottom, height_, rows)};
}

PixelBox Tiles::boxOf(size_t column, size_t row) const {
    const auto edge = [](size_t number, int size) {
        return static_cast<float>(static_cast<int>(number) * size);
    };
    return {edge(column, width_), edge(row, height_), edge(column + 1, width_), edge(row + 1, height_)};
}

void Tiles::draw(const Vertex* quad, uint64_t look) {
    uint64_t words[4 * sizeof(Vertex) / sizeof(uint64_t)];
    static_assert(sizeof words == 4 * sizeof(Vertex));
    std::memcpy(words, quad, sizeof words);
    uint64_t mark = look;
    for (const uint64_t word : words) mark = mixed(mark, word);
    const Span span = spanOf(quad);
    for (size_t row = span.top; row <= span.bottom; ++row)
        for (size_t column = span.left; column <= span.right; ++column)
            marks_[row][column] = mixed(marks_[row][column], mark);
}

// Tiles are matched by index alone, so both views must have begun with the same size.
size_t Tiles::compare(const Tiles& old, Changed& changed) const {
    size_t count = 0;
    for (size_t row = 0; row < rows; ++row)
        for (size_t column = 0; column < columns; ++column)
            count += changed[row][column] = marks_[row][column] != old.marks_[row][column];
    return count;
}

double Tiles::changedPart(const Vertex* quad, const Changed& changed) const {
    const Span span = spanOf(quad);
    int count = 0;
    for (size_t row = span.top; row <= span.bottom; ++row)
        for (size_t column = span.left; column <= span.right; ++column) count += changed[row][column];
    // 3 changed tiles of 3 by 2 give 0.5. The span includes its last tiles, so the divisor is at
    // least 1.
    return static_cast<double>(count) /
           static_cast<double>((span.right - span.left + 1) * (span.bottom - span.top + 1));
}
