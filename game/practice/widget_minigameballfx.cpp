/*
 * Moves a ball under the finger, or by itself to a point or back to its start. arrival_ holds the
 * delayed drop-in and flight_ the move under way; touch down cancels both, so that they don't pull
 * against the finger. Letting go sends evDrop, a cut touch calls goBack(), and evTouchUp follows
 * in both cases.
 */
#include "game/practice/widget_minigameballfx.h"

#include "engine/core/app.h"
#include "framework/gameui/trailer.h"
#include "framework/touch/node.h"

namespace practice {
namespace {
constexpr double flightTime = 0.15;
} // namespace

Widget_minigameBallFX::Widget_minigameBallFX(gameui::UIBase& father, bool isPlaced)
    : GameWidget("slt_minigameBall_FX", father),
      ballAction(make<GameAction>("slt_minigameBall_FX", symbols())), start_(getPosition()) {
    if (isPlaced) return;
    // Between 0.1 and 0.35 seconds, in steps of 0.05.
    const double later = 0.05 * static_cast<double>(app().random.whole(2, 7));
    arrival_ = rtAgent->after(later, [this] { ballAction->playAction("act_ballIn"); });
}

void Widget_minigameBallFX::addDrag(const ui::Shape& shape) {
    ui::Node& touched = picture().uiNode();
    touched.withShape(shape).catchTouch();
    on(touched.evTouchDown, [this](ui::Node&, ui::TouchEvent&) {
        isDragged_ = true;
        arrival_.cancel();
        flight_.cancel();
        ballAction->repeatAction("act_catchBallFX");
        evTouchDown();
    });
    on(touched.evTouching, [this](ui::Node&, ui::TouchEvent& touch) {
        if (isDragged_) follow({touch.x, touch.y});
    });
    on(touched.evTouchUp, [this](ui::Node&, ui::TouchEvent& touch) {
        // Clears the flag first; an end of touch without a drag before it does nothing.
        if (!std::exchange(isDragged_, false)) return;
        ballAction->playAction("act_placeBall_stay");
        touch.type == ui::TouchEvent::Type::cancel ? goBack() : evDrop({touch.x, touch.y});
        evTouchUp();
    });
}

void Widget_minigameBallFX::stopDrag() {
    picture().uiNode().disable();
}

void Widget_minigameBallFX::follow(Point onScreen) {
    // The ball's position counts in its father's space, so the father's node converts the point;
    // the ball's own space moves along with it.
    const Point at = rootNode().father()->getNode()->screenToLocal(onScreen);
    setPosition(at.x, at.y);
}

void Widget_minigameBallFX::moveTo(Point onScreen) {
    const Point at = rootNode().father()->getNode()->screenToLocal(onScreen);
    flight_ = trailer::uiNodeMoveTo(rtAgent, rootNode(), flightTime, at.x, at.y);
}

void Widget_minigameBallFX::goBack(double after) {
    // flight_ holds the wait first and then the move, so one cancel stops whichever is under way.
    flight_ = rtAgent->after(after, [this] {
        flight_ = trailer::uiNodeMoveTo(rtAgent, rootNode(), flightTime, start_.x, start_.y);
    });
}
} // namespace practice
