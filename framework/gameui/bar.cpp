#include "framework/gameui/bar.h"

#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/presentations.h"
#include "framework/gameui/widget.h"

namespace gameui {
std::shared_ptr<ProgressBar> newBar(UIBase& widget, std::string_view role) {
    const PresentationRecord* record = widget.data().record(role);
    TexturePtr texture;
    Box source;
    if (const auto* image = record ? std::get_if<ImageRecord>(&record->what) : nullptr) {
        texture = display().textures.get(widget.toAbsUri(image->image));
        source = {0, 0, texture->getSize().width, texture->getSize().height};
    } else if (const auto* sprite = record ? std::get_if<SpriteRecord>(&record->what) : nullptr) {
        const auto sheet =
            Animation::newWithPlist(widget.toAbsUri(sprite->sets), {}, Animation::Actions::single);
        if (const SheetFrame* frame = sheet->frame(sprite->action); frame && !frame->source.rotated) {
            const TexturePart& part = frame->source;
            texture = sheet->sheet().texture;
            source = {part.x, part.y, part.x + part.width, part.y + part.height};
        }
    }
    if (!texture) {
        viewHooks().warn(widget.name() + ": no upright picture for " + std::string(role));
        return nullptr;
    }
    const Size size = widget.UIBase::getSize();
    const Point anchor = widget.getAnchor();
    const auto bar = widget.getNode()->create<ProgressBar>(0, 1, size.width, size.height, texture, source);
    bar->setAnchor(anchor.x, anchor.y);
    bar->setZ(record->z);
    widget.hidePss(role);
    return bar;
}
} // namespace gameui
