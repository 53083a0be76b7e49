/*
 * Lets a finger roll a ribbed wheel, with clicks on the way, and hands the finger's points on to
 * whoever turns the aim. Each touch sets start_, and roll() then works from the difference in
 * height since the last point. position_ adds up over all touches and serves only to shift the
 * ribs' texture.
 */
#include "game/match/table/widget_gearbar.h"

#include "engine/view/display.h"
#include "engine/view/presentations.h"

namespace {
constexpr const char* ribsOf[] = {"res://ani/asset/game/img/img_game_gearbar.png",
                                  "res://ani/asset/game/img/img_game_gearbar_vip.png"};
constexpr double ribTexels = 2; // for a design pixel
constexpr double clickWay = 10; // design pixels from one click to the next
} // namespace

Widget_gearBar::Widget_gearBar(gameui::UIBase& father, Side side)
    : GameWidget("unit_gearBar", father), area_(get("slide_gearBar")),
      bar_(make<GameAction>("unit_gearBar", symbols()), "act_gearbar_", side),
      clicks_(click_.playBySpeed(rtAgent, clickWay)) {
    on(area_.evDown, [this](Point at) {
        start_ = heightOf(at);
        evTouchDown(at);
    });
    on(area_.evMove, [this](Point at) { roll(at); });
    // The release rolls too, so the way since the last move is not lost.
    on(area_.evUp, [this](Point at) { roll(at); });
}

double Widget_gearBar::heightOf(Point at) const {
    return get("slide_gearBar").getNode()->screenToLocal(at).y;
}

void Widget_gearBar::roll(Point at) {
    const double height = heightOf(at);
    // A purely sideways move turns nothing, so it neither clicks nor reaches the listeners.
    if (height == start_) return;
    clicks_(start_, height);
    position_ += height - start_;
    // Moved on only after the clicks and the sum have used it. Heights 100, 110 and 130 then add
    // 10 and 20, not 10 and 30.
    start_ = height;
    if (ribs_) ribs_->setTextureCoord(0, -position_);
    evTouching(at);
}

void Widget_gearBar::setVipShow(bool isVip) {
    const TexturePtr texture = display().textures.get(ribsOf[isVip]);
    texture->setScale(ribTexels);
    const Size window = get("cut_gearBar").getSize();
    // The old ribs would otherwise stay under the new ones. The new ones take over position_
    // below, so the wheel does not jump when its look changes.
    if (ribs_) ribs_->remove();
    ribs_ =
        get("cont_gearBar_slt_gear").getNode()->create<CycledScroll>(texture, window.width, window.height);
    ribs_->setAnchor(-0.5, -0.5);
    ribs_->setTextureCoord(0, -position_);
    get("cont_gearBar_vip").setVisible(isVip);
    get("cont_gearBar_common").setVisible(!isVip);
}

void Widget_gearBar::show() {
    // hideForever wins over every later show.
    if (!isForever_) bar_.showBar();
}

void Widget_gearBar::hideForever() {
    isForever_ = true;
    rootNode().hide();
}
