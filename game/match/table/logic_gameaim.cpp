/*
 * Turns the angle that a finger sweeps about the cue ball into an aim and tells it by events.
 * Touches pass through a running mean, then through turn, which adds a part of the swept angle to
 * the rotation that the cue ball's node shows. Listeners therefore have to show each new aim with
 * setAim, or the next move starts from the old rotation. The remaining operations only place,
 * size, show or hide the parts of the display.
 */
#include "game/match/table/logic_gameaim.h"

#include "engine/view/display.h"
#include "framework/gameui/built.h"
#include "game/base/cache.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr size_t aimSamples = 4;  // of a finger's path, whose mean counts
constexpr double tapDistance = 2; // design pixels
constexpr double slideSpeeds[] = {0.5, 1, 1.5};

// Near the cue ball the aim turns almost with the finger, far from it finer.
struct Band {
    double distance, ratio; // design pixels
};
constexpr Band nearBall{100, 0.7}, farAway{300, 0.25};

// Falls evenly between the two bands and stays constant outside them: at 200 the part is 0.5 and
// the ratio 0.475.
double ratioAt(double distance) {
    const double part =
        std::clamp((distance - nearBall.distance) / (farAway.distance - nearBall.distance), 0.0, 1.0);
    return nearBall.ratio + part * (farAway.ratio - nearBall.ratio);
}

// Settings 1 to 3 give 0.5, 1 and 1.5, others the nearest of these. It is read once, at
// construction.
double slideSpeed() {
    return slideSpeeds[std::clamp(cache::getData("option")["slideSpeed"].whole(2), 1, 3) - 1];
}

// From one direction to another, clockwise on the screen.
double swept(Point from, Point to) {
    // Cross and dot product give the short way round, so nothing jumps where an angle passes half
    // a turn. From (1, 0) to (0, 1) is a quarter turn, clockwise as y runs down.
    return std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y);
}

double distance(Point a, Point b) {
    return std::hypot(a.x - b.x, a.y - b.y) * display().getContentScale();
}
} // namespace

Logic_gameAim::Logic_gameAim(const Agent& agent, const gameui::Symbols& symbols)
    : GameObject(agent), symbols_(symbols), area_(symbols["slide_contentGame_aiming"]),
      slideSpeed_(slideSpeed()) {
    on(area_.evDown, [this](Point at) { down(at); });
    on(area_.evMove, [this](Point at) { move(at); });
    on(area_.evUp, [this](Point at) { up(at); });
}

void Logic_gameAim::setIsCanAiming(bool flag) {
    area_.setEnabled(flag);
}

Point Logic_gameAim::cueBall() const {
    return symbols_["nod_contentGame_cueBall"].getNode()->localToScreen({0, 0});
}

std::optional<Point> Logic_gameAim::filtered(Point at) {
    window_.push_back(at);
    // No mean until four points are there; afterwards three stay, and each new point completes the
    // next four.
    if (window_.size() < aimSamples) return {};
    Point mean;
    for (const Point& point : window_) mean.x += point.x / aimSamples, mean.y += point.y / aimSamples;
    window_.pop_front();
    return mean;
}

// The display is turned, not the latest touch: the aim goes on from where it is seen.
bool Logic_gameAim::turn(std::optional<Point>& last, Point at, double ratio, bool byDistance) {
    if (!last) last = at;
    const std::optional<Point> mean = filtered(at);
    if (!mean) return false;
    const Point middle = cueBall();
    const Point from{last->x - middle.x, last->y - middle.y}, to{mean->x - middle.x, mean->y - middle.y};
    // Moves also come while the finger rests; without a sweep the aim stays as it is.
    if (from.x == to.x && from.y == to.y) return false;
    if (byDistance) ratio *= ratioAt(distance(*mean, middle));
    const double rotation = symbols_["nod_contentGame_cueBall"].getNode()->getRotation();
    // At 200 design pixels and slide speed 1, a sweep of 0.1 radians turns the aim by 0.0475.
    aim_ = aimOfRotation(rotation + swept(from, to) * ratio);
    last = mean;
    return true;
}

void Logic_gameAim::down(Point at) {
    window_ = {at};
    start_ = at;
    last_ = at;
    isTap_ = false;
    told_ = aim_;
    evTouchDown(aim_);
}

void Logic_gameAim::move(Point at) {
    // The latest move decides. Moves within the tap distance don't enter the mean, so a trembling
    // finger leaves the aim alone.
    isTap_ = distance(at, start_) <= tapDistance;
    if (isTap_) return;
    turn(last_, at, slideSpeed_, true);
    // Listeners hear of an aim only when it differs from the last one told.
    if (aim_ == told_) return;
    told_ = aim_;
    evTouching(aim_);
}

void Logic_gameAim::up(Point at) {
    const Value& click = cache::getData("option")["click"];
    // Without a stored setting, tapping to aim is on.
    if (isTap_ && (click.isNothing() || click.truth())) {
        const Point middle = cueBall();
        // A tap aims straight from the cue ball at the point touched, whatever the aim was before.
        aim_ = aimOfRotation(std::atan2(at.y - middle.y, at.x - middle.x));
    } else {
        turn(last_, at, slideSpeed_, true);
    }
    evTouchUp(aim_);
}

void Logic_gameAim::FineAim::touchDownFunc(Point at) {
    // The window is shared with the finger on the table, so it has to start anew here, or that
    // finger's points would enter the mean.
    aim_.window_ = {at};
    last_ = at;
}

void Logic_gameAim::FineAim::touchingFunc(Point at) {
    if (aim_.turn(last_, at, ratio_, false)) aim_.evTouching(aim_.aim_);
}

void Logic_gameAim::show() {
    symbols_["nod_contentGame_aiming_1"].show();
}

void Logic_gameAim::hide() {
    symbols_["nod_contentGame_aiming_1"].hide();
}

// Showing also turns on the red point and the object ball's line, so whoever hides them by the
// kind of hit has to do so afterwards.
void Logic_gameAim::setLine(bool visible) {
    for (const char* part :
         {"spi_contentGame_circle_1", "s9_contentGame_line_1", "nod_contentGame_aiming_2",
          "s9_contentGame_line_mask_1", "spi_contentGame_redpoint", "s9_contentGame_line_3"})
        symbols_[part].setVisible(visible);
}

void Logic_gameAim::setLineWidth(double width) {
    for (const char* line : {"s9_contentGame_line_1", "s9_contentGame_line_2", "s9_contentGame_line_3"})
        symbols_[line].setSize({}, width);
}

static void put(gameui::UIBase& node, Point at, double rotation) {
    node.setPosition(at.x, at.y);
    node.setRotation(rotation);
}

void Logic_gameAim::setAim(Point cueBall, double rotation, double length) {
    // This rotation is what turn reads back and goes on from.
    put(symbols_["nod_contentGame_cueBall"], cueBall, rotation);
    symbols_["s9_contentGame_line_1"].setSize(length);
    gameui::UIBase& glow = symbols_["s9_contentGame_line_mask_1"];
    put(glow, cueBall, rotation);
    glow.setSize(length);
}

void Logic_gameAim::setTarget(Point contact, double rotation, double length) {
    put(symbols_["nod_contentGame_aiming_2"], contact, rotation);
    symbols_["s9_contentGame_line_2"].setSize(length);
    symbols_["s9_contentGame_line_mask_2"].setSize(length);
    symbols_["spi_contentGame_redpoint"].setPosition(contact.x, contact.y);
    symbols_["spi_contentGame_circle_1"].setPosition(contact.x, contact.y);
}

void Logic_gameAim::setObject(Point ball, double rotation, double length) {
    gameui::UIBase& line = symbols_["s9_contentGame_line_3"];
    put(line, ball, rotation);
    line.setSize(length * coefficient_);
}

void Logic_gameAim::setRedPoint(double cut) {
    // Less than one degree: a cut of 0.01 shows the point, 0.02 hides it.
    symbols_["spi_contentGame_redpoint"].setVisible(cut < std::numbers::pi / 180);
}

void Logic_gameAim::setCueAndTargetLine(bool isBallHit) {
    for (const char* line : {"s9_contentGame_line_2", "s9_contentGame_line_mask_2", "s9_contentGame_line_3"})
        symbols_[line].setVisible(isBallHit);
    // A hit doesn't bring the point back; setRedPoint decides that.
    if (!isBallHit) symbols_["spi_contentGame_redpoint"].hide();
}

void Logic_gameAim::setObjetBallCircle(bool isLegal) {
    symbols_["spi_contentGame_circle_1"].setVisible(isLegal);
    symbols_["spi_contentGame_circle_2"].setVisible(isLegal);
    symbols_["spi_contentGame_circle_3"].setVisible(!isLegal);
    // A legal target doesn't show the lines again: that takes setCueAndTargetLine(true).
    if (!isLegal) setCueAndTargetLine(false);
}
