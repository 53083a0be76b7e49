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
};
using Areas = std::vector<Area>;

// Where it lies on the screen, as far as it is seen.
Box onScreen(const DisplayNode& node, const Box& own, const Box& seen) {
    const Point a = node.localToWorld({own.left, own.top}), b = node.localToWorld({own.right, own.bottom});
    return {std::max(seen.left, std::min(a.x, b.x)), std::max(seen.top, std::min(a.y, b.y)),
            std::min(seen.right, std::max(a.x, b.x)), std::min(seen.bottom, std::max(a.y, b.y))};
}

std::optional<ui::Shape> touchOf(const DisplayNode& node, const Box& seen) {
    const auto* touched = static_cast<const ui::Node*>(node.uiNode.get());
    if (!touched || !touched->shape()) return {};
    if (const Box* box = std::get_if<Box>(&*touched->shape())) return onScreen(node, *box, seen);
    const auto* circle = std::get_if<ui::Circle>(&*touched->shape());
    if (!circle) return {};
    const Point middle = node.localToWorld({circle->x, circle->y}),
                rim = node.localToWorld({circle->x + circle->r, circle->y});
    return ui::Circle{middle.x, middle.y, std::hypot(rim.x - middle.x, rim.y - middle.y)};
}

// `seen` is what the clips around the node leave of the screen.
void gather(const DisplayNode& node, Box seen, Areas& areas) {
    if (!node.isVisible() || node.getAlpha() <= 0) return;
    Area area;
    if (const auto* widget = static_cast<const UIBase*>(node.uiObject)) {
        const Box box = onScreen(node, widget->getLocalRect(), seen);
        if (widget->data().clipAble) seen = box;
        // What lies behind a dialog's veil can't be touched.
        const Size screen = display().getContentSize();
        if (widget->data().touchEnable && widget->getPss("color") && box.width() >= screen.width &&
            box.height() >= screen.height)
            areas.clear();
        // Where a layout gives none, the build names what moves.
        const std::string& name = widget->name();
        if (name.find("_moved_") == name.npos && box.width() >= 0 && box.height() >= 0)
            area = {name, box, node.localToWorld({0, 0}), {}};
    }
    area.touch = touchOf(node, seen);
    if (!area.name.empty() || area.touch) areas.push_back(std::move(area));
    for (const NodePtr& child : node.children()) gather(*child, seen, areas);
}

void fill(Canvas& canvas, const ui::Circle& circle) {
    for (double y = 0.5 - std::ceil(circle.r); y < circle.r; ++y)
        if (const double half = std::sqrt(std::max(0.0, circle.r * circle.r - y * y)); half > 0)
            canvas.fillRect({circle.x - half, circle.y + y - 0.5, circle.x + half, circle.y + y + 0.5});
}

void fill(Canvas& canvas, const ui::Shape& shape) {
    if (const Box* box = std::get_if<Box>(&shape)) canvas.fillRect(*box);
    if (const auto* circle = std::get_if<ui::Circle>(&shape)) fill(canvas, *circle);
}

void paint(Canvas& canvas) {
    static const Color colors[] = {Color::hex(0x7CFF6B), Color::hex(0xFFE14D), Color::hex(0x6BE4FF),
                                   Color::hex(0xFF9DF0), Color::hex(0xFFB066), Color::hex(0xFFFFFF)};
    const Size screen = display().getContentSize();
    Areas areas;
    for (const StagePtr& stage : display().getStages())
        gather(*stage, {0, 0, screen.width, screen.height}, areas);

    const FontPtr font = cacheTTF({}, 14);
    std::vector<Box> written;
    for (const auto& [name, box, anchor, touch] : areas) {
        const Color& color = colors[written.size() % std::size(colors)];
        if (touch) {
            canvas.push();
            canvas.setColor({color.r, color.g, color.b, touchAlpha});
            fill(canvas, *touch);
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
        for (auto other = written.begin();
             (other = std::find_if(written.begin(), written.end(), isInTheWay)) != written.end();)
            at.y = other->bottom;
        written.push_back({at.x, at.y, at.x + size.width, at.y + size.height});
        canvas.push();
        canvas.setColor(color);
        canvas.drawRect(box);
        fill(canvas, ui::Circle{anchor.x, anchor.y, anchorRadius});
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
    if (!painting.isOver()) return painting.cancel();
    painting = display().evRender.add(paint);
}
} // namespace gameui
