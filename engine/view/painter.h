// The batch: gathers quads and sends them in as few calls as their overlaps allow.
#pragma once

#include "engine/view/effects.h"
#include "engine/view/technique.h"
#include "engine/view/texture.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class KeptView;

// In pixels of the view, with texture coordinates from 0 to 1 and a colour multiplied by its alpha.
struct Vertex {
    float x, y, u, v;
    uint32_t color;

    bool operator==(const Vertex&) const = default;
};

struct PixelBox {
    float left, top, right, bottom;
};

// What a drawing call needs to be the same for all its quads.
struct Look {
    Texture* texture = nullptr;
    Technique* technique = nullptr; // none: plain drawing
    const Parameters* parameters = nullptr;
    Blend blend;
    Sampler sampler;

    bool operator==(const Look&) const = default;
};

// Quads that don't overlap may change places, so a list of rows that mix three pictures takes three calls,
// not three for each row. Each batch remembers on a fine grid where in the view it has drawn.
class Painter {
  public:
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    void begin(int width, int height);

    // Room for quads that lie within these bounds; none when nothing of them can be seen. Their corners go
    // round: 0 1 2 3. Valid until the next call.
    Vertex* add(const Look& look, const PixelBox& bounds, int quads);

    void flush();
    // All of the view gets this colour: what was gathered and not yet sent is never drawn.
    void fill(uint32_t color);
    // Sends the rest of the frame. With `onlyNew` nothing is drawn when it looks like the last one: false then; and
    // where little moves, only what lies around that is painted anew.
    bool end(bool onlyNew);
    void contextLost();

    int calls = 0, quads = 0; // since begin
    double layers = 0;        // how often a pixel was painted since then, on an average

  private:
    static constexpr int columns = 256, rows = 160, words = columns / 64;
    struct Cells {
        int top, bottom; // the last one included
        std::array<uint64_t, words> across;
    };
    struct Batch {
        int look = 0;
        std::vector<Vertex> vertices;
        std::array<std::array<uint64_t, words>, rows> drawn{};

        bool meets(const Cells& cells) const;
        void mark(const Cells& cells);
    };

    struct Frame; // all that decides how one looks
    struct Call {
        int look;
        size_t quads;
    };

    void note();
    bool makeKept();
    void gather(bool onlyChanged);
    void send(bool onlyChanged);
    Cells cellsOf(const PixelBox& bounds) const;
    int indexOf(const Look& look);
    Batch& batchFor(int look, const Cells& cells);
    void clear();
    void prepare();
    void clearView();
    bool use(Technique& technique); // false when its program is broken
    bool apply(const Look& look);

    std::vector<Look> looks_;
    std::vector<std::shared_ptr<const void>> held_; // what the looks point to
    // In the order of drawing. The first used_ ones are in use; the others keep their memory.
    std::vector<std::unique_ptr<Batch>> batches_;
    size_t used_ = 0;
    std::vector<Vertex> stream_;
    std::vector<Call> calls_;
    std::unique_ptr<Frame> now_, shown_;
    std::unique_ptr<KeptView> kept_;
    int calm_ = 0;         // frames since much of the view has changed
    uint32_t ground_ = 0;  // the colour behind all that is drawn
    bool isClear_ = false; // the view, for this frame
    bool isWhole_ = false; // no part of it was sent before its end
    bool isShown_ = false; // `shown_` tells what the view holds
    bool isKept_ = false;  // and `kept_` holds the same
    int width_ = 1, height_ = 1;
    uint32_t vertexBuffer_ = 0, indexBuffer_ = 0;
    int context_ = 1; // counts the graphics contexts that there were
    Technique plain_, solid_;
};
