/*
 * Draws textures and plain shapes as nodes: whole pictures or parts of them, boxes, bars filled by
 * a share, repeating surfaces, frames with borders that don't stretch, and a wheel that opens
 * clockwise. Except for the wheel, each works out its box from size and anchor when it is drawn.
 * Image and Scale9Sprite hand their pieces to drawPart(), which also reads parts stored turned in
 * the texture. The functions at the end fetch textures by URI from the display and create the
 * nodes through a given node.
 */
#include "engine/view/presentations.h"

#include "engine/view/canvas.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// Swapped edges make a box of negative width or height, and the texture's corners land mirrored in
// it.
Box flipped(Box box, bool x, bool y) {
    if (x) std::swap(box.left, box.right);
    if (y) std::swap(box.top, box.bottom);
    return box;
}

TexturePtr textureAt(const std::string& uri) {
    return display().textures.get(uri);
}
} // namespace

void drawPart(Canvas& canvas, const TexturePtr& texture, const std::optional<TexturePart>& part,
              const Box& to) {
    if (!part) return canvas.textureRect(texture, to);
    const TexturePart& p = *part;
    if (!p.rotated) return canvas.textureRect(texture, to, {p.x, p.y, p.x + p.width, p.y + p.height});
    // A turned part keeps its upright width and height, but takes up height across and width down
    // in the texture. With x 10, y 20, width 30 and height 5 it covers 10 to 15 and 20 to 50, and
    // the upright top left corner is read at (15, 20), the top right at (15, 50).
    const double right = p.x + p.height, bottom = p.y + p.width;
    canvas.textureQuad(texture,
                       {{to.left, to.top}, {to.right, to.top}, {to.right, to.bottom}, {to.left, to.bottom}},
                       {{right, p.y}, {right, bottom}, {p.x, bottom}, {p.x, p.y}});
}

Image::Image(TexturePtr texture, std::optional<TexturePart> part)
    : texture_(std::move(texture)), part_(part) {}

Size Image::getSize() {
    if (size_) return *size_;
    return part_ ? Size{part_->width, part_->height} : texture_->getSize();
}

void Image::draw(Canvas& canvas) {
    drawPart(canvas, texture_, part_,
             flipped(Box::anchored(getSize(), getAnchor().x, getAnchor().y), flipX_, flipY_));
}

void Rect::draw(Canvas& canvas) {
    const Box box = Box::anchored(size_, getAnchor().x, getAnchor().y);
    if (solid_)
        canvas.fillRect(box);
    else
        canvas.drawRect(box);
}

ProgressBar::ProgressBar(double value, double length, double width, double height, TexturePtr texture,
                         std::optional<Box> source)
    : value_(value), size_{width, height}, texture_(std::move(texture)),
      source_(source.value_or(Box{0, 0, width, height})) {
    setLength(length);
}

// A length near zero is refused and the one held before stays, because draw() divides by it.
// Negative lengths are accepted.
void ProgressBar::setLength(double length) {
    if (std::abs(length) < 0.000001)
        viewHooks().warn("length of ProgressBar CANNOT be zero!");
    else
        length_ = length;
}

void ProgressBar::draw(Canvas& canvas) {
    const double share = std::clamp(value_ / length_, 0.0, 1.0);
    if (!(share > 0)) return;
    // The anchor counts for the full size, so the left edge stays put while the bar grows. A value
    // of 25 in a length of 100 fills 50 of a width of 200, and the source is cut to the same
    // quarter, so the picture is uncovered, not squeezed.
    Box box = Box::anchored(size_, getAnchor().x, getAnchor().y);
    box.right = box.left + size_.width * share;
    if (texture_)
        canvas.textureRect(
            texture_, box,
            {source_.left, source_.top, source_.left + source_.width() * share, source_.bottom});
    else
        canvas.fillRect(box);
}

// Repeating lets the source reach beyond the texture's edges: a width of 300 over a texture 100
// wide shows it three times, and the offset can run on without being wrapped.
CycledScroll::CycledScroll(TexturePtr texture, double width, double height, double left, double top)
    : texture_(std::move(texture)), size_{width, height}, offset_{left, top} {
    setSampler({.repeatX = true, .repeatY = true});
}

void CycledScroll::draw(Canvas& canvas) {
    canvas.textureRect(texture_, Box::anchored(size_, getAnchor().x, getAnchor().y),
                       {offset_.x, offset_.y, offset_.x + size_.width, offset_.y + size_.height});
}

Scale9Sprite::Scale9Sprite(TexturePtr texture, std::optional<TexturePart> source, double width, double height,
                           std::optional<Box> cut, double density)
    : texture_(std::move(texture)), source_(source), cut_(cut), density_(density), size_{width, height} {}

void Scale9Sprite::draw(Canvas& canvas) {
    const Size whole = texture_->getSize();
    const TexturePart source = source_.value_or(TexturePart{0, 0, whole.width, whole.height});
    const double w = source.width, h = source.height;
    const Box cut = cut_.value_or(Box{w / 3, h / 3, w * 2 / 3, h * 2 / 3});
    const Box box = Box::anchored(size_, getAnchor().x, getAnchor().y);
    // The cut is given in the source's own units and the density turns borders into drawn sizes. A
    // source 90 wide, cut at 30 and 60 with density 2, has borders of 15 each. In a width of 20
    // they shrink by 20 / 30 to 10 each, and the empty middle is skipped below.
    const double left = cut.left / density_, right = (w - cut.right) / density_;
    const double top = cut.top / density_, bottom = (h - cut.bottom) / density_;
    const double across = std::min(1.0, size_.width / std::max(left + right, 1e-9));
    const double down = std::min(1.0, size_.height / std::max(top + bottom, 1e-9));
    const double fromX[] = {0, cut.left, cut.right, w}, fromY[] = {0, cut.top, cut.bottom, h};
    const double toX[] = {box.left, box.left + left * across, box.right - right * across, box.right};
    const double toY[] = {box.top, box.top + top * down, box.bottom - bottom * down, box.bottom};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            if (toX[x + 1] - toX[x] < 1e-6 || toY[y + 1] - toY[y] < 1e-6) continue;
            TexturePart part{source.x + fromX[x], source.y + fromY[y], fromX[x + 1] - fromX[x],
                             fromY[y + 1] - fromY[y], source.rotated};
            // In a turned source the rows run from right to left and the columns downwards. With h
            // = 30, a top row from 0 to 10 starts at source.x + 20.
            if (source.rotated) {
                part.x = source.x + h - fromY[y + 1];
                part.y = source.y + fromX[x];
            }
            drawPart(canvas, texture_, part, {toX[x], toY[y], toX[x + 1], toY[y + 1]});
        }
}

void WheelProgress::draw(Canvas& canvas) {
    if (value_ < 0) return;
    constexpr double pi = std::numbers::pi;
    // Where the hand meets the square, and the corners that it has passed before.
    constexpr Point corners[] = {{0, -1}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}, {0, -1}};
    constexpr double passed[] = {0, 0.125, 0.375, 0.625, 0.875, 1};
    // A fan of triangles around the centre, each covering the way from one corner to the next. For
    // 0.3 the first is drawn whole; the second is the last, with side = tan(18°), about 0.325, so
    // it ends at (1, 0.325) on the right edge. From 1 on all five are drawn whole.
    for (int i = 0; i < 5; ++i) {
        Point end = corners[i + 1];
        const bool last = value_ < passed[i + 1];
        if (last) {
            const double side = std::tan(2 * pi * (value_ - (i == 4 ? 1 : 0.25 * i)));
            end = i % 4 == 0 ? Point{side, -1}
                  : i == 1   ? Point{1, side}
                  : i == 2   ? Point{-side, 1}
                             : Point{-1, -side};
        }
        const Point to[3] = {{0, 0}, corners[i], end};
        // Maps the square from -1 to 1 onto texture coordinates from 0 to 2 * r_, so the picture
        // stays in place while the wheel opens.
        const auto texel = [this](Point p) { return Point{(p.x + 1) * r_, (p.y + 1) * r_}; };
        canvas.textureTriangle(texture_, to, {texel(to[0]), texel(to[1]), texel(to[2])});
        if (last) return;
    }
}

std::shared_ptr<Image> newImage(const NodePtr& node, const std::string& uri) {
    return node->create<Image>(textureAt(uri));
}

std::shared_ptr<Rect> newRect(const NodePtr& node, double, double, double w, double h, bool solid) {
    return node->create<Rect>(w, h, solid);
}

std::shared_ptr<Rect> newRectWithSize(const NodePtr& node, double w, double h, bool solid) {
    return node->create<Rect>(w, h, solid);
}

std::shared_ptr<ProgressBar> newProgressBar(const NodePtr& node, double value, double length, double w,
                                            double h, double ax, double ay) {
    auto bar = node->create<ProgressBar>(value, length, w, h);
    bar->setAnchor(ax, ay);
    return bar;
}

std::shared_ptr<ProgressBar> newProgressBarWithTexture(const NodePtr& node, const std::string& uri,
                                                       std::optional<Box> source, double value, double length,
                                                       double w, double h, double ax, double ay) {
    auto bar = node->create<ProgressBar>(value, length, w, h, textureAt(uri), source);
    bar->setAnchor(ax, ay);
    return bar;
}

std::shared_ptr<CycledScroll> newCycledScroll(const NodePtr& node, const std::string& uri, double w, double h,
                                              double left, double top) {
    return node->create<CycledScroll>(textureAt(uri), w, h, left, top);
}

// The source starts at the texture's top left corner, and without a cut its thirds become the
// borders.
std::shared_ptr<Scale9Sprite> newScale9Sprite(const NodePtr& node, const std::string& uri,
                                              double textureWidth, double textureHeight, double width,
                                              double height, std::optional<Box> cut) {
    return newScale9SpriteRect(node, uri, {0, 0, textureWidth, textureHeight}, width, height, cut);
}

std::shared_ptr<Scale9Sprite> newScale9SpriteRect(const NodePtr& node, const std::string& uri,
                                                  const TexturePart& source, double width, double height,
                                                  std::optional<Box> cut) {
    return node->create<Scale9Sprite>(textureAt(uri), source, width, height, cut);
}

std::shared_ptr<WheelProgress> newWheelProgress(const NodePtr& node, const std::string& uri,
                                                double textureSize, double value) {
    return node->create<WheelProgress>(textureAt(uri), textureSize, value);
}
