// The batch: gathers quads and sends them in as few calls as their overlaps allow.
#pragma once

#include "engine/view/effects.h"
#include "engine/view/technique.h"
#include "engine/view/texture.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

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
    // What was gathered and not yet sent is never drawn.
    void drop();
    // Sends the rest of the frame. With `onlyNew` nothing is drawn when it looks like the last one: false then.
    bool end(bool onlyNew);
    void contextLost();

    int calls = 0, quads = 0; // since begin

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

    // All that decides how a frame looks.
    struct Frame {
        struct Call {
            int look;
            size_t quads;
            bool operator==(const Call&) const = default;
        };
        std::vector<Vertex> vertices;
        std::vector<Call> calls;
        std::vector<Look> looks;
        std::vector<Parameters> parameters; // of each look, which may change in their place
        std::vector<std::shared_ptr<const Technique>> techniques; // so that no other one comes to lie there
        int width = 0, height = 0, pixels = 0;                    // the last: Texture::changes

        bool operator==(const Frame&) const = default;
    };

    void gather();
    void send();
    Cells cellsOf(const PixelBox& bounds) const;
    int indexOf(const Look& look);
    Batch& batchFor(int look, const Cells& cells);
    void clear();
    void prepare();
    bool apply(const Look& look); // false when its program is broken

    std::vector<Look> looks_;
    std::vector<std::shared_ptr<const void>> kept_; // what the looks point to
    // In the order of drawing. The first used_ ones are in use; the others keep their memory.
    std::vector<std::unique_ptr<Batch>> batches_;
    size_t used_ = 0;
    Frame now_, shown_;
    bool isClear_ = false; // the view, for this frame
    bool isWhole_ = false; // no part of it was sent before its end
    bool isShown_ = false; // `shown_` tells what the view holds
    int width_ = 1, height_ = 1;
    uint32_t vertexBuffer_ = 0, indexBuffer_ = 0;
    int context_ = 1; // counts the graphics contexts that there were
    Technique plain_;
};
