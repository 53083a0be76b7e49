#include "framework/gameui/symbols_area.h"

#include "engine/view/display.h"
#include "framework/gameui/gameui.h"

#include <algorithm>

namespace gameui {
namespace {
using Areas = std::vector<std::pair<std::string, Box>>;

// `seen` is what the clips around the node leave of the screen.
void gather(const DisplayNode& node, Box seen, Areas& areas) {
    if (!node.isVisible() || node.getAlpha() <= 0) return;
    if (const auto* widget = static_cast<const UIBase*>(node.uiObject)) {
        const Box own = widget->getLocalRect();
        const Point a = node.localToWorld({own.left, own.top}),
                    b = node.localToWorld({own.right, own.bottom});
        const Box box{std::max(seen.left, std::min(a.x, b.x)), std::max(seen.top, std::min(a.y, b.y)),
                      std::min(seen.right, std::max(a.x, b.x)), std::min(seen.bottom, std::max(a.y, b.y))};
        if (widget->data().clipAble) seen = box;
        // What lies behind a dialog's veil can't be touched.
        const Size screen = display().getContentSize();
        if (widget->data().touchEnable && widget->getPss("color") && box.width() >= screen.width &&
            box.height() >= screen.height)
            areas.clear();
        // Where a layout gives none, the build names what moves.
        const std::string& name = widget->name();
        if (!name.empty() && name.find("_moved_") == name.npos && box.width() >= 0 && box.height() >= 0)
            areas.emplace_back(name, box);
    }
    for (const NodePtr& child : node.children()) gather(*child, seen, areas);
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
    for (const auto& [name, box] : areas) {
        const Color& color = colors[written.size() % std::size(colors)];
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
