/*
 * Turns a pull on the cue into a force, and a force into the cue's place and a number. The touch
 * handlers only tell the force through events; the cue moves when updateView is called, which also
 * stores the force. Both directions use scale() and fullForce(), so after a change of cue or
 * coefficient the same pull means another force and the view needs a new updateView.
 */
#include "game/match/table/widget_powerbar.h"

#include "game/match/table/action_cue.h"
#include "pool/physics.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double pullLength = 288; // design pixels
constexpr int fullScale = 99;      // of a cue that adds nothing
constexpr int leastShown = 10;     // smaller numbers are left out
constexpr int leastForce = 300;    // less is no shot
const int HIT_MAX = pool::T_PHYSICS.HIT_MAX;
} // namespace

Widget_powerBar::Widget_powerBar(gameui::UIBase& father, Side side)
    : GameWidget("unit_powerBar", father), area_(get("slide_powerBar_cue")),
      bar_(make<GameAction>("unit_powerBar", symbols()), "act_powerbar_", side),
      arrow_(make<GameAction>("act_guideArrow", arrowNode())), rest_(get("cont_powerBar_cue").getPosition()) {
    if (side == Side::right)
        for (const char* picture : {"spi_powerBar_chg_cue", "spi_powerBar_chg_cue_vip"})
            get(picture).setRotation(-std::numbers::pi / 2);
    on(area_.evDown, [this](Point at) { down(at); });
    on(area_.evMove, [this](Point at) { move(at); });
    on(area_.evUp, [this](Point at) { up(at); });
    on(area_.evLost, [this] {
        get("spi_powerBar_mask").show();
        // A finger lost because the area was switched off is no release, so nobody is told of one.
        if (area_.isEnabled()) evTouchUp(0); // the phone took the finger away
    });
    on(evCountsOver, [this] {
        if (!area_.isHeld()) return;
        // Switching off and on lets go of the finger in mid-pull while the area stays usable for
        // the next one.
        area_.setEnabled(false);
        area_.setEnabled(true);
        updateView(0);
    });
}

void Widget_powerBar::setCueDebugValue(double coefficient, const CuePtr& cue) {
    coefficient_ = coefficient;
    cue_ = cue;
}

void Widget_powerBar::setCue(const CuePtr& cue) {
    // The cue must not be null here, as it is drawn at once. The coefficient stays as it was.
    cue_ = cue;
    showBattleCue(get("cont_powerBar_cue"), *cue);
}

void Widget_powerBar::setVipShow(bool isVip) {
    get("spi_powerBar_bg").setVisible(!isVip);
    get("spi_powerBar_chg_cue").setVisible(!isVip);
    get("spi_powerBar_vip_bg").setVisible(isVip);
    get("spi_powerBar_chg_cue_vip").setVisible(isVip);
}

// One step of the scale is the same force with every cue; a stronger one has more steps.
int Widget_powerBar::scale() const {
    // Without a cue the plain scale serves. At least 1, because forceAt divides by it.
    return coefficient_ == 1 || !cue_ ? fullScale : std::max(1, cue_->power());
}

double Widget_powerBar::fullForce() const {
    return coefficient_ * HIT_MAX;
}

double Widget_powerBar::heightOf(Point at) const {
    return get("cut_powerBar_cue").getNode()->screenToLocal(at).y;
}

int Widget_powerBar::forceAt(Point at) const {
    const double pull = std::clamp(heightOf(at) - start_, 0.0, pullLength);
    // Only whole steps count: half the way, 144 of 288, is 49.5 of 99 steps and gives 49. Rounding
    // the force up afterwards lets updateView find 49 again and not 48.
    const double step = std::floor(pull * scale() / pullLength);
    return static_cast<int>(std::ceil(step / scale() * fullForce()));
}

void Widget_powerBar::down(Point at) {
    // The pull counts from where the finger lands, wherever that is on the cue.
    start_ = heightOf(at);
    // Starts from the force on view, so the first move is told only if it differs from that.
    told_ = force_;
    get("spi_powerBar_mask").hide();
    evTouchDown(force_);
}

void Widget_powerBar::move(Point at) {
    const int force = forceAt(at);
    // With 99 steps, one is about 2.9 design pixels long, so many small moves change nothing.
    if (force == told_) return;
    told_ = force;
    evTouching(force);
}

void Widget_powerBar::up(Point at) {
    get("spi_powerBar_mask").show();
    const int force = forceAt(at);
    // A force of exactly 300 still gives 0. The event goes out either way, so listeners hear that
    // the pull has ended.
    evTouchUp(force > leastForce ? force : 0);
}

void Widget_powerBar::updateView(int force) {
    force_ = force;
    // The share of this cue's own full force: with a coefficient of 1.2, HIT_MAX moves the cue by
    // 240 of the 288 pixels.
    const double part = force / fullForce();
    get("cont_powerBar_cue").setPosition(rest_.x, rest_.y + part * pullLength);
    // The force was rounded up from a whole step.
    const int number = static_cast<int>(std::floor(part * scale()));
    get<gameui::Label>("fnt_powerBar_num").setText(number >= leastShown ? std::to_string(number) : "");
}

void Widget_powerBar::arrowShow() {
    arrow_->repeatAction("act_guideArrow");
}

void Widget_powerBar::arrowHide() {
    // The clip repeats, so it is ended before the arrow is hidden.
    arrow_->finish();
    arrow_->hide();
}
