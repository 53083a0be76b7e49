/*
 * Follows one finger from touch to release and reports it as points. A touch that goes down is
 * captured with a handler that remembers its number; follow drops what comes from a finger whose
 * number is no longer the latest, or after the hold was lost. So a hold ends in either evUp or
 * evLost.
 */
#include "game/match/table/hold_area.h"

#include "framework/gameui/widget.h"

HoldArea::HoldArea(gameui::UIBase& area) : area_(area) {
    on(area.uiNode().evTouchDown, [this](ui::Node&, ui::TouchEvent& touch) { down(touch); });
    on(area.evResized, [&area](Size) { area.uiNode().withShape(area.getLocalRect()); });
}

void HoldArea::setEnabled(bool flag) {
    if (enabled_ == flag) return;
    enabled_ = flag;
    if (flag)
        area_.uiNode().withShape(area_.getLocalRect()).catchTouch();
    else
        area_.uiNode().stopCatchTouch(), lose();
}

void HoldArea::lose() {
    // The flag falls before the event, so a second call tells nothing.
    if (std::exchange(held_, false)) evLost();
}

// It takes the touch for itself: nothing below feels it, and a lock on all touching refuses it.
void HoldArea::down(ui::TouchEvent& touch) {
    if (!enabled_ || touch.captured()) return;
    const auto handler = bound([this, hold = ++holds_](ui::TouchEvent& t) { follow(t, hold); });
    if (!touch.capture(area_.uiNode().shared_from_this(), handler)) return;
    held_ = true;
    evDown({touch.x, touch.y});
}

void HoldArea::follow(ui::TouchEvent& touch, int hold) {
    // Comes before the checks: a finger that no longer counts must still give up its touch.
    if (touch.ended()) touch.over();
    if (!held_ || hold != holds_) return;
    if (!touch.ended()) return evMove({touch.x, touch.y});
    if (touch.type == ui::TouchEvent::Type::cancel) return lose();
    held_ = false;
    evUp({touch.x, touch.y});
}
