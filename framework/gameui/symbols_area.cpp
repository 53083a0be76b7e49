/*
 * Draws an overlay of widget boxes, names, anchors and touch areas on top of what the display
 * renders. At each render, paint walks the stages with gather, which turns nodes into a flat list
 * of areas in screen coordinates, parents before children. It then fills the touch shapes and
 * places the labels so that they don't cover one another. Nothing is kept between renders but the
 * handle in showSymbolsArea, so the overlay follows the screen as it changes.
 */
#include "framework/gameui/symbols_area.h"

#include "engine/view/display.h"
#include "framework/gameui/gameui.h"

#include <algorithm>
#include <cmath>

namespace gameui {
namespace {
constexpr double anchorRadius = 4;
constexpr double touchAlpha = 0.25; // of what takes touches

struct Area {
    std::string name; // empty: nothing is known of it but what takes touches
    Box box;
    Point anchor;
    std::optional<ui::Shape> touch; // as it lies on the screen
    Box seen;                       // what clips leave of that
};
using Areas = std::vector<Area>;

// Boxes that don't meet give one turned inside out: 0 to 10 and 20 to 30 become left 20, right 10.
// Callers therefore test the width and height before they use the result.
Box common(const Box& a, const Box& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
            std::min(a.bottom, b.bottom)};
}

// Two opposite corners are carried over and sorted, so a mirrored node still gives a left below
// its right.
Box onScreen(const DisplayNode& node, const Box& own) {
    const Point a = node.localToWorld({own.left, own.top}), b = node.localToWorld({own.right, own.bottom});
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

bool coversScreen(const Box& box) {
    const Size screen = display().getContentSize();
    return box.left <= 0 && box.top <= 0 && box.right >= screen.width && box.bottom >= screen.height;
}

// None where all of the screen is touched.
std::optional<ui::Shape> touchOf(const DisplayNode& node) {
    const auto* touched = static_cast<const ui::Node*>(node.uiNode.get());
    if (!touched || !touched->shape() || std::holds_alternative<ui::ScreenMask>(*touched->shape())) return {};
    // A copy, of which only the box or circle is replaced below; its revert flag stays as it was.
    ui::Shape shape = *touched->shape();
    if (Box* box = std::get_if<Box>(&shape)) {
        *box = onScreen(node, *box);
        if (coversScreen(*box)) return {};
    }
    if (auto* circle = std::get_if<ui::Circle>(&shape)) {
        // The radius is measured between the carried-over middle and a point on the rim, so it
        // takes on the node's scale: a radius of 10 under a scale of 2 becomes 20.
        const Point middle = node.localToWorld({circle->x, circle->y}),
                    rim = node.localToWorld({circle->x + circle->r, circle->y});
        *circle = {middle.x, middle.y, std::hypot(rim.x - middle.x, rim.y - middle.y)};
    }
    return shape;
}

// `seen` is what the clips around the node leave of the screen.
void gather(const DisplayNode& node, Box seen, Areas& areas) {
    // Children of a hidden or wholly transparent node are skipped with it.
    if (!node.isVisible() || node.getAlpha() <= 0) return;
    Area area;
    if (const auto* widget = static_cast<const UIBase*>(node.uiObject)) {
        const Box box = common(onScreen(node, widget->getLocalRect()), seen);
        // What lies behind a dialog's veil can't be touched.
        if (widget->data().touchEnable && widget->getPss("color") && coversScreen(box)) areas.clear();
        // Where a layout gives none, the build names what moves.
        const std::string& name = widget->name();
        if (name.find("_moved_") == name.npos && box.width() >= 0 && box.height() >= 0)
            area = {name, box, node.localToWorld({0, 0}), {}, {}};
    }
    // Touches may be cut where the drawing isn't.
    if (const auto* touched = static_cast<const ui::Node*>(node.uiNode.get()); touched && touched->scissor())
        if (const Box* cut = std::get_if<Box>(&*touched->scissor()))
            seen = common(seen, onScreen(node, *cut));
    if (seen.width() > 0 && seen.height() > 0) area.touch = touchOf(node);
    area.seen = seen;
    // An area without a name is still worth keeping for its touch shape; paint gives it no label.
    if (!area.name.empty() || area.touch) areas.push_back(std::move(area));
    // seen was passed by value, so this node's cut narrows it for its children but not for its
    // siblings.
    for (const NodePtr& child : node.children()) gather(*child, seen, areas);
}

// From the top down, a pixel high each.
std::vector<Box> linesOf(const ui::Circle& circle) {
    std::vector<Box> lines;
    // Lines are sampled at their middles: a radius of 4 gives y from -3.5 to 3.5, eight lines.
    // With a fractional radius the outer ones may lie beyond the circle; the max keeps the root
    // real and they are left out.
    for (double y = 0.5 - std::ceil(circle.r); y < circle.r; ++y)
        if (const double half = std::sqrt(std::max(0.0, circle.r * circle.r - y * y)); half > 0)
            lines.push_back({circle.x - half, circle.y + y - 0.5, circle.x + half, circle.y + y + 0.5});
    return lines;
}

// What of `seen` hits the shape.
void fill(Canvas& canvas, const ui::Shape& shape, const Box& seen) {
    const Box* box = std::get_if<Box>(&shape);
    double done = seen.top;
    // The shape must be a box or a circle, since std::get throws on anything else; touchOf lets no
    // screen mask through.
    for (const Box& whole : box ? std::vector{*box} : linesOf(std::get<ui::Circle>(shape))) {
        const Box line = common(whole, seen);
        if (line.width() <= 0 || line.height() <= 0) continue;
        if (!shape.revert) {
            canvas.fillRect(line);
            continue;
        }
        // For a reverted shape, what lies around each line is filled: the gap since the last one,
        // then both sides. This needs the lines from the top down. With seen from 0 to 100 and a
        // box from 20 to 40, it fills 0 to 20 here, the sides, and 40 to 100 after the loop.
        canvas.fillRect({seen.left, done, seen.right, line.top});
        canvas.fillRect({seen.left, line.top, line.left, line.bottom});
        canvas.fillRect({line.right, line.top, seen.right, line.bottom});
        done = line.bottom;
    }
    if (shape.revert) canvas.fillRect({seen.left, done, seen.right, seen.bottom});
}

void paint(Canvas& canvas) {
    static const Color colors[] = {Color::hex(0x7CFF6B), Color::hex(0xFFE14D), Color::hex(0x6BE4FF),
                                   Color::hex(0xFF9DF0), Color::hex(0xFFB066), Color::hex(0xFFFFFF)};
    const Size screen = display().getContentSize();
    const Box whole{0, 0, screen.width, screen.height};
    Areas areas;
    for (const StagePtr& stage : display().getStages()) gather(*stage, whole, areas);

    const FontPtr font = cacheTTF({}, 14);
    std::vector<Box> written;
    for (const auto& [name, box, anchor, touch, seen] : areas) {
        // The colour goes by the labels written so far, so an area's touch shape and its label
        // match; the seventh label starts the colours again.
        const Color& color = colors[written.size() % std::size(colors)];
        if (touch) {
            canvas.push();
            canvas.setColor({color.r, color.g, color.b, touchAlpha});
            fill(canvas, *touch, seen);
            canvas.pop();
        }
        if (name.empty()) continue;
        const auto text = font->generateRenderer(name, {});
        const Size size = text->getSize();
        // At the upper left corner, or below what stands there.
        Point at{std::min(box.left, screen.width - size.width), box.top};
        const auto isInTheWay = [&](const Box& other) {
            return at.x < other.right && other.left < at.x + size.width && at.y < other.bottom &&
                   other.top < at.y + size.height;
        };
        // The search starts over after each move, as the new place may meet another label. It ends
        // because at.y grows each time and the labels are finite in number.
        for (auto other = written.begin();
             (other = std::find_if(written.begin(), written.end(), isInTheWay)) != written.end();)
            at.y = other->bottom;
        written.push_back({at.x, at.y, at.x + size.width, at.y + size.height});
        canvas.push();
        canvas.setColor(color);
        canvas.drawRect(box);
        fill(canvas, ui::Circle{anchor.x, anchor.y, anchorRadius}, whole);
        canvas.setColor({0, 0, 0, 0.75});
        canvas.fillRect(written.back());
        canvas.setColor(color);
        canvas.translate(at.x, at.y);
        text->draw(canvas);
        canvas.pop();
    }
}
} // namespace

void showSymbolsArea() {
    static Handle painting;
    // A handle that was never set counts as over, so the first call goes on to add the painter.
    if (!painting.isOver()) return painting.cancel();
    painting = display().evRender.add(paint);
}
} // namespace gameui
