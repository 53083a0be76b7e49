/*
 * Gathers quads into batches of equal look and sends them to OpenGL in few calls. Between begin
 * and end, add puts quads into the earliest batch that keeps the order of whatever overlaps, and
 * flush sends early what is there. At the end, note describes the frame tile by tile and end
 * compares it with the last one shown: it then draws nothing, the whole view, or the changed tiles
 * into a kept copy that is laid over the view. GL objects belong to one graphics context, and
 * contextLost makes the painter start over with new ones.
 */
#include "engine/view/painter.h"

#include "engine/view/kept_view.h"
#include "engine/view/shader.h"
#include "engine/view/tiles.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstddef>
#include <utility>

namespace {
// Techniques outlive painters: no two graphics contexts have the same number.
int lastContext = 0;
// As many as 16-bit indices reach.
constexpr int quadsInCall = 16384;
// Red is in the lowest byte and alpha in the highest, as clearView takes them apart.
constexpr uint32_t black = 0xFF000000, white = 0xFFFFFFFF;

GLenum factor(BlendFactor f) {
    // The value of the enum is the index, so the entries have to stand in the order of
    // BlendFactor.
    constexpr GLenum factors[] = {GL_ZERO,
                                  GL_ONE,
                                  GL_SRC_COLOR,
                                  GL_ONE_MINUS_SRC_COLOR,
                                  GL_SRC_ALPHA,
                                  GL_ONE_MINUS_SRC_ALPHA,
                                  GL_DST_ALPHA,
                                  GL_ONE_MINUS_DST_ALPHA,
                                  GL_DST_COLOR,
                                  GL_ONE_MINUS_DST_COLOR,
                                  GL_SRC_ALPHA_SATURATE};
    return factors[static_cast<size_t>(f)];
}

// Offsets refer to the buffer bound at the time of the call, so the vertex buffer has to be bound
// before. Colour bytes are normalized: 255 arrives in the shader as 1.
void pointAt(size_t firstVertex) {
    const auto at = [&](size_t offset) {
        return reinterpret_cast<const void*>(firstVertex * sizeof(Vertex) + offset);
    };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
}

// Quads of the vertex buffer, one after the other.
class Stream {
  public:
    Stream() { pointAt(0); }
    void skip(size_t quads) { first_ += quads; }
    // Tells how many calls that took.
    int draw(size_t quads) {
        int calls = 0;
        for (; quads > 0; ++calls) {
            const size_t count = std::min<size_t>(quads, quadsInCall);
            // Indices count from the vertex at which the attributes point and reach 16384 quads.
            // With base_ 0, first_ 16000 and 1000 quads to draw, 17000 is too far: the attributes
            // move to vertex 64000 and the indices start from 0 again.
            if (first_ + count - base_ > quadsInCall) pointAt((base_ = first_) * 4);
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count * 6), GL_UNSIGNED_SHORT,
                           reinterpret_cast<const void*>((first_ - base_) * 6 * sizeof(GLushort)));
            first_ += count;
            quads -= count;
        }
        return calls;
    }

  private:
    size_t first_ = 0, base_ = 0; // the next one, and the one at which the attributes point
};

// How much of the view a quad covers.
double shareOf(const Vertex* quad, int width, int height) {
    // Length of the part of a side that lies within the view, 0 when it is outside. In a view of
    // 100 by 100, a quad from -50 to 50 across and 0 to 100 down gives 50 * 100 / 10000 = 0.5. A
    // turned quad counts with the box around it.
    const auto seen = [](auto ends, int size) {
        return std::max(std::min(ends.second, static_cast<float>(size)) - std::max(ends.first, 0.0f), 0.0f);
    };
    return static_cast<double>(seen(std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x}), width)) *
           static_cast<double>(seen(std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y}), height)) /
           (static_cast<double>(width) * height);
}
} // namespace

struct Painter::Frame {
    Tiles tiles;
    Tiles::Changed changed{};                                 // since the one before
    std::vector<std::shared_ptr<const Technique>> techniques; // so that no other one comes to lie there
    int width = 0, height = 0, pixels = 0;                    // the last: Texture::changes
    uint32_t ground = 0;
    double layers = 0; // when it is drawn whole

    // If one of these differs, end doesn't compare tiles at all and takes the whole view as
    // changed.
    bool isLike(const Frame& other) const {
        return width == other.width && height == other.height && pixels == other.pixels &&
               ground == other.ground;
    }
};

Painter::Painter()
    : now_(std::make_unique<Frame>()), shown_(std::make_unique<Frame>()),
      plain_("void main() { gl_FragColor = texture2D(u_texture0, v_texcoord) * v_color; }"),
      solid_("void main() { gl_FragColor = v_color; }") {
    // A fresh number for each painter makes `use` compile a technique anew if its program comes
    // from another one.
    context_ = ++lastContext;
}

Painter::~Painter() {
    // After contextLost the names are 0, so nothing of the new context is deleted by mistake.
    if (vertexBuffer_) glDeleteBuffers(1, &vertexBuffer_);
    if (indexBuffer_) glDeleteBuffers(1, &indexBuffer_);
}

void Painter::begin(int width, int height) {
    // At least 1, because cellsOf and shareOf divide by these.
    width_ = std::max(width, 1), height_ = std::max(height, 1);
    calls = quads = 0;
    layers = 0;
    ground_ = black;
    isClear_ = false;
    isWhole_ = true;
}

Vertex* Painter::add(const Look& look, const PixelBox& bounds, int count) {
    // Written so that what is not a number is dropped as well.
    if (!(bounds.left < static_cast<float>(width_) && bounds.right > 0 &&
          bounds.top < static_cast<float>(height_) && bounds.bottom > 0))
        return nullptr;
    if (bounds.left == bounds.right || bounds.top == bounds.bottom) return nullptr; // an empty bar
    Batch& batch = batchFor(indexOf(look), cellsOf(bounds));
    quads += count;
    const size_t first = batch.vertices.size();
    batch.vertices.resize(first + static_cast<size_t>(count) * 4);
    return &batch.vertices[first];
}

int Painter::indexOf(const Look& look) {
    // From the newest back, as neighbouring quads often share a look. Textures, techniques and
    // parameters are compared by address.
    for (size_t i = looks_.size(); i-- > 0;)
        if (looks_[i] == look) return static_cast<int>(i);
    looks_.push_back(look);
    // Looks have plain pointers; this keeps the texture and the technique alive until clear, even
    // if their owners drop them before the frame is sent.
    held_.push_back(look.texture->shared_from_this());
    if (look.technique) held_.push_back(look.technique->shared_from_this());
    return static_cast<int>(looks_.size()) - 1;
}

Painter::Cells Painter::cellsOf(const PixelBox& bounds) const {
    const auto cell = [](float at, int size, int count) {
        return static_cast<int>(std::clamp(at * static_cast<float>(count) / static_cast<float>(size), 0.0f,
                                           static_cast<float>(count - 1)));
    };
    // In a view 1280 wide, x from 100 to 200 gives the columns 20 to 40. Both end cells count, so
    // quads that merely come near each other may be taken as overlapping; that costs a call but
    // never the right order.
    Cells cells{cell(bounds.top, height_, rows), cell(bounds.bottom, height_, rows), {}};
    const int left = cell(bounds.left, width_, columns), right = cell(bounds.right, width_, columns);
    for (int word = 0; word < words; ++word) {
        const int from = std::max(left - word * 64, 0), to = std::min(right - word * 64, 63);
        // Sets the bits `from` to `to` of this word. The columns 60 to 70 give bits 60 to 63 of
        // word 0 and 0 to 6 of word 1; the other words have `from` beyond `to` and stay 0, which
        // also keeps the shifts below 64.
        if (from <= to)
            cells.across[static_cast<size_t>(word)] = (~uint64_t(0) >> (63 - to)) & (~uint64_t(0) << from);
    }
    return cells;
}

bool Painter::Batch::meets(const Cells& cells) const {
    uint64_t common = 0;
    for (int row = cells.top; row <= cells.bottom; ++row)
        for (size_t word = 0; word < words; ++word)
            common |= drawn[static_cast<size_t>(row)][word] & cells.across[word];
    return common != 0;
}

void Painter::Batch::mark(const Cells& cells) {
    for (int row = cells.top; row <= cells.bottom; ++row)
        for (size_t word = 0; word < words; ++word)
            drawn[static_cast<size_t>(row)][word] |= cells.across[word];
}

// The first batch of this look that is drawn after all that lies below the new quads.
Painter::Batch& Painter::batchFor(int look, const Cells& cells) {
    Batch* found = nullptr;
    size_t place = used_; // behind the last batch that lies below them
    // Goes down from the topmost batch and stops at the first that the new quads touch. That one
    // may still be joined if it has the look, since quads within a batch keep their order. `place`
    // ends just above it, or at 0 if nothing is touched.
    for (; place > 0; --place) {
        Batch& batch = *batches_[place - 1];
        if (batch.look == look) found = &batch;
        if (batch.meets(cells)) break;
    }
    if (!found) {
        // As early as can be: what is drawn over them, such as the words on many pictures, stays together.
        if (used_ == batches_.size()) batches_.push_back(std::make_unique<Batch>());
        const auto at = batches_.begin();
        // Brings the spare batch at used_ to `place` and moves the ones between up by one: with
        // place 1 and used_ 3, A B C spare becomes A spare B C.
        std::rotate(at + static_cast<std::ptrdiff_t>(place), at + static_cast<std::ptrdiff_t>(used_),
                    at + static_cast<std::ptrdiff_t>(used_) + 1);
        ++used_;
        found = batches_[place].get();
        found->look = look;
    }
    found->mark(cells);
    return *found;
}

void Painter::flush() {
    if (used_ == 0) return;
    // What is sent now is missing from the tiles of note, so neither this frame nor the next can
    // be compared, and both are drawn whole.
    isWhole_ = false;
    send(false);
    clear();
}

bool Painter::end(bool onlyNew) {
    note();
    // Tiles tell something only if both frames were gathered in full and agree in size, ground and
    // texture contents.
    const bool isKnown = onlyNew && isWhole_ && isShown_ && now_->isLike(*shown_);
    const size_t changed = isKnown ? now_->tiles.compare(shown_->tiles, now_->changed) : Tiles::all;
    for (const Look& look : looks_) look.texture->stay();
    if (changed > 0) {
        // A page that opens is drawn as it is. Once it is calm, the copy takes one frame more than that, and saves nearly
        // all of those that follow.
        const double part = 1 + now_->layers * static_cast<double>(changed) / static_cast<double>(Tiles::all);
        // Both sides count layers of the whole view, with 1 for laying the copy over it. With 5
        // layers and a quarter of the tiles changed, 2.25 is less than 4 and the frame is calm;
        // with all changed, 6 is not. The copy is used from the fourth calm frame in a row.
        calm_ = part < 0.8 * now_->layers ? calm_ + 1 : 0;
        const bool isPart = calm_ > 3 && makeKept();
        // The copy doesn't hold the last frame yet, so this time each tile is painted into it.
        if (isPart && !isKept_)
            for (auto& row : now_->changed) row.fill(true);
        send(isPart);
        isKept_ = isPart;
        now_->pixels = Texture::changes(); // the first drawing of a picture has loaded it
        // Only after drawing, as gather reads the tiles of now_. The older frame is used again by
        // the next note.
        std::swap(now_, shown_);
        isShown_ = isWhole_;
    }
    clear();
    return changed > 0;
}

bool Painter::makeKept() {
    // A new copy has nothing of the last frame in it, so isKept_ falls and end paints all tiles.
    if (!kept_ || !kept_->fits(width_, height_))
        kept_ = std::make_unique<KeptView>(width_, height_), isKept_ = false;
    return kept_->isUsable();
}

// What comes to lie in each tile.
void Painter::note() {
    now_->width = width_, now_->height = height_, now_->pixels = Texture::changes(), now_->ground = ground_;
    now_->tiles.begin(width_, height_);
    now_->techniques.clear();
    now_->layers = 0;
    for (const Look& look : looks_)
        if (look.technique) now_->techniques.push_back(look.technique->shared_from_this());
    for (size_t i = 0; i < used_; ++i) {
        const uint64_t look = markOf(looks_[static_cast<size_t>(batches_[i]->look)]);
        const std::vector<Vertex>& vertices = batches_[i]->vertices;
        // Batches are taken in the order of drawing, not that of add, so a tile is described by
        // what really lies over what in it.
        for (size_t at = 0; at < vertices.size(); at += 4) {
            now_->tiles.draw(&vertices[at], look);
            now_->layers += shareOf(&vertices[at], width_, height_);
        }
    }
}

// With `onlyChanged` what touches the changed tiles, between these themselves and the whole view.
void Painter::gather(bool onlyChanged) {
    stream_.clear();
    calls_.clear();
    const auto plate = [this](const PixelBox& b, uint32_t color) {
        // A picture that was drawn to stands on its head.
        stream_.insert(stream_.end(), {{b.left, b.top, 0, 1, color},
                                       {b.right, b.top, 1, 1, color},
                                       {b.right, b.bottom, 1, 0, color},
                                       {b.left, b.bottom, 0, 0, color}});
    };
    for (size_t row = 0; onlyChanged && row < Tiles::rows; ++row)
        for (size_t column = 0; column < Tiles::columns; ++column)
            if (now_->changed[row][column]) plate(now_->tiles.boxOf(column, row), ground_);
    // The first call stands for the plates of the ground and has no look; `send` starts its loop
    // over looks at 1. When the view is drawn whole it has 0 quads.
    calls_.push_back({-1, stream_.size() / 4});
    for (size_t i = 0; i < used_; ++i) {
        const std::vector<Vertex>& vertices = batches_[i]->vertices;
        const size_t before = stream_.size();
        for (size_t at = 0; at < vertices.size(); at += 4) {
            const Vertex* const quad = &vertices[at];
            const double part = onlyChanged ? now_->tiles.changedPart(quad, now_->changed) : 1;
            if (part == 0) continue;
            layers += part * shareOf(quad, width_, height_);
            stream_.insert(stream_.end(), quad, quad + 4);
        }
        // A batch with no quad in the changed tiles makes no call.
        if (stream_.size() > before) calls_.push_back({batches_[i]->look, (stream_.size() - before) / 4});
    }
    // This last quad isn't in calls_: `send` draws it by itself to lay the copy over the view,
    // which is the one layer added.
    if (onlyChanged)
        plate({0, 0, static_cast<float>(width_), static_cast<float>(height_)}, white), layers += 1;
}

void Painter::send(bool onlyChanged) {
    gather(onlyChanged);
    prepare();
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(stream_.size() * sizeof(Vertex)), stream_.data(),
                 GL_STREAM_DRAW);
    // Made after prepare has bound the vertex buffer, since its constructor points the attributes
    // into it.
    Stream stream;
    if (onlyChanged) {
        kept_->enter();
        use(solid_);
        // Replaces the old pixels of the changed tiles with the ground instead of blending, so
        // that the quads that follow don't add up with those of the last frame.
        glBlendFunc(GL_ONE, GL_ZERO);
        calls += stream.draw(calls_[0].quads);
        kept_->cutThere();
    } else if (!std::exchange(isClear_, true)) {
        clearView();
    }
    for (size_t i = 1; i < calls_.size(); ++i) {
        // Quads of a broken program are passed over, else the next calls would draw them in place
        // of their own.
        if (apply(looks_[static_cast<size_t>(calls_[i].look)]))
            calls += stream.draw(calls_[i].quads);
        else
            stream.skip(calls_[i].quads);
    }
    if (!onlyChanged) return;
    kept_->leave();
    clearView(); // else phones fetch what was there
    use(plain_);
    kept_->picture()->bind({.linear = false}, 0);
    glBlendFunc(GL_ONE, GL_ZERO);
    // The stream has passed all calls by now and stands at the plate over the whole view.
    calls += stream.draw(1);
}

void Painter::clearView() {
    // For 0xFF0080FF this gives red 1, green 128 / 255 and blue 0. The alpha of the ground is not
    // used.
    const auto part = [this](int shift) { return static_cast<float>(ground_ >> shift & 255) / 255; };
    glClearColor(part(0), part(8), part(16), 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Painter::fill(uint32_t color) {
    // Takes back only what is still waiting; batches that flush has sent are empty already and
    // stay counted.
    for (size_t i = 0; i < used_; ++i) quads -= static_cast<int>(batches_[i]->vertices.size() / 4);
    clear();
    ground_ = color;
    isClear_ = false;
}

void Painter::clear() {
    for (size_t i = 0; i < used_; ++i) {
        // Vectors keep their memory for the next frame. The grid has to be emptied too, or new
        // quads would seem to overlap old ones.
        batches_[i]->vertices.clear();
        batches_[i]->drawn = {};
    }
    used_ = 0;
    looks_.clear();
    held_.clear();
}

void Painter::prepare() {
    glViewport(0, 0, width_, height_);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_CULL_FACE);
    // Made at the first sending, and again once contextLost has set the names to 0.
    if (!vertexBuffer_) {
        std::vector<GLushort> indices;
        // Two triangles for a quad: the second one gets 4 5 6 and 4 6 7. The last ends at 16383 *
        // 4 + 3 = 65535, the largest 16-bit number.
        for (int i = 0; i < quadsInCall; ++i)
            for (const int corner : {0, 1, 2, 0, 2, 3})
                indices.push_back(static_cast<GLushort>(i * 4 + corner));
        glGenBuffers(1, &vertexBuffer_);
        glGenBuffers(1, &indexBuffer_);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(GLushort)),
                     indices.data(), GL_STATIC_DRAW);
    }
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
    glEnable(GL_BLEND);
}

bool Painter::use(Technique& technique) {
    if (!technique.program_ || technique.program_->context() != context_)
        technique.program_ =
            std::make_shared<ShaderProgram>(technique.vertex_, technique.fragment_, context_);
    // The broken program stays in the technique, so it isn't compiled again for each frame.
    if (!technique.program_->name()) return false;
    glUseProgram(technique.program_->name());
    technique.program_->setView(width_, height_);
    return true;
}

bool Painter::apply(const Look& look) {
    Technique& technique = look.technique ? *look.technique : plain_;
    if (!use(technique)) return false;
    if (look.parameters) technique.program_->setParameters(*look.parameters);
    look.texture->bind(look.sampler, 0);
    // The colours are multiplied by their alpha already.
    const bool again = look.blend.src == BlendFactor::srcAlpha;
    // White at half alpha comes as 0.5 already; GL_SRC_ALPHA would make it 0.25 and darken edges.
    glBlendFunc(again ? GL_ONE : factor(look.blend.src), factor(look.blend.dst));
    return true;
}

void Painter::contextLost() {
    // The new number makes techniques compile again. The buffers went with their context, so their
    // names are dropped and not deleted, and with isShown_ false the next end draws the whole
    // view.
    context_ = ++lastContext;
    vertexBuffer_ = indexBuffer_ = 0;
    isShown_ = isKept_ = false;
    if (kept_) kept_->contextLost();
    kept_.reset();
}
