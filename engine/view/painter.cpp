#include "engine/view/painter.h"

#include "engine/view/shader.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstddef>
#include <utility>

namespace {
// Techniques outlive painters: no two graphics contexts have the same number.
int lastContext = 0;
// As many as 16-bit indices reach.
constexpr int quadsInCall = 16384;

GLenum factor(BlendFactor f) {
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

void pointAt(size_t firstVertex) {
    const auto at = [&](size_t offset) {
        return reinterpret_cast<const void*>(firstVertex * sizeof(Vertex) + offset);
    };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
}
} // namespace

Painter::Painter() : plain_("void main() { gl_FragColor = texture2D(u_texture0, v_texcoord) * v_color; }") {
    context_ = ++lastContext;
}

Painter::~Painter() {
    if (vertexBuffer_) glDeleteBuffers(1, &vertexBuffer_);
    if (indexBuffer_) glDeleteBuffers(1, &indexBuffer_);
}

void Painter::begin(int width, int height) {
    width_ = std::max(width, 1), height_ = std::max(height, 1);
    calls = quads = 0;
    isClear_ = false;
    isWhole_ = true;
}

Vertex* Painter::add(const Look& look, const PixelBox& bounds, int count) {
    // Written so that what is not a number is dropped as well.
    if (!(bounds.left < static_cast<float>(width_) && bounds.right > 0 &&
          bounds.top < static_cast<float>(height_) && bounds.bottom > 0))
        return nullptr;
    Batch& batch = batchFor(indexOf(look), cellsOf(bounds));
    quads += count;
    const size_t first = batch.vertices.size();
    batch.vertices.resize(first + static_cast<size_t>(count) * 4);
    return &batch.vertices[first];
}

int Painter::indexOf(const Look& look) {
    for (size_t i = looks_.size(); i-- > 0;)
        if (looks_[i] == look) return static_cast<int>(i);
    looks_.push_back(look);
    kept_.push_back(look.texture->shared_from_this());
    if (look.technique) kept_.push_back(look.technique->shared_from_this());
    return static_cast<int>(looks_.size()) - 1;
}

Painter::Cells Painter::cellsOf(const PixelBox& bounds) const {
    const auto cell = [](float at, int size, int count) {
        return static_cast<int>(std::clamp(at * static_cast<float>(count) / static_cast<float>(size), 0.0f,
                                           static_cast<float>(count - 1)));
    };
    Cells cells{cell(bounds.top, height_, rows), cell(bounds.bottom, height_, rows), {}};
    const int left = cell(bounds.left, width_, columns), right = cell(bounds.right, width_, columns);
    for (int word = 0; word < words; ++word) {
        const int from = std::max(left - word * 64, 0), to = std::min(right - word * 64, 63);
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
    for (; place > 0; --place) {
        Batch& batch = *batches_[place - 1];
        if (batch.look == look) found = &batch;
        if (batch.meets(cells)) break;
    }
    if (!found) {
        // As early as can be: what is drawn over them, such as the words on many pictures, stays together.
        if (used_ == batches_.size()) batches_.push_back(std::make_unique<Batch>());
        const auto at = batches_.begin();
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
    isWhole_ = false;
    gather();
    send();
    clear();
}

bool Painter::end(bool onlyNew) {
    gather();
    if (onlyNew && isWhole_ && isShown_ && now_ == shown_) {
        for (const Look& look : looks_) look.texture->stay();
        clear();
        return false;
    }
    send();
    clear();
    now_.pixels = Texture::changes(); // the first drawing of a picture has loaded it
    std::swap(now_, shown_);
    isShown_ = isWhole_;
    return true;
}

void Painter::gather() {
    now_.vertices.clear();
    now_.calls.clear();
    for (size_t i = 0; i < used_; ++i) {
        const auto& vertices = batches_[i]->vertices;
        now_.vertices.insert(now_.vertices.end(), vertices.begin(), vertices.end());
        now_.calls.push_back({batches_[i]->look, vertices.size() / 4});
    }
    now_.looks = looks_;
    // Written over what is there, which keeps its memory.
    now_.parameters.resize(looks_.size());
    now_.techniques.resize(looks_.size());
    for (size_t i = 0; i < looks_.size(); ++i) {
        static const Parameters none;
        now_.parameters[i] = looks_[i].parameters ? *looks_[i].parameters : none;
        now_.techniques[i] = looks_[i].technique ? looks_[i].technique->shared_from_this() : nullptr;
    }
    now_.width = width_, now_.height = height_, now_.pixels = Texture::changes();
}

void Painter::send() {
    prepare();
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(now_.vertices.size() * sizeof(Vertex)),
                 now_.vertices.data(), GL_STREAM_DRAW);

    size_t first = 0; // quad of the stream
    size_t base = 0;  // quad at which the attributes point
    pointAt(0);
    for (const Frame::Call& call : now_.calls) {
        const bool drawn = apply(looks_[static_cast<size_t>(call.look)]);
        if (!drawn) first += call.quads;
        for (size_t left = drawn ? call.quads : 0; left > 0;) {
            const size_t count = std::min<size_t>(left, quadsInCall);
            if (first + count - base > quadsInCall) pointAt((base = first) * 4);
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count * 6), GL_UNSIGNED_SHORT,
                           reinterpret_cast<const void*>((first - base) * 6 * sizeof(GLushort)));
            ++calls;
            first += count;
            left -= count;
        }
    }
}

void Painter::drop() {
    for (size_t i = 0; i < used_; ++i) quads -= static_cast<int>(batches_[i]->vertices.size() / 4);
    clear();
}

void Painter::clear() {
    for (size_t i = 0; i < used_; ++i) {
        batches_[i]->vertices.clear();
        batches_[i]->drawn = {};
    }
    used_ = 0;
    looks_.clear();
    kept_.clear();
}

void Painter::prepare() {
    glViewport(0, 0, width_, height_);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_CULL_FACE);
    if (!std::exchange(isClear_, true)) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    if (!vertexBuffer_) {
        std::vector<GLushort> indices;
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

bool Painter::apply(const Look& look) {
    Technique& technique = look.technique ? *look.technique : plain_;
    if (!technique.program_ || technique.program_->context() != context_)
        technique.program_ =
            std::make_shared<ShaderProgram>(technique.vertex_, technique.fragment_, context_);
    if (!technique.program_->name()) return false;
    glUseProgram(technique.program_->name());
    technique.program_->setView(width_, height_);
    if (look.parameters) technique.program_->setParameters(*look.parameters);
    look.texture->bind(look.sampler, 0);
    // The colours are multiplied by their alpha already.
    const bool again = look.blend.src == BlendFactor::srcAlpha;
    glBlendFunc(again ? GL_ONE : factor(look.blend.src), factor(look.blend.dst));
    return true;
}

void Painter::contextLost() {
    context_ = ++lastContext;
    vertexBuffer_ = indexBuffer_ = 0;
    isShown_ = false;
}
