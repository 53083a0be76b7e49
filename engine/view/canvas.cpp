/*
 * Turns rectangles, lines and textured quads in the coordinates of a node into coloured vertices
 * in view pixels, and hands them to the painter. Most shapes pass through quad, which packs the
 * colour, and send, which emits them whole or cuts them at the clip. The clips of a frame pile up
 * in a list and the state holds an index into it, so pop brings back the former clip without
 * undoing anything. Drawing belongs between begin and end, as begin sets up the state, the first
 * clip and the painter.
 */
#include "engine/view/canvas.h"

#include <algorithm>
#include <array>
#include <cassert>
#include <cmath>

namespace {
// Scales all four bytes alike, because the colour is already multiplied by its alpha: 0xFFFFFFFF
// at 0.5 becomes 0x80808080. A negative share counts as 0.
uint32_t share(uint32_t color, float alpha) {
    if (alpha >= 1) return color;
    uint32_t out = 0;
    for (int shift = 0; shift < 32; shift += 8)
        out |=
            static_cast<uint32_t>(static_cast<float>((color >> shift) & 255) * std::max(alpha, 0.0f) + 0.5f)
            << shift;
    return out;
}

// Starts from the first corner, so the list must not be empty.
template <class Corners> PixelBox boundsOf(const Corners& corners) {
    PixelBox box{corners[0].x, corners[0].y, corners[0].x, corners[0].y};
    for (const auto& c : corners) {
        box.left = std::min(box.left, c.x);
        box.top = std::min(box.top, c.y);
        box.right = std::max(box.right, c.x);
        box.bottom = std::max(box.bottom, c.y);
    }
    return box;
}
} // namespace

// Texture coordinates and the share of colour move along with the position, so a cut quad shows
// the same picture as the whole one did there.
Canvas::Corner Canvas::mix(const Corner& a, const Corner& b, float t) {
    const auto between = [t](float from, float to) { return from + (to - from) * t; };
    return {between(a.x, b.x), between(a.y, b.y), between(a.u, b.u), between(a.v, b.v),
            between(a.alpha, b.alpha)};
}

Canvas::Canvas() : white_(std::make_shared<Texture>(4, 4)) {}

void Canvas::pop() {
    assert(!states_.empty());
    state_ = states_.back();
    states_.pop_back();
}

void Canvas::begin(int width, int height, const Transform& toPixels) {
    // Asked in each frame, so the white pixels are put back once the texture is no longer loaded.
    if (!white_->isLoaded()) white_->update(0, 0, 4, 4, std::vector<uint8_t>(4 * 4 * 2, 255).data());
    state_ = {};
    state_.transform = toPixels;
    states_.clear();
    clips_.clear();
    // Clip 0 is the whole view. send relies on this and skips the cutting for it.
    clips_.push_back({{0, 0, static_cast<float>(width), static_cast<float>(height)}, {}});
    // The length in pixels of one design pixel along x, which holds for a turned transform too.
    pixelScale_ = std::hypot(toPixels.a, toPixels.b);
    painter_.begin(width, height);
}

bool Canvas::end(bool onlyNew) {
    // When the painter reports no drawing, the statistics stay those of the frame before.
    if (!painter_.end(onlyNew)) return false;
    statistics_ = {painter_.calls, painter_.quads, painter_.layers};
    return true;
}

void Canvas::contextLost() {
    painter_.contextLost();
    white_->contextLost();
}

// This replaces the blend as well, with that of the technique or the plain one. A blend of one's
// own must therefore be set afterwards.
void Canvas::setTechnique(Technique* technique, const Parameters* parameters) {
    state_.technique = technique;
    state_.parameters = parameters;
    state_.blend = technique ? technique->blend() : Blend{};
}

void Canvas::clip(const Box& box) {
    const Transform& t = state_.transform;
    const Corner corners[4] = {corner({box.left, box.top}, 0, 0), corner({box.right, box.top}, 0, 0),
                               corner({box.right, box.bottom}, 0, 0), corner({box.left, box.bottom}, 0, 0)};
    const PixelBox bounds = boundsOf(corners);
    // Starting from a copy of the present clip makes nested clips add up, turned lines included.
    Clip next = clips_[state_.clip];
    // Boxes that don't meet leave the left side beyond the right, for example 50 and 40. No point
    // passes both cuts then, and nothing is drawn.
    next.box = {std::max(next.box.left, bounds.left), std::max(next.box.top, bounds.top),
                std::min(next.box.right, bounds.right), std::min(next.box.bottom, bounds.bottom)};
    // After a quarter turn the sides still run along the axes, so the bounds are the exact shape
    // and need no lines.
    const bool upright = (t.b == 0 && t.c == 0) || (t.a == 0 && t.d == 0);
    // A mirrored frame goes round the other way.
    const float turn = t.a * t.d - t.b * t.c < 0 ? -1.0f : 1.0f;
    for (int i = 0; !upright && i < 4; ++i) {
        const Corner &p = corners[i], &q = corners[(i + 1) % 4];
        // The inside gets positive values: the upper side from (0, 0) to (10, 0) gives a = 0 and b
        // = 10, so a point at y = 3 yields 30. The length isn't normalised, as only signs and
        // ratios are used.
        const float a = (p.y - q.y) * turn, b = (q.x - p.x) * turn;
        next.lines.push_back({a, b, -(a * p.x + b * p.y)});
    }
    state_.clip = static_cast<int>(clips_.size());
    clips_.push_back(std::move(next));
}

// Red goes into the lowest byte, alpha into the highest. Each channel is multiplied by alpha
// before it is limited to 1: (1, 0.5, 0) at alpha 0.5 becomes 0x80004080.
uint32_t Canvas::pack(const Color& color) {
    const double alpha = std::clamp(color.a, 0.0, 1.0);
    const auto byte = [](double v) { return static_cast<uint32_t>(std::clamp(v, 0.0, 1.0) * 255 + 0.5); };
    return byte(color.r * alpha) | byte(color.g * alpha) << 8 | byte(color.b * alpha) << 16 |
           byte(alpha) << 24;
}

Canvas::Corner Canvas::corner(Point p, double u, double v, float alpha) const {
    const Point at = state_.transform * p;
    return {static_cast<float>(at.x), static_cast<float>(at.y), static_cast<float>(u), static_cast<float>(v),
            alpha};
}

// Light is added by what has no alpha, too: so it shares the call of what covers.
bool Canvas::isLight() const {
    // look and alphas both follow this answer: one swaps the blend for the plain one, the other
    // clears the alpha byte. They must change together, or light would cover what lies behind it.
    const bool isWhole = state_.blend.src == BlendFactor::one || state_.blend.src == BlendFactor::srcAlpha;
    return !state_.technique && isWhole && state_.blend.dst == BlendFactor::one;
}

Look Canvas::look(Texture& texture) const {
    return {&texture, state_.technique, state_.parameters, isLight() ? Blend{} : state_.blend,
            state_.sampler};
}

void Canvas::quad(Texture& texture, const Corner (&corners)[4]) {
    const Look how = look(texture);
    const Color& color = state_.color;
    send(how, corners, pack(color) & alphas());
    // What goes beyond full brightness is added by a second quad: without an alpha it covers nothing.
    const bool adds = how.blend.dst == BlendFactor::one || how.blend.dst == BlendFactor::invSrcAlpha;
    // An opaque red of 1.5 sends 255 first and then 128. Channels below 1 turn negative here, and
    // pack makes them 0.
    if (adds && std::max({color.r, color.g, color.b}) > 1)
        send(how, corners, pack({color.r - 1, color.g - 1, color.b - 1, color.a}) & 0x00FFFFFF);
}

void Canvas::send(const Look& look, const Corner (&corners)[4], uint32_t color) {
    if (state_.clip == 0)
        emit(look, corners, color);
    else
        clipped(look, corners, color);
}

// The vertices are already in view pixels and carry their colours, so the transform and colour of
// the state don't apply. The clip, blend, sampler and technique do.
void Canvas::quads(Texture& texture, const std::vector<Vertex>& vertices) {
    if (vertices.empty()) return;
    const Look how = look(texture);
    if (state_.clip != 0) {
        for (size_t i = 0; i + 3 < vertices.size(); i += 4) {
            const Vertex* v = &vertices[i];
            const auto at = [v](int k) { return Corner{v[k].x, v[k].y, v[k].u, v[k].v}; };
            // A cut quad is drawn wholly in the colour of its first vertex.
            clipped(how, {at(0), at(1), at(2), at(3)}, v->color & alphas());
        }
        return;
    }
    const PixelBox bounds = boundsOf(vertices);
    // Room is asked for whole quads while all vertices are copied, so their number must be a
    // multiple of four.
    Vertex* to = painter_.add(how, bounds, static_cast<int>(vertices.size() / 4));
    if (!to) return;
    std::copy(vertices.begin(), vertices.end(), to);
    if (isLight())
        for (size_t i = 0; i < vertices.size(); ++i) to[i].color &= alphas();
}

void Canvas::emit(const Look& look, const Corner (&corners)[4], uint32_t color) {
    Vertex* to = painter_.add(look, boundsOf(corners), 1);
    if (!to) return;
    for (const Corner& c : corners) *to++ = {c.x, c.y, c.u, c.v, share(color, c.alpha)};
}

// Cutting the quads here, not on the card, lets lists and bars stay in the batch of all others.
void Canvas::clipped(const Look& look, const Corner (&corners)[4], uint32_t color) {
    const Clip& clip = clips_[state_.clip];
    const PixelBox bounds = boundsOf(corners);
    const PixelBox& box = clip.box;
    // Quads that only touch the edge are left out. Written as a negation, the test also drops
    // bounds that are not numbers.
    if (!(bounds.left < box.right && bounds.right > box.left && bounds.top < box.bottom &&
          bounds.bottom > box.top))
        return;
    // Most of the cost is spared here: a quad wholly inside an upright clip goes on unchanged.
    if (clip.lines.empty() && bounds.left >= box.left && bounds.right <= box.right && bounds.top >= box.top &&
        bounds.bottom <= box.bottom)
        return emit(look, corners, color);

    std::vector<Corner> shape(std::begin(corners), std::end(corners)), cut;
    // Keeps the corners on the inner side of a line and adds one where a side crosses it. With
    // values 6 and -2 at its ends, the crossing lies at 6 / 8 = 0.75 of the way. The signs differ
    // there, so the divisor is never zero.
    const auto cutAt = [&](const Line& line) {
        cut.clear();
        for (size_t i = 0; i < shape.size(); ++i) {
            const Corner &p = shape[i], &q = shape[(i + 1) % shape.size()];
            const float inP = line.a * p.x + line.b * p.y + line.c,
                        inQ = line.a * q.x + line.b * q.y + line.c;
            if (inP >= 0) cut.push_back(p);
            if ((inP >= 0) != (inQ >= 0)) cut.push_back(mix(p, q, inP / (inP - inQ)));
        }
        shape.swap(cut);
    };
    for (const Line& line :
         {Line{1, 0, -box.left}, Line{-1, 0, box.right}, Line{0, 1, -box.top}, Line{0, -1, box.bottom}})
        cutAt(line);
    // The corners that remain are sent as quads around the first: five of them go out as 0 1 2 3
    // and 0 3 4 4. Fewer than three send nothing.
    for (const Line& line : clip.lines) cutAt(line);
    // A fan, two triangles at a time.
    for (size_t i = 1; i + 1 < shape.size(); i += 2)
        emit(look, {shape[0], shape[i], shape[i + 1], shape[std::min(i + 2, shape.size() - 1)]}, color);
}

void Canvas::textureRect(const TexturePtr& texture, const Box& to, const Box& from) {
    textureQuad(
        texture, {{to.left, to.top}, {to.right, to.top}, {to.right, to.bottom}, {to.left, to.bottom}},
        {{from.left, from.top}, {from.right, from.top}, {from.right, from.bottom}, {from.left, from.bottom}});
}

void Canvas::textureRect(const TexturePtr& texture, const Box& to) {
    const Size size = texture->getSize();
    textureRect(texture, to, {0, 0, size.width, size.height});
}

void Canvas::textureQuad(const TexturePtr& texture, const Point (&to)[4], const Point (&from)[4]) {
    const Size size = texture->getSize();
    Corner corners[4];
    // The placeholder is shown whole, whatever part was asked for.
    constexpr Point whole[4] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (int i = 0; i < 4; ++i)
        corners[i] = texture->isMissing() ? corner(to[i], whole[i].x, whole[i].y)
                                          : corner(to[i], from[i].x / size.width, from[i].y / size.height);
    // Pictures on a common texture are drawn together.
    const SharedPlace* place = state_.technique ? nullptr : texture->shared(state_.sampler);
    // Coordinates outside 0 to 1 would reach into the neighbours on a common texture, so such
    // quads use the picture's own texture.
    const auto isInside = [](const Corner& c) { return c.u >= 0 && c.u <= 1 && c.v >= 0 && c.v <= 1; };
    if (!place || !std::all_of(std::begin(corners), std::end(corners), isInside))
        return quad(*texture, corners);
    // Maps the whole picture onto its place: with left 0.5 and width 0.25, a u of 0.4 becomes 0.6.
    for (Corner& c : corners) c.u = place->left + c.u * place->width, c.v = place->top + c.v * place->height;
    quad(*place->texture, corners);
}

// The third corner is given twice, so the other half of the quad has no area.
void Canvas::textureTriangle(const TexturePtr& texture, const Point (&to)[3], const Point (&from)[3]) {
    textureQuad(texture, {to[0], to[1], to[2], to[2]}, {from[0], from[1], from[2], from[2]});
}

// Upright and plain, without a gap.
bool Canvas::coversAll(const Box& box) const {
    const Transform& t = state_.transform;
    const bool isPlain =
        state_.clip == 0 && !state_.technique && state_.blend == Blend{} && state_.color.a >= 1;
    if (!isPlain || t.b != 0 || t.c != 0) return false;
    const PixelBox& view = clips_[0].box;
    // Two opposite corners are enough for an upright frame, and boundsOf puts them in order if it
    // is mirrored.
    const PixelBox filled =
        boundsOf(std::array{corner({box.left, box.top}, 0, 0), corner({box.right, box.bottom}, 0, 0)});
    constexpr float half = 0.5f; // a pixel is filled when its middle is
    return filled.left <= view.left + half && filled.top <= view.top + half &&
           filled.right >= view.right - half && filled.bottom >= view.bottom - half;
}

void Canvas::fillRect(const Box& box) {
    if (coversAll(box)) return painter_.fill(pack(state_.color));
    quad(*white_, {corner({box.left, box.top}, 0.5, 0.5), corner({box.right, box.top}, 0.5, 0.5),
                   corner({box.right, box.bottom}, 0.5, 0.5), corner({box.left, box.bottom}, 0.5, 0.5)});
}

// The side bars run only between the upper and the lower one, so no corner is painted twice, which
// would show in a translucent colour. If the bars would meet, as with width 5 in a box 10 wide,
// the box is filled.
void Canvas::drawRect(const Box& box, double width) {
    const double l = box.left + width, t = box.top + width, r = box.right - width, b = box.bottom - width;
    if (l >= r || t >= b) return fillRect(box);
    fillRect({box.left, box.top, box.right, t});
    fillRect({box.left, b, box.right, box.bottom});
    fillRect({box.left, t, l, b});
    fillRect({r, t, box.right, b});
}

void Canvas::drawLine(Point from, Point to, double width) {
    const double length = std::hypot(to.x - from.x, to.y - from.y);
    // Without a length there is no direction, and the division below would fail.
    if (length == 0) return;
    // Its long sides fade over one pixel, so that a slanted line has no steps.
    const Transform& t = state_.transform;
    // One view pixel in units of the frame: at scale 2 the determinant is 4 and this is 0.5. The
    // lower bound avoids a division by zero in a flattened frame.
    const double soft = 1 / std::max(std::sqrt(std::abs(t.a * t.d - t.b * t.c)), 1e-6);
    // The unit vector across the line, along which its strips are set off.
    const double x = -(to.y - from.y) / length, y = (to.x - from.x) / length;
    const double inner = std::max(width - soft, 0.0) / 2, outer = inner + soft;
    // A line thinner than a pixel gets fainter instead: width 0.25 where a pixel is 0.5 gives half
    // the colour.
    const auto alpha = static_cast<float>(std::min(1.0, width / soft));
    const auto at = [&](Point p, double side, float a) {
        return corner({p.x + x * side, p.y + y * side}, 0.5, 0.5, a);
    };
    quad(*white_, {at(from, -outer, 0), at(to, -outer, 0), at(to, -inner, alpha), at(from, -inner, alpha)});
    if (inner > 0)
        quad(*white_,
             {at(from, -inner, alpha), at(to, -inner, alpha), at(to, inner, alpha), at(from, inner, alpha)});
    quad(*white_, {at(from, inner, alpha), at(to, inner, alpha), at(to, outer, 0), at(from, outer, 0)});
}
