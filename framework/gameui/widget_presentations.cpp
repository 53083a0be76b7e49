// What widgets show.
#include "engine/view/animation.h"
#include "engine/view/bitmapfont.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/particle.h"
#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "engine/view/ttffont.h"
#include "framework/gameui/converter.h"
#include "framework/gameui/gameui.h"

#include <algorithm>

namespace gameui {
namespace {
constexpr double titleMargin = 12; // design pixels on each side

std::string besides(const std::string& path, const char* extension) {
    return path.substr(0, path.find_last_of('.')) + extension;
}

std::string_view pictureOf(const PresentationRecord& record) {
    if (const auto* image = std::get_if<ImageRecord>(&record.what)) return image->image;
    const auto* sprite = std::get_if<SpriteRecord>(&record.what);
    return sprite ? sprite->action : std::string_view();
}

struct Maker {
    UIBase& widget;

    TexturePtr texture(const std::string& uri) const { return display().textures.get(widget.toAbsUri(uri)); }

    NodePtr operator()(const ImageRecord& r) const {
        const Size size = widget.UIBase::getSize();
        if (!r.inset) return std::make_shared<Image>(texture(r.image));
        return std::make_shared<Scale9Sprite>(texture(r.image), std::nullopt, size.width, size.height,
                                              r.inset);
    }

    NodePtr operator()(const SpriteRecord& r) const {
        const auto sheet = Animation::newWithPlist(widget.toAbsUri(r.sets), {}, Animation::Actions::single);
        if (!r.inset) return std::make_shared<::Sprite>(widget.getRtAgent(), sheet, r.action);
        const Size size = widget.UIBase::getSize();
        return newScale9SpriteWithAni(widget.getNode(), sheet, r.action, size.width, size.height, r.inset);
    }

    NodePtr operator()(const TextRecord& r) const {
        const auto text = std::make_shared<::Text>(font(r), r.text, r.horiAlignmentType);
        if (r.textColor) text->setMaskColor(*r.textColor);
        return text;
    }

    FontPtr font(const TextRecord& r) const {
        if (!r.bmfont.empty()) return ::Font::newWithUri(widget.toAbsUri(r.bmfont));
        if (r.style.empty() && r.outline == 0) return cacheTTF({}, r.fontHeight);
        ttffont::FontArgs args;
        args.style = r.style.empty() ? "text" : r.style;
        args.pixelHeight = r.fontHeight;
        args.outline = r.outline;
        if (r.outlineColor) args.outlineColor = *r.outlineColor;
        return ttffont::cached(args);
    }

    NodePtr operator()(const RectRecord& r) const {
        const Size size = widget.UIBase::getSize();
        const auto rect = std::make_shared<::Rect>(size.width, size.height);
        rect->setMaskColor(r.color);
        return rect;
    }

    NodePtr operator()(const ParticleRecord& r) const {
        const std::string uri = widget.toAbsUri(r.path);
        return newParticleEmitWithPlist(widget.getNode(), uri, widget.getRtAgent(), besides(uri, ".png"));
    }
};
} // namespace

void UIBase::createPresentation(std::shared_ptr<const PresentationRecord> record) {
    const NodePtr shown = std::visit(Maker{*this}, record->what);
    if (!shown->parent()) node_->add(shown);
    shown->setZ(record->z);
    shown->setAlpha(record->alpha);
    pss_.push_back({std::move(record), shown});
    fit(pss_.back());
}

// Frames, colours and texts keep to the widget's rectangle.
void UIBase::fit(const Shown& shown) {
    const auto& what = shown.record->what;
    const auto* text = std::get_if<TextRecord>(&what);
    shown.node->setAnchor(anchor_.x, anchor_.y);
    if (auto* frame = dynamic_cast<Scale9Sprite*>(shown.node.get()))
        frame->setSize(size_.width, size_.height);
    if (std::holds_alternative<RectRecord>(what))
        static_cast<::Rect&>(*shown.node).resize(size_.width, size_.height);
    if (!text) return;

    const auto keep = static_cast<::Text::Fit>(text->fit); // the same four in the same order
    const double free = text->title ? std::min(titleMargin, size_.width * 0.1) : 0;
    if (keep != ::Text::Fit::none)
        static_cast<::Text&>(*shown.node).setFit(keep, size_.width - 2 * free, size_.height);
    if (text->title) {
        shown.node->setAnchor(0, 0);
        shown.node->setPosition(-anchor_.x * size_.width, -anchor_.y * size_.height);
    }
}

NodePtr UIBase::getPss(std::string_view role) const {
    for (const Shown& shown : pss_)
        if (shown.record->role == role) return shown.node;
    return nullptr;
}

void UIBase::setPss(std::string_view role, bool visible) {
    if (const NodePtr shown = getPss(role)) shown->setVisible(visible);
}

void UIBase::hideAllPss() {
    for (const Shown& shown : pss_) shown.node->hide();
}

void UIBase::showOnly(std::string_view role, std::string_view fallback,
                      std::initializer_list<std::string_view> roles) {
    const bool has = getPss(role) != nullptr;
    for (const std::string_view one : roles) setPss(one, one == (has ? role : fallback));
}

bool UIBase::hasLook(std::string_view role, std::string_view rest) const {
    const PresentationRecord *one = data_->record(role), *other = data_->record(rest);
    return one && (!other || pictureOf(*one) != pictureOf(*other));
}

void UIBase::shade(double brightness) {
    if (std::exchange(shade_, brightness) != brightness) node_->setBrightness(brightness);
}

void UIBase::tint(bool isDisabled) {
    const auto color = colorOf(data_->own["color_disabled"]);
    if (!color) return;
    if (isDisabled)
        node_->setMaskColor(color->r, color->g, color->b);
    else
        node_->setBrightness(shade_);
}

void UIBase::sink(double depth) {
    const auto lower = [depth](const NodePtr& node) {
        node->setPosition(node->getPosition().x, node->getPosition().y + depth);
    };
    for (const UIPtr& child : childs_) {
        child->put();
        lower(child->node_);
    }
    for (const Shown& shown : pss_) {
        if (!std::holds_alternative<TextRecord>(shown.record->what)) continue;
        shown.node->setPosition(0, 0);
        fit(shown);
        lower(shown.node);
    }
}

void UIBase::replacePresentations(std::string_view role, PresentationRecord record) {
    const auto old =
        std::find_if(pss_.begin(), pss_.end(), [&](const Shown& s) { return s.record->role == role; });
    record.role = role;
    if (old != pss_.end()) {
        record.z = old->node->getZ();
        old->node->remove();
        pss_.erase(old);
    }
    createPresentation(std::make_shared<const PresentationRecord>(std::move(record)));
}
} // namespace gameui
