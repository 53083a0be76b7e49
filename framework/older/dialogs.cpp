/*
 * Puts a dialog on the screen as an optional mask stage with the built layout over it, and shows,
 * hides and removes the two together. Closing tells `evDialogClosed` first and removes afterwards,
 * so listeners still find the widgets. `SimpleDialog` borrows a widget that is there already:
 * closing hides it and cancels the listeners that `addSelector` hung on it.
 */
#include "framework/older/dialogs.h"

#include "engine/view/display.h"
#include "engine/view/presentations.h"
#include "framework/gameui/trailer.h"
#include "framework/motion/transition.h"

namespace older {
static ui::Node& takeAll(ui::Node& node) {
    return node.withShape(ui::ScreenMask{}).catchTap().catchDrag();
}

void ScreenMask::toNode(gameui::Tables& tables) {
    UIBase::toNode(tables);
    takeAll(uiNode()).evTapped.add([this](ui::Node&, const ui::Tap& tap) { evTapped({*this, &tap}); });
    // A mask named "back" without a `selector` is entered as "back_evTapped". With neither of them
    // it is not entered at all, and only `evTapped` tells its taps.
    const std::string& selector = data().own["selector"].text();
    if (!selector.empty() || !name().empty())
        tables.selectors.enter(selector.empty() ? name() + "_evTapped" : selector, shared_from_this(),
                               evTapped);
}

void PopupLayer::popup(double time) {
    if (!pops()) return;
    show();
    trailer::uiNodeAppearIn(getRtAgent(), *this, time, data().own["scaleStart"].number(0.5),
                            data().own["scaleStart"].number(0.5));
}

void PopupLayer::popdown(double time) {
    if (!pops()) return;
    const double end = data().own["scaleStart"].number(0.5);
    // Hidden only in the callback, so that the widget can still be seen while it shrinks.
    trailer::uiNodeAppearOut(getRtAgent(), *this, time, end, end, [this] { hide(); });
}

Dialog::Dialog(const Agent& agent, const std::string& uri, Mask mask) : agent_(agent) {
    if (mask != Mask::none) {
        mask_ = display().newStage2D();
        if (mask == Mask::dark) {
            const Size size = display().getContentSize();
            const auto dark = newRectWithSize(mask_, size.width, size.height);
            dark->setAnchor(-0.5, -0.5);
            dark->setMaskColor({0, 0, 0, 0.5});
        }
        takeAll(*ui::getOrRegisterNode(mask_));
    }
    built_ = gameui::newCCSLayer(agent, uri);
    hide();
}

void Dialog::setVisible(bool visible) {
    built_.root->setVisible(visible);
    if (!mask_) return;
    mask_->setVisible(visible);
    // The touch node is switched along with the stage, so that a hidden mask takes no taps.
    const auto touches = ui::getOrRegisterNode(mask_);
    visible ? touches->enable() : touches->disable();
}

void Dialog::close() {
    // A second call tells nothing more. A plain `remove()` takes down both stages too, but without
    // the event.
    if (isRemoved()) return;
    evDialogClosed(*this);
    remove();
}

void Dialog::scaleIn(gameui::UIBase& target, double time, Point from, Point to,
                     std::function<void()> callback) {
    own(transition::interpolationTransition(
        agent_, time,
        [=, &target](const transition::Mix& mix) {
            // Fast at first, then slower: halfway through the time, 0.5 * 1.5 = 0.75 of the way is
            // done, and at 1 it is exactly `to`. `target` is held by reference, so it has to
            // outlive the transition.
            const double way = mix.progress * (2 - mix.progress);
            target.setScale(from.x + (to.x - from.x) * way, from.y + (to.y - from.y) * way);
        },
        std::move(callback)));
}

void Dialog::onRemove() {
    built_.remove();
    if (!mask_) return;
    display().removeStage(mask_);
    mask_->remove();
}

void SimpleDialog::close() {
    uiNode_->hide();
    for (Handle& handle : std::exchange(told_, {})) handle.cancel();
    for (auto& [name, event] : events) event.clear();
}
} // namespace older
