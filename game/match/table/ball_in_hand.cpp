/*
 * Lets a finger carry the cue ball and lays it on the last spot that the physics accepted. A touch
 * goes through down(), then follow() for each further event, and lay() at its end. legal_ is the
 * spot to fall back on, told_ and toldAt_ thin out the reports, and isHeld_ makes sure that a hold
 * is finished once.
 */
#include "game/match/table/ball_in_hand.h"

#include "engine/core/app.h"
#include "framework/touch/node.h"
#include "game/frame/define.h"
#include "game/frame/formula.h"
#include "game/match/table/logic_gameball.h"

#include <algorithm>

namespace {
constexpr double reach = 2 * BALLR; // from the ball's middle to where a finger takes it
constexpr Point offset{-50, -50};   // of the ball from the finger
constexpr double farX = TABLESIZE - BALLR;
constexpr double top = 201, bottom = -202; // between the long rails
} // namespace

BallInHand::BallInHand(pool::Physics& physics, Logic_gameBall& ball, Rules rules)
    : physics_(physics), ball_(ball), rules_(std::move(rules)) {
    ball_.showHand();
    ui::Node& node = *ui::getOrRegisterNode(ball_.node());
    // The ball can be caught within twice its radius.
    node.withShape(ui::Circle{0, 0, reach}).catchTouch();
    on(node.evTouchDown, [this](ui::Node&, ui::TouchEvent& touch) { down(touch); });
}

void BallInHand::down(ui::TouchEvent& touch) {
    const auto handler = bound([this](ui::TouchEvent& t) { follow(t); });
    // A touch that something else has taken, or that can't be captured, changes nothing.
    if (touch.captured() || !touch.capture(ui::getOrRegisterNode(ball_.node()), handler)) return;
    const pool::Position at = physics_.getPosition(ball_.index);
    // Starting from where the ball lies means that a tap, or a drag over refused spots only, puts
    // it back there.
    legal_ = told_ = {at.x, at.y};
    toldAt_ = 0;
    isHeld_ = true;
    evTaken();
}

void BallInHand::follow(ui::TouchEvent& touch) {
    if (touch.ended()) {
        touch.over();
        return lay();
    }
    // A press that hasn't moved leaves the ball where it is.
    if (touch.type != ui::TouchEvent::Type::move) return;
    const Point finger = ball_.node()->parent()->screenToLocal({touch.x, touch.y});
    Point at = formula::ccs2table(finger.x + offset.x, finger.y + offset.y);
    // Behind the line, the right-hand limit is BREAKZEROX instead of the far rail; the left-hand
    // one stays.
    at.x = std::clamp<double>(at.x, -farX, rules_.isBehindLine ? BREAKZEROX : farX);
    at.y = std::clamp(at.y, bottom, top);
    const Point shown = formula::table2ccs(at.x, at.y), places = formula::table2physics(at.x, at.y);
    ball_.setPosition(shown.x, shown.y);
    const pool::Spot spot{static_cast<int>(places.x), static_cast<int>(places.y)};
    // The sprite has moved already, accepted or not; only an accepted spot is remembered for the
    // end.
    if (physics_.freeBall(spot.x, spot.y, ball_.index)) legal_ = spot;

    const double now = app().time();
    // A spot is reported whether or not the physics accepts it, so just the last report, from
    // lay(), is sure to be legal_.
    if (!rules_.moved || spot == told_ || now - toldAt_ < REQUESTINTERVAL) return;
    told_ = spot;
    toldAt_ = now;
    rules_.moved(spot);
}

void BallInHand::lay() {
    // Cleared before anyone is called, so if a listener ends this object, onRemove() finds nothing
    // left to lay.
    if (!std::exchange(isHeld_, false)) return;
    const Point at = formula::physics2ccs(legal_.x, legal_.y);
    ball_.setPosition(at.x, at.y);
    if (rules_.moved) rules_.moved(legal_);
    evLaid();
}

void BallInHand::onRemove() {
    ball_.hideHand();
    if (const auto node = ball_.node(); !node->isRemoved()) ui::getOrRegisterNode(node)->stopCatchTouch();
    // Ended in mid-hold, the ball goes to legal_ without a word: neither `moved` nor evLaid is
    // called.
    if (!std::exchange(isHeld_, false)) return;
    const Point at = formula::physics2ccs(legal_.x, legal_.y);
    ball_.setPosition(at.x, at.y);
}
