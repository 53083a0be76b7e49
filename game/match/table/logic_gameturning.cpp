#include "game/match/table/logic_gameturning.h"

#include "engine/view/display.h"
#include "framework/gameui/built.h"
#include "framework/gameui/trailer.h"
#include "game/frame/action.h"

#include <cmath>
#include <numbers>

namespace {
constexpr double radius = 155;   // of the large cue ball, in design pixels
constexpr double dotReach = 195; // a finger this near still takes the point to itself
constexpr double stripHalf = 10; // of the upright strip that a lesson asks for
constexpr double slideTime = 0.32;

double lengthOf(Point p) {
    return std::hypot(p.x, p.y);
}

// In design pixels of the screen.
Point middleOf(const gameui::UIBase& widget) {
    const Box box = widget.getLocalRect();
    return display().screenToContent(
        widget.getNode()->localToScreen({(box.left + box.right) / 2, (box.top + box.bottom) / 2}));
}
} // namespace

Logic_gameTurning::Logic_gameTurning(const Agent& agent, const gameui::Symbols& symbols)
    : GameObject(agent), symbols_(symbols), area_(symbols["slide_tunning_spin"]),
      action_(make<GameAction>("layer_tunning", symbols)) {
    on(area_.evDown, [this](Point at) { down(at); });
    on(area_.evMove, [this](Point at) { move(at); });
    on(area_.evUp, [this](Point) { up(); });
    area_.setEnabled(true);
}

void Logic_gameTurning::setIsCanTurning(bool flag) {
    isCanTurning_ = flag;
    if (flag || !area_.isHeld()) return;
    area_.setEnabled(false);
    area_.setEnabled(true);
}

Point Logic_gameTurning::onDisc(Point at) const {
    return symbols_["nod_tunning"].getNode()->screenToLocal(at);
}

Spin Logic_gameTurning::spinAt(Point p) const {
    const double whole = std::max(radius, lengthOf(p));
    const auto part = [&](double value) {
        return static_cast<int>(std::ceil(value / whole * coefficient_ * ONE));
    };
    return {part(p.x), part(p.y)};
}

void Logic_gameTurning::updateView(Spin spin) {
    spin_ = spin;
    const double scale = radius / (coefficient_ * ONE);
    const Point middle = symbols_["nod_tunning"].getPosition();
    symbols_["spi_tunning_spin"].setPosition(middle.x + spin.x * scale, middle.y + spin.y * scale);
    if (!area_.isHeld()) point_ = {spin.x * scale, spin.y * scale};
}

void Logic_gameTurning::down(Point at) {
    if (!isCanTurning_) return;
    const Point finger = onDisc(at);
    isBeside_ = lengthOf(finger) >= dotReach;
    grab_ = {finger.x - point_.x, finger.y - point_.y};
    if (isBeside_) return;
    point_ = finger;
    told_ = spin_ = spinAt(point_);
    evTouchDown(spin_);
}

// From beside the disc the point is pulled along; while the finger is too far for that it waits.
void Logic_gameTurning::move(Point at) {
    if (!isCanTurning_) return;
    const Point finger = onDisc(at);
    if (!isBeside_)
        point_ = finger;
    else if (const Point pulled{finger.x - grab_.x, finger.y - grab_.y}; lengthOf(pulled) < dotReach)
        point_ = pulled;
    else
        grab_ = {finger.x - point_.x, finger.y - point_.y};
    spin_ = spinAt(point_);
    if (spin_ == told_) return;
    told_ = spin_;
    evTouching(spin_);
}

void Logic_gameTurning::up() {
    if (isCanTurning_) {
        const bool isInStrip = std::abs(point_.x) < stripHalf;
        const bool fits = validArea_ == Area::any || (validArea_ == Area::top && isInStrip && point_.y < 0) ||
                          (validArea_ == Area::bottom && isInStrip && point_.y > 0);
        if (fits)
            validArea_ = Area::any;
        else
            spin_ = {};
        evTouchUp(spin_);
    }
    hide();
}

void Logic_gameTurning::show() {
    if (std::exchange(isOpen_, true)) return;
    symbols_["nod_tunning_1"].setVisible(validArea_ == Area::none);
    gameui::UIBase& strip = symbols_["nod_tunning_2"];
    strip.setVisible(validArea_ == Area::top || validArea_ == Area::bottom);
    strip.setRotation(validArea_ == Area::bottom ? std::numbers::pi : 0);
    follow();
}

void Logic_gameTurning::hide() {
    isOpen_ = false;
    follow();
}

// A turn may end while the ball still comes. It goes once it is there: from halfway it would leap, and never find back
// to its place.
void Logic_gameTurning::follow() {
    if (isMoving_ || isSeen_ == isOpen_) return;
    isMoving_ = true;
    isSeen_ = isOpen_;
    lock_ = ui::filter({symbols_["btn_masterVideo_exit"].uiNode().weak_from_this()});
    const auto moved = [this] {
        isMoving_ = false;
        lock_.cancel();
        follow();
    };
    if (isSeen_) {
        symbols_["area_tunning"].show();
        slide(true);
        action_->playAction("tunning_open_1",
                            [this, moved] { action_->playAction("tunning_open_2", moved); });
    } else {
        action_->playAction("tunning_close_1", [this, moved] {
            action_->playAction("tunning_close_2");
            slide(false, [this, moved] {
                symbols_["area_tunning"].hide();
                moved();
            });
        });
    }
}

// The ball comes out of the button that opens it, and goes back into it.
void Logic_gameTurning::slide(bool in, std::function<void()> done) {
    const Point from = middleOf(symbols_["btn_titleBg_tunning"]), to = middleOf(symbols_["nod_tunning"]);
    const auto move = in ? trailer::uiNodeMoveFromDistance : trailer::uiNodeMoveOutDistance;
    move(rtAgent, symbols_["area_tunning_pos"], slideTime, from.x - to.x, from.y - to.y, std::move(done));
}
