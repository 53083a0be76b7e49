/*
 * Puts texts, sheet frames, progress bars and nested layout files behind small widgets that mostly
 * pass calls on to their presentations. The toNode methods finish what the layout leaves open: a
 * missing size, the bar, or the inner file. The bar keeps its state in percent_ and repaints from
 * it after each change, while a nested file is held in ccs_ until removeCCS lets it go.
 */
#include "framework/gameui/plain_widgets.h"

#include "engine/view/animation.h"
#include "engine/view/display.h"
#include "engine/view/hooks.h"
#include "engine/view/particle.h"
#include "engine/view/presentations.h"
#include "engine/view/text.h"
#include "framework/gameui/bar.h"
#include "framework/gameui/gameui.h"

#include <algorithm>

namespace gameui {
::Text& Label::text() const {
    // Looked up at each call and not kept, so a replaced presentation is found as well.
    if (const auto text = std::dynamic_pointer_cast<::Text>(getPss("text"))) return *text;
    // A label without a text in its layout gets an empty one.
    const_cast<Label*>(this)->replacePresentations("text", {"text", TextRecord{}});
    return static_cast<::Text&>(*getPss("text"));
}

void Label::setText(std::string_view string) {
    text().setText(string);
}
void Label::setPlainText(std::string_view string) {
    text().setPlainText(string);
}
const std::string& Label::getText() {
    return text().getText();
}
void Label::setFont(FontPtr font) {
    text().setFont(std::move(font));
}
void Label::setAlignment(int horizontal) {
    text().setAlignment(horizontal, 0);
}
Size Label::getSize() const {
    return text().getSize();
}

void Label::setMaxWidth(double width) {
    // Fitting is switched off first, so that the width given here alone decides where lines wrap.
    text().setFit(::Text::Fit::none, 0);
    text().setMaxWidth(width);
}

void Sprite::toNode(Tables& tables) {
    const PresentationRecord* record = data().record("default");
    // A width of 0 stands for no size in the layout. The size has to be set before UIBase::toNode
    // runs.
    if (record && UIBase::getSize().width == 0) {
        const auto* sprite = std::get_if<SpriteRecord>(&record->what);
        const auto* image = std::get_if<ImageRecord>(&record->what);
        const Size size = sprite  ? getAniSize(toAbsUri(sprite->sets), sprite->action)
                          : image ? getImageSize(toAbsUri(image->image))
                                  : Size{};
        setSize(size.width, size.height);
    }
    UIBase::toNode(tables);
}

void Sprite::changeAction(const std::string& action) {
    if (const auto sprite = std::dynamic_pointer_cast<::Sprite>(getPss("default")))
        sprite->changeAction(action);
}

void LoadingBar::toNode(Tables& tables) {
    UIBase::toNode(tables);
    // At least 1, because setValue divides by it.
    length_ = std::max(1.0, UIBase::getSize().width);
    bar_ = newBar(*this, "image");
    setPercent(data().percent);
}

void LoadingBar::paint() {
    if (!bar_) return;
    bar_->setValue(percent_);
    // The part of the width that stays empty. Filling from the right moves the bar by it: at 0.25
    // of a width of 200 the bar shifts by 150, so its filled 50 ends at the right edge.
    const double free = UIBase::getSize().width * (1 - std::clamp(percent_, 0.0, 1.0));
    bar_->setPosition(fromLeft_ ? 0 : free, 0);
}

void LoadingBar::resized() {
    UIBase::resized();
    // The size may change before toNode has made the bar; paint has the same guard.
    if (bar_) bar_->setSize(UIBase::getSize().width, UIBase::getSize().height);
    paint();
}

void LoadingBar::setPercent(double percent) {
    percent_ = percent;
    paint();
}

void LoadingBar::setLength(double length) {
    // Read under the old length, so that the value survives and the percent changes: 50 of 100
    // becomes 50 of 200, which is 0.25.
    const double value = getValue();
    length_ = length;
    setValue(value);
}

void LoadingBar::setDirection(bool fromLeft) {
    fromLeft_ = fromLeft;
    paint();
}

void CCSRoot::toNode(Tables& tables) {
    UIBase::toNode(tables);
    if (getAutoCreateInnerCCS()) createCCS(&tables);
}

void CCSRoot::resized() {
    UIBase::resized();
    const Size content = display().getContentSize();
    // The inner file follows the content area, not the size of this widget.
    if (ccs_ && !isRemoved()) ccs_->setSize(content.width, content.height);
}

// Compares the file with the one whose tables are being filled and with those of all CCSRoots
// above, so a loop through several files is found too.
bool CCSRoot::isWithinItself(const std::string& uri, const Tables& tables) const {
    if (tables.symbols.uri == uri) return true;
    for (const UIBase* father = this->father(); father; father = father->father()) {
        const auto* outer = dynamic_cast<const CCSRoot*>(father);
        if (outer && outer->toAbsUri(outer->data().ccsPath) == uri) return true;
    }
    return false;
}

Built CCSRoot::createCCS(Tables* into) {
    Built built;
    if (data().ccsPath.empty() || ccs_ || isRemoved()) return built;
    const std::string uri = toAbsUri(data().ccsPath);
    if (isWithinItself(uri, into ? *into : built)) {
        viewHooks().warn(uri + " holds itself");
        return built;
    }
    // From here on ccs_ blocks a second build until removeCCS has run.
    built = newCCSNode(getRtAgent(), *this, uri, into);
    built.root->setPosition(0, 0);
    const Size content = display().getContentSize();
    built.root->setSize(content.width, content.height);
    ccs_ = built.root;
    actionData_ = built.actionData;
    return built;
}

void CCSRoot::removeCCS() {
    // ccs_ is emptied before the removal, so nothing called from remove finds the old root in it.
    // actionData_ keeps the clips.
    if (const UIPtr gone = std::exchange(ccs_, nullptr)) gone->remove();
}
} // namespace gameui
